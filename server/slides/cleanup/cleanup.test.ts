/*
 * Scans presentations and mends what was found, once through a running server and twice closer to
 * the code. The first test follows the events of a client through scan, fix, stale request and
 * undo. The second calls `takeCleanupRequest` on a view directly, so that a crop can come between
 * scan and fix. The last one needs no presentation and looks only at how a picture is made
 * smaller.
 */
import { createCanvas } from '@napi-rs/canvas';
import { expect, test } from 'vitest';
import { vyxCommandResult } from '../../../src/protocol/commands';
import { vyx } from '../../../src/protocol/input';
import { load, status, statusUpdate } from '../../../src/protocol/session';
import { CLEANUP, type CleanupEvent, type CleanupRequest } from '../../../src/protocol/slides/cleanup';
import { TestClient } from '../../TestClient';
import { TestServer } from '../../TestServer';
import { SlidesDocument } from '../SlidesDocument';
import { takeCleanupRequest } from './Cleanup';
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
	// With a resolution of 0 and no publication only hidden slides are found. Nothing has to be
	// measured, so the list is idle at once.
	ask({ request: 1, action: 'scan', options: { resolution: 0, quality: 80, forPublication: false } });
	const { run, rows } = await hear('list');
	expect(rows).toMatchObject([{ id: 1, category: 'hiddenSlide', slide: 0, canFix: true }, { id: 2 }]);
	ask({ request: 2, action: 'fixAll', run });
	expect(await hear('fixed')).toMatchObject({ request: 2, removed: [1, 2], rescan: true });
	expect(await hear('list')).toMatchObject({ run: run + 1, reason: 'fix', rows: [], status: 'idle' });
	expect((await client.next(statusUpdate, (now) => now.partscount !== partscount)).partscount).toBe(
		partscount! - 2,
	);
	// The number of the first list, which the scan after the fix has replaced.
	ask({ request: 3, action: 'fixAll', run });
	expect(
		await client.next(vyxCommandResult, ({ result }) => /stale/.test(JSON.stringify(result))),
	).toBeTruthy();
	// One step brings both slides back, and the scan that follows finds them again, as hiding the
	// first was an earlier step.
	client.send(vyx.write({ command: '.vyx:Undo' }));
	expect(await hear('list')).toMatchObject({ reason: 'undo', rows: [{ slide: 0 }, {}] });
	expect((await client.next(statusUpdate)).partscount).toBe(partscount);
	await server.end();
});

test('who crops a picture between the scan and the fix keeps the crop', async () => {
	const canvas = createCanvas(900, 900);
	const context = canvas.getContext('2d');
	// 150 by 150 squares in changing colours. A plain picture would be so small as a PNG that a
	// JPEG might not be smaller, and the finding would be dropped.
	for (let i = 0; i < 22_500; i++) {
		context.fillStyle = `hsl(${(i * i * 97) % 360} 80% 50%)`;
		context.fillRect((i % 150) * 6, Math.floor(i / 150) * 6, 6, 6);
	}
	const picture = { file: canvas.toDataURL('image/png') };
	// 1440 twips are an inch, so 900 pixels stand there at 900 dots per inch, far above the 150
	// asked for.
	const object = { id: 4, kind: 'picture', transform: [1440, 0, 0, 1440, 500, 500], picture };
	const deck = new SlidesDocument(
		'presentation',
		'd',
		`# One\n--- objects\n${JSON.stringify(object)}\n`,
		() => 1,
	);
	const events: CleanupEvent[] = [];
	const take = (line: string) => {
		if (line.startsWith(vyxCommandResult.prefix))
			events.push(vyxCommandResult.read(line).result as CleanupEvent);
	};
	const view = deck.join({ send: take, sendBinary() {} }, 'Ada');
	const ask = (request: CleanupRequest) =>
		takeCleanupRequest(view, { DataJson: { type: 'string', value: JSON.stringify(request) } });
	// Can't mistake the end of an earlier scan for this one: the new list is told within `ask`, so
	// it is already the last event when the polling starts.
	const finished = () => expect.poll(() => events.at(-1)?.event).toBe('finished');
	ask({ request: 1, action: 'scan', options: { resolution: 150, quality: 80, forPublication: false } });
	await finished();
	const { objects } = deck.slides[0];
	const [shown] = objects.find([4]);
	const cropped = { ...shown.fields.picture!, cropLeft: 0.5 };
	// No scan follows a crop, so run 1 is still valid below, and it is the changed picture that
	// stops the fix.
	objects.change(view.history.edit('crop'), shown, { picture: cropped });
	ask({ request: 2, action: 'fixAll', run: 1 });
	expect(shown.fields.picture).toEqual(cropped);
	// It is looked at anew, and then only what shows is left.
	await finished();
	ask({ request: 3, action: 'fixAll', run: 2 });
	// Without `cropLeft`: the JPEG holds just the half that showed, and cropping it again would
	// cut into that.
	expect(shown.fields.picture).toEqual({ file: expect.stringMatching(/^data:image\/jpeg/) });
});

test('of a picture only what shows is kept, and one that lets something through stays as it is', async () => {
	const canvas = createCanvas(400, 400);
	const context = canvas.getContext('2d');
	const fill = (opacity: number) => {
		// The canvas is used twice. Without this the opaque squares of the first call would lie
		// under the translucent ones, and nothing would show through.
		context.clearRect(0, 0, 400, 400);
		for (let i = 0; i < 1600; i++) {
			context.fillStyle = `hsl(${(i * 97) % 360} 80% 50% / ${opacity})`;
			context.fillRect((i % 40) * 10, Math.floor(i / 40) * 10, 10, 10);
		}
		return { file: canvas.toDataURL('image/png'), cropLeft: 0.5, cropTop: 0.5, alpha: 200 };
	};
	const picture = fill(1);
	// Half the width and half the height are left, a quarter of the area.
	expect(hiddenPartOf(picture)).toBe(0.75);
	const smaller = await smallerOf(picture, 0.25, 50);
	// The cut edges are gone from the fields, while `alpha` is carried over.
	expect(smaller).toEqual({ file: expect.stringMatching(/^data:image\/jpeg/), alpha: 200 });
	expect(bytesOf(smaller!.file)).toBeLessThan(bytesOf(picture.file));
	// Pixels that are half transparent can't be kept in a JPEG, so there is no smaller version.
	expect(await smallerOf(fill(0.5), 0.25, 50)).toBeUndefined();
});
