import { expect, test } from 'vitest';
import { commandValues } from '../../src/protocol/commands';
import { commandValuesRequest, mouse, textInput } from '../../src/protocol/input';
import { load, status } from '../../src/protocol/session';
import {
	type VectorPrimitives,
	type VectorPrimitivesDelta,
	vectorPrimitivesRequest,
} from '../../src/protocol/vectors/pages';
import { SlidesDocument } from '../slides/SlidesDocument';
import { TestClient } from '../TestClient';
import { TestServer } from '../TestServer';

const STORED = `# The harbour
--- objects
{"id":2,"kind":"text"}
{"id":5,"kind":"group"}
{"id":3,"kind":"shape","parent":5,"transform":[3000,0,0,1500,900,5000],"fill":{"color":"#729FCF"},"text":{"paragraphs":["Lighthouse"]}}
---
# Plain
`;

const open = (file = STORED) => new SlidesDocument('presentation', 'deck.slides', file, () => 1);

test('objects are stored as they were, and plain slides stay plain', () => {
	expect(open().write()).toBe(STORED);
	expect(open('# One\n---\nTwo\n').write()).toBe('# One\n---\nTwo\n');
});

test('of each field the last edit that counts holds', () => {
	const deck = open();
	const { objects } = deck.slides[0];
	const shape = objects.objects.find(({ id }) => id === 3)!;
	const [moved, coloured] = [{}, {}];
	objects.change(moved, shape, { transform: [3000, 0, 0, 1500, 9000, 5000] });
	objects.change(coloured, shape, { fill: { color: '#FF0000' } });
	deck.changedAreas.length = 0;
	deck.setUndone(moved, true);
	expect(shape.fields).toMatchObject({
		transform: [3000, 0, 0, 1500, 900, 5000],
		fill: { color: '#FF0000' },
	});
	// Both the old place and the new one look different.
	expect(deck.changedAreas[0]).toMatchObject({ left: 900, right: 12000, top: 5000, bottom: 6500 });
	const removed = {};
	objects.remove(removed, objects.objects.find(({ id }) => id === 5)!);
	expect(objects.objects.map(({ id }) => id)).toEqual([2]);
	deck.setUndone(removed, true);
	expect(objects.objects.map(({ id }) => id)).toEqual([2, 5, 3]);
});

test('a copy has ids of its own, and what is in a group follows', () => {
	const deck = open();
	const copy = deck.insert({}, 1, deck.slides[0].toStored()).objects.objects;
	const [, group, shape] = copy;
	expect(new Set([...deck.slides[0].objects.objects, ...copy].map(({ id }) => id)).size).toBe(6);
	expect(shape.fields.parent).toBe(group.id);
});

test('who has asked for a page hears of each change to it, ahead of the carets', async () => {
	const server = await TestServer.start();
	const connect = async () => {
		const client = await TestClient.connect(server.address);
		client.send(load.write({ url: 'samples/deck.slides' }));
		const { selectedpart } = await client.next(status);
		return { client, part: String(selectedpart) };
	};
	const { client: ada, part } = await connect();
	const { client: ben } = await connect();
	ben.send(vectorPrimitivesRequest({ partId: part, mode: 0, requestId: 7 }));
	const typeOf = (answer: { commandValues: unknown }) => (answer.commandValues as VectorPrimitives).type;
	const answer = await ben.next(commandValues, (values) => typeOf(values) === 'vectorprimitives');
	const page = answer.commandValues as VectorPrimitives;
	expect(page).toMatchObject({ partId: part, requestId: 7, slideWidth: 15840 });
	expect(page.objects.map(({ kind, objectKind }) => kind ?? objectKind)).toEqual(['page', 3]);

	ada.input(mouse, { type: 'buttondown', x: 900, y: 1000, count: 1, buttons: 1, modifier: 0 });
	ada.input(textInput, { id: '0', text: 'W' });
	const { line } = await ben.nextRaw('commandvalues:', 'invalidateviewcursor:');
	const change = commandValues.read(line).commandValues as VectorPrimitivesDelta;
	expect(change).toMatchObject({ type: 'vectorprimitivesdelta', since: page.version, removed: [] });
	expect(change.objects.map(({ id }) => id)).toEqual([page.objects[1].id]);
	await server.end();
});

test('an unknown page has no answer, and an unknown picture comes without bytes', async () => {
	const server = await TestServer.start();
	const client = await TestClient.open(server.address, 'samples/deck.slides');
	client.send(vectorPrimitivesRequest({ partId: '', mode: 0 }));
	client.send(commandValuesRequest.write({ command: '.vyx:VectorRenderingGraphics?checksum=7' }));
	const { line, payload } = await client.nextRaw('commandvalues: inputSequence=0 {"type"', 'vectorgraphics:');
	expect(line).toBe('vectorgraphics: {"checksum":7}');
	expect(payload).toBeUndefined();
	await server.end();
});
