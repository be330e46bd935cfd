import { createCanvas } from '@napi-rs/canvas';
import { expect, test } from 'vitest';
import { vyxCommandResult } from '../../../src/protocol/commands';
import { vyx } from '../../../src/protocol/input';
import { load, status, statusUpdate } from '../../../src/protocol/session';
import { CLEANUP, type CleanupEvent, type CleanupRequest } from '../../../src/protocol/slides/cleanup';
import { TestClient } from '../../TestClient';
import { TestServer } from '../../TestServer';
import { bytesOf, hiddenPartOf, smallerOf } from './pictures';

test('what a scan finds is mended at once, and can be undone', async () => {
	const server = await TestServer.start();
	const client = await TestClient.connect(server.address);
	client.send(load.write({ url: 'samples/deck.slides' }));
	const { partscount } = await client.next(status);
	client.send(vyx.write({ command: '.vyx:HideSlide' }));

	const ask = (request: CleanupRequest) => {
		const value = JSON.stringify(request);
		client.send(vyx.write({ command: CLEANUP, arguments: { DataJson: { type: 'string', value } } }));
	};
	const hear = async <Name extends CleanupEvent['event']>(name: Name) => {
		const { result } = await client.next(
			vyxCommandResult,
			({ result }) => (result as CleanupEvent | undefined)?.event === name,
		);
		return result as Extract<CleanupEvent, { event: Name }>;
	};
	ask({ request: 1, action: 'scan', options: { resolution: 0, quality: 80, forPublication: false } });
	const { run, rows } = await hear('list');
	expect(rows).toMatchObject([{ id: 1, category: 'hiddenSlide', slide: 0, canFix: true }, { id: 2 }]);
	ask({ request: 2, action: 'fixAll', run });
	expect(await hear('fixed')).toMatchObject({ request: 2, removed: [1, 2], rescan: true });
	expect(await hear('list')).toMatchObject({ run: run + 1, reason: 'fix', rows: [], status: 'idle' });
	expect((await client.next(statusUpdate, (now) => now.partscount !== partscount)).partscount).toBe(
		partscount! - 2,
	);
	ask({ request: 3, action: 'fixAll', run });
	expect(
		await client.next(vyxCommandResult, ({ result }) => /stale/.test(JSON.stringify(result))),
	).toBeTruthy();
	client.send(vyx.write({ command: '.vyx:Undo' }));
	expect(await hear('list')).toMatchObject({ reason: 'undo', rows: [{ slide: 0 }, {}] });
	expect((await client.next(statusUpdate)).partscount).toBe(partscount);
	await server.end();
});

test('of a picture only what shows is kept, and one that lets something through stays as it is', async () => {
	const canvas = createCanvas(400, 400);
	const context = canvas.getContext('2d');
	const fill = (opacity: number) => {
		context.clearRect(0, 0, 400, 400);
		for (let i = 0; i < 1600; i++) {
			context.fillStyle = `hsl(${(i * 97) % 360} 80% 50% / ${opacity})`;
			context.fillRect((i % 40) * 10, Math.floor(i / 40) * 10, 10, 10);
		}
		return { file: canvas.toDataURL('image/png'), cropLeft: 0.5, cropTop: 0.5, alpha: 200 };
	};
	const picture = fill(1);
	expect(hiddenPartOf(picture)).toBe(0.75);
	const smaller = await smallerOf(picture, 0.25, 50);
	expect(smaller).toEqual({ file: expect.stringMatching(/^data:image\/jpeg/), alpha: 200 });
	expect(bytesOf(smaller!.file)).toBeLessThan(bytesOf(picture.file));
	expect(await smallerOf(fill(0.5), 0.25, 50)).toBeUndefined();
});
