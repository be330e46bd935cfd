import { expect, test } from 'vitest';
import { commandValues } from '../../src/protocol/commands';
import { key, mouse, vyx } from '../../src/protocol/input';
import { VYXKey } from '../../src/protocol/keys';
import { graphicSelection, selectObjects } from '../../src/protocol/objects/selection';
import { load, status } from '../../src/protocol/session';
import {
	type VectorPrimitives,
	type VectorPrimitivesDelta,
	vectorPrimitivesRequest,
} from '../../src/protocol/vectors/pages';
import { TestClient } from '../TestClient';
import { TestServer } from '../TestServer';

test('a chart opens in its place, where its bars are selected by themselves', async () => {
	const server = await TestServer.start();
	const client = await TestClient.connect(server.address);
	client.send(load.write({ url: 'samples/deck.slides' }));
	const { selectedpart } = await client.next(status);
	client.send(vyx.write({ command: '.vyx:InsertObjectChart' }));
	client.send(vectorPrimitivesRequest({ partId: String(selectedpart), mode: 0 }));
	const next = async (type: string) => {
		const isIt = ({ commandValues: page }: { commandValues: unknown }) =>
			(page as VectorPrimitives).type === type;
		return (await client.next(commandValues, isIt)).commandValues as VectorPrimitivesDelta;
	};
	const chart = (await next('vectorprimitives')).objects.at(-1)!;
	expect(chart.objectKind).toBe(23);

	const press = (x: number, y: number, count: number) =>
		client.input(mouse, { type: 'buttondown', x, y, count, buttons: 1, modifier: 0 });
	press(8000, 4500, 2);
	const { objects } = await next('vectorprimitivesdelta');
	const bars = objects.filter(({ chartPart }) => chartPart);
	expect(bars.map(({ parent }) => parent)).toEqual(Array(4).fill(chart.id));
	expect(bars[1].chartKeys).toMatchObject({ previous: bars[0].id, next: bars[2].id, text: 'Row 2: 2.4' });
	const { line } = await client.nextRaw(graphicSelection.prefix);
	expect(line).toMatch(/^graphicselection: 6120, 3255, 3600, 2400, "INPLACE", \{/);

	client.send(selectObjects.write({ ids: [bars[2].id] }));
	expect(await client.next(graphicSelection)).toMatchObject({ info: { uniqueIds: [bars[2].id] } });
	// That isn't for the whole chart.
	client.input(key, { type: 'input', char: 0, key: VYXKey.DELETE });
	client.input(key, { type: 'input', char: 0, key: VYXKey.ESCAPE });
	expect((await next('vectorprimitivesdelta')).removed).toEqual(bars.map(({ id }) => id));
	expect(await client.next(graphicSelection)).toEqual({ state: 'left' });
	expect(await client.next(graphicSelection)).toMatchObject({ info: { uniqueIds: [chart.id] } });

	press(8000, 4500, 2);
	press(300, 8000, 1);
	expect(await client.next(graphicSelection)).toMatchObject({ state: 'inPlace' });
	expect(await client.next(graphicSelection)).toEqual({ state: 'left' });
	expect(await client.next(graphicSelection)).toEqual({ state: 'none' });
	await server.end();
});
