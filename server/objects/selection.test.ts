import { afterEach, beforeEach, expect, test } from 'vitest';
import { commandValues } from '../../src/protocol/commands';
import { graphicViewSelection, invalidateCursor } from '../../src/protocol/cursors';
import { vyx } from '../../src/protocol/input';
import { context } from '../../src/protocol/notices';
import { deleteObjects, deleteObjectsRefused, setObjectTransform } from '../../src/protocol/objects/changes';
import {
	graphicSelection,
	renderShapeSelection,
	type SelectionReport,
	selectObjects,
	shapeSelectionContent,
} from '../../src/protocol/objects/selection';
import { setClientPart } from '../../src/protocol/parts';
import { load, status } from '../../src/protocol/session';
import {
	type VectorPrimitives,
	type VectorPrimitivesDelta,
	vectorPrimitivesRequest,
} from '../../src/protocol/vectors/pages';
import { TestClient } from '../TestClient';
import { TestServer } from '../TestServer';

let server: TestServer;

beforeEach(async () => {
	server = await TestServer.start();
});

afterEach(() => server.end());

/** The first slide of the sample has the slide's own text, 2, and twenty-four shapes from 3 on. */
async function open(): Promise<{ client: TestClient; parts: string[] }> {
	const client = await TestClient.connect(server.address);
	client.send(load.write({ url: 'samples/shapes.slides' }));
	const { parts } = await client.next(status);
	return { client, parts: parts!.map(({ part }) => String(part)) };
}

async function openDrawn() {
	const { client, parts } = await open();
	client.send(vectorPrimitivesRequest({ partId: parts[0], mode: 0 }));
	await client.next(commandValues, (values) => typeOf(values) === 'vectorprimitives');
	return { client, parts };
}

const typeOf = ({ commandValues }: { commandValues: unknown }): string =>
	(commandValues as VectorPrimitives)?.type;

async function nextDelta(client: TestClient): Promise<VectorPrimitivesDelta & { inputSequence?: unknown }> {
	const answer = await client.next(commandValues, (values) => typeOf(values) === 'vectorprimitivesdelta');
	return { ...(answer.commandValues as VectorPrimitivesDelta), inputSequence: answer.inputSequence };
}

const idsOf = (report: SelectionReport) => ('info' in report && report.info?.uniqueIds) || [];

test('each selection is reported as it was asked for, and others see where it is', async () => {
	const { client: ada, parts } = await openDrawn();
	const { client: ben } = await open();
	ada.send(selectObjects.write({ ids: [3] }));
	expect((await ada.nextRaw(graphicSelection.prefix)).line).toBe(
		'graphicselection: 900, 2200, 2160, 1440, 0, {"id":3,"uniqueIds":[3]}',
	);
	expect(await ada.next(context)).toEqual({ appId: 'presentation', contexts: ['Draw'] });
	const seen = await ben.next(graphicViewSelection, ({ selection }) => selection !== 'EMPTY');
	expect(seen).toMatchObject({ viewId: 1, part: parts[0], selection: '900, 2200, 2160, 1440' });

	for (const ids of [[5, 3], [3, 5], [3, 5], [99], [4]]) {
		ada.send(selectObjects.write({ ids }));
		expect(idsOf(await ada.next(graphicSelection))).toEqual(ids.filter((id) => id !== 99));
	}
	ada.send(setClientPart.write({ part: parts[1] }));
	expect(await ada.next(graphicSelection)).toEqual({ state: 'none' });
	expect((await ada.next(context)).contexts).toEqual(['DrawPage']);
});

test('what somebody else moves is reported again, behind the change of the page', async () => {
	const { client: ada } = await openDrawn();
	const { client: ben } = await open();
	ada.send(selectObjects.write({ ids: [3] }));
	await ada.next(graphicSelection);
	const transform = [2160, 0, 0, 1440, 1000, 3000] as const;
	ben.input(setObjectTransform, {
		to: [
			{ id: 3, transform },
			{ id: 99, transform },
		],
	});
	const { line } = await ada.nextRaw('commandvalues:', graphicSelection.prefix);
	expect(line).toContain('vectorprimitivesdelta');
	expect(await ada.next(graphicSelection)).toMatchObject({ rectangle: [1000, 3000, 2160, 1440] });
	ben.send(vyx.write({ command: '.vyx:Undo' }));
	expect(await ada.next(graphicSelection)).toMatchObject({ rectangle: [900, 2200, 2160, 1440] });
});

test('objects are deleted together, and a placeholder is emptied and stays', async () => {
	const { client } = await openDrawn();
	client.send(selectObjects.write({ ids: [3, 4] }));
	await client.next(graphicSelection);
	const sequence = client.input(deleteObjects, { ids: [3, 4, 99] });
	expect(await nextDelta(client)).toMatchObject({ removed: [3, 4], inputSequence: sequence });
	expect(await client.next(graphicSelection)).toEqual({ state: 'none' });
	expect((await client.next(invalidateCursor)).inputSequence).toBe(sequence);
	client.send(vyx.write({ command: '.vyx:Undo' }));
	expect((await nextDelta(client)).objects.map(({ id }) => id)).toEqual([3, 4]);

	client.input(deleteObjects, { ids: [2] });
	expect(await client.next(deleteObjectsRefused)).toEqual({ objectIds: [2] });
	const { objects, removed } = await nextDelta(client);
	expect(removed).toEqual([]);
	expect(JSON.stringify(objects)).not.toContain('Fills');
});

test('clients that draw from tiles are told where to take hold, and get a picture to drag', async () => {
	const { client } = await open();
	client.send(selectObjects.write({ ids: [3, 5] }));
	const report = await client.next(graphicSelection);
	const { rectangle, rotate } = ('info' in report && report.info?.handles?.kinds) || {};
	expect(rectangle?.['8'].map(({ point }) => point)).toEqual([
		{ x: 3060, y: 3640 },
		{ x: 7780, y: 3640 },
	]);
	expect(rotate?.['24']).toHaveLength(2);
	client.send(renderShapeSelection.write({ mimetype: 'image/svg+xml' }));
	expect(await client.next(shapeSelectionContent)).toMatch(/^<svg .*<image .*<\/svg>$/);
});
