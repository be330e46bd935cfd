/*
 * Checks how objects come onto slides, from the message of a client to what is drawn, stored and
 * undone. Three of the tests start a server and talk to it as a client would; the one about motion
 * paths works on a document in memory. Within a test the steps build on each other: later ones
 * count on ids, objects and undo steps that earlier ones have left. Answers are awaited by their
 * kind, so each has to be taken before the next message that brings one like it.
 */
import { expect, test } from 'vitest';
import { commandValues, stateChanged, vyxCommandResult } from '../../../src/protocol/commands';
import { insertFile, videoPoster } from '../../../src/protocol/files';
import { commandValuesRequest, textInput, vyx } from '../../../src/protocol/input';
import {
	reserveIdsRequest,
	type ShapeGhost,
	shapeGhostRequest,
} from '../../../src/protocol/objects/creating';
import { writePath } from '../../../src/protocol/objects/paths';
import {
	graphicSelection,
	type SelectionReport,
	selectObjects,
} from '../../../src/protocol/objects/selection';
import { status } from '../../../src/protocol/session';
import {
	ObjectKind,
	type VectorEntry,
	type VectorPrimitivesDelta,
	vectorPrimitivesRequest,
} from '../../../src/protocol/vectors/pages';
import { SlidesDocument } from '../../slides/SlidesDocument';
import { TestClient } from '../../TestClient';
import { TestServer } from '../../TestServer';
import { motionCommands } from './motions';

/**
 * Wraps numbers the way commands carry their arguments: { X: 1000 } becomes { X: { type: 'long',
 * value: 1000 } }.
 */
const long = (values: Record<string, number>) =>
	Object.fromEntries(Object.entries(values).map(([name, value]) => [name, { type: 'long', value }]));
const text = (value: string) => ({ type: 'string', value });

test('objects are made where the command says, under an id that was reserved', async () => {
	const server = await TestServer.start();
	const client = await TestClient.connect(server.address);
	client.send('load url=samples/deck.slides');
	const { selectedpart } = await client.next(status);
	client.send(vectorPrimitivesRequest({ partId: String(selectedpart), mode: 0, requestId: 1 }));
	const ask = async (command: string) => {
		client.send(commandValuesRequest.write({ command }));
		// The answer bears the name of the command without its query.
		const name = command.split('?')[0];
		return (await client.next(commandValues, ({ commandName }) => commandName === name)).commandValues;
	};
	const { first, count } = (await ask(reserveIdsRequest(50))) as { first: number; count: number };
	// Fifty ids are set aside, from first to first + 49. The next one the server gives by itself
	// is therefore first + 50, which the rectangles below rely on.
	expect(count).toBe(50);

	const make = async (name: string, args: object): Promise<VectorEntry> => {
		client.send(vyx.write({ command: `.vyx:${name}`, arguments: args }));
		// The new object is expected last in the change that follows the command.
		return (await nextChange()).objects.at(-1)!;
	};
	const nextChange = async () => {
		// Answers to questions come as the same kind of message, so changes of the page are told
		// by their type.
		const isChange = ({ commandValues: change }: { commandValues: unknown }) =>
			(change as VectorPrimitivesDelta).type === 'vectorprimitivesdelta';
		return (await client.next(commandValues, isChange)).commandValues as VectorPrimitivesDelta;
	};
	const box = { X: 1000, Y: 2000, Width: 3000, Height: 1500 };
	const shape = await make('BasicShapes.ellipse', long({ ...box, ObjectId: first }));
	// Width and height stand at the first and fourth place, x and y at the end.
	const transform = [3000, 0, 0, 1500, 1000, 2000];
	expect(shape).toMatchObject({ id: first, objectKind: ObjectKind.shape, transform });
	expect(shape.primitives![0]).toMatchObject({ type: 'polyPolygonColor', color: '#729FCF' });
	// Taken, and never reserved.
	expect((await make('BasicShapes.rectangle', long({ ...box, ObjectId: first }))).id).toBe(first + 50);
	// An id that nobody reserved isn't taken over: the object gets the next free one instead of
	// 9000.
	expect((await make('BasicShapes.rectangle', long({ ...box, ObjectId: 9000 }))).id).toBe(first + 51);

	// Runs from right to left. Its id is still free among the reserved ones, although higher ids
	// have been given out since.
	const ends = long({ StartX: 3000, StartY: 2000, EndX: 1000, EndY: 2000, ObjectId: first + 1 });
	const line = await make('LineArrowEnd', ends);
	expect(line).toMatchObject({ id: first + 1, objectKind: ObjectKind.line, x: expect.any(Number) });
	// From the right side of the ellipse to a place on the page.
	const ties = { ...long({ StartX: 0, StartY: 0, EndX: 9000, EndY: 5000 }), Ties: text(`${first} 1 0 -1`) };
	const connector = await make('ConnectorArrowEnd', ties);
	// The tied start counts, not the 0, 0 that was sent: the right edge of the ellipse is at 1000
	// + 3000 and its middle at 2000 + 1500 / 2. The free end keeps the 9000, 5000 of the command.
	expect(connector).toMatchObject({
		objectKind: ObjectKind.connector,
		tiedToAtStart: first,
		routing: { kind: 'ortho', tieAtStart: { x: 4000, y: 2750 }, tieAtEnd: { x: 9000, y: 5000 } },
	});
	const path = '{"path":[{"closed":false,"points":[{"x":500,"y":600},{"x":900,"y":600},{"x":900,"y":800}]}]}';
	const polygon = await make('Polygon', { Path: text(path) });
	// The box around the three points, from 500, 600 to 900, 800.
	expect(polygon).toMatchObject({ transform: [400, 0, 0, 200, 500, 600] });
	const control = { ...long(box), Identifier: text('305'), Inventor: text('825249094') };
	expect((await make('CreateControl', control)).primitives).toMatchObject([{ kind: 'checkBox' }]);
	// Without arguments the circle has its usual size and stands around 7920, 4455, the middle of
	// the page: 6720 + 1200 and 3255 + 1200. The uploads of the next test have the same middle.
	expect(await make('BasicShapes.circle', {})).toMatchObject({ transform: [2400, 0, 0, 2400, 6720, 3255] });

	// A text box that was only clicked is written in at once, and gets as wide as its text.
	const clicked = { ...long({ ...box, Width: 90, Height: 90 }), Grow: { type: 'boolean', value: true } };
	// The last entry is the text, and its parent is the box to look for.
	const { parent } = await make('Text', clicked);
	client.input(textInput, { id: '0', text: 'Lighthouse' });
	const { objects } = await nextChange();
	// The box was sent with a width of 90 and has grown with the word. Its width depends on how
	// the font is measured, so only a range is checked.
	const [width, , , height] = objects.find(({ id }) => id === parent)!.transform!;
	expect([width > 1500 && width < 2500, height]).toEqual([true, 607]);

	// One that is left empty goes again, and Undo knows nothing of it.
	const { parent: empty } = await make('Text', clicked);
	// Selecting something else ends the writing in the empty box.
	client.send(selectObjects.write({ ids: [parent!] }));
	expect(await nextChange()).toMatchObject({ removed: expect.arrayContaining([empty]) });

	// What can't be is refused, and leaves the page alone.
	client.send(vyx.write({ command: '.vyx:Polygon', arguments: { Path: text('{"path":3}') } }));
	expect(await client.next(vyxCommandResult, ({ success }) => success !== true)).toBeTruthy();
	await server.end();
});

test('uploaded videos and pictures stand on the slide, and players fetch videos in pieces', async () => {
	const server = await TestServer.start();
	const client = await TestClient.open(server.address, 'samples/deck.slides');
	// Uploads the bytes and gives the name under which the server keeps them until a message uses
	// them.
	const stage = async (bytes: string) => {
		const form = new FormData();
		// In latin1 each character is one byte, so the positions asked for below can be counted in
		// the string.
		form.append('file', new Blob([Buffer.from(bytes, 'latin1')]));
		const address = `${server.address}/vexa/${encodeURIComponent('samples/deck.slides')}/insertfile`;
		return (await fetch(address, { method: 'POST', body: form })).text();
	};
	const upload = async (bytes: string, type: string) => {
		const name = await stage(bytes);
		client.send(insertFile.write({ name, type, width: 320, height: 180 }));
		// A new object is selected at once, so this report tells that the upload has arrived on
		// the slide.
		const report = await client.next(graphicSelection, ({ state }) => state === 'selected');
		return report as Extract<SelectionReport, { state: 'selected' }>;
	};
	const svg = '<svg xmlns="http://www.w3.org/2000/svg" width="100" height="40"/>';
	const { rectangle, info } = await upload('\0\0\0\x18ftypmp42and the rest', 'multimedia');
	// The size was sent in pixels, at 15 twips each: 320 * 15 = 4800 and 180 * 15 = 2700.
	expect(rectangle).toEqual([5520, 3105, 4800, 2700]);
	expect(info).toMatchObject({ mimeType: 'video/mp4' });
	const video = new URL(info!.url!, server.address);
	// The file has 24 bytes. Twelve come before 'and', so it is at 12 to 14, both ends included.
	const piece = await fetch(video, { headers: { Range: 'bytes=12-14' } });
	expect([piece.status, piece.headers.get('Content-Range'), await piece.text()]).toEqual([
		206,
		'bytes 12-14/24',
		'and',
	]);
	// The last byte is number 23, so a range from 24 on holds nothing.
	expect((await fetch(video, { headers: { Range: 'bytes=24-' } })).status).toBe(416);

	// Its first picture comes from whoever has put it in, and is no step of its own for Undo.
	const stored = () => {
		// Writes the file first, as it would otherwise lack the latest changes.
		server.store();
		return server.read('deck.slides');
	};
	client.send(videoPoster.write({ name: await stage(svg), id: String(info!.uniqueIds[0]) }));
	// Waits until the poster is in place; the file is read right after.
	await client.next(graphicSelection);
	expect(stored()).toContain('"poster":"data:image/svg+xml');
	client.send(vyx.write({ command: '.vyx:Undo' }));
	await client.next(vyxCommandResult);
	// A single Undo takes the video away along with its poster.
	expect(stored()).not.toContain('video/mp4');

	// A picture brings its own size, 100 by 40 pixels, and the 320 by 180 of the message don't
	// count.
	expect((await upload(svg, 'graphic')).rectangle).toEqual([7170, 4155, 1500, 600]);
	await server.end();
});

test('objects get paths to move along, which hang on their middles and stand in the file', () => {
	// The shape's middle is at 1000, 1000: half of its size of 1000 added to 500.
	const stored = '# One\n--- objects\n{"id":4,"kind":"shape","transform":[1000,0,0,1000,500,500]}\n';
	const deck = new SlidesDocument('presentation', 'deck.slides', stored, () => 1);
	const lines: string[] = [];
	const view = deck.join({ send: (line) => lines.push(line), sendBinary() {} }, 'Ada');
	// Taken by position, so the order of `motionCommands` matters here.
	const [draw, add, set] = motionCommands.map(([, run]) => run);
	// Nothing is selected yet, so there is nothing to draw a path for.
	expect(draw(view)).toBe(false);
	view.objectSelection.select([4]);
	draw(view, { Kind: text('polygon') });
	// The targets are those selected, and the duration is 2 although the command named none.
	const { state } = stateChanged.read(lines.at(-1)!);
	expect(state).toEqual({ kind: 'polygon', targets: [{ id: 4 }], duration: 2 });

	const path = '{"path":[{"closed":false,"points":[{"x":1000,"y":1000},{"x":3000,"y":1000}]}]}';
	add(view, {
		Path: text(path),
		Kind: text('polygon'),
		Targets: text('{"targets":[{"id":4}]}'),
		Duration: text('2'),
	});
	// Read back from the written text, so that the loop checks the path in memory and the one in
	// the file alike.
	const again = new SlidesDocument('presentation', 'deck.slides', deck.write(), () => 1);
	for (const { slides } of [deck, again]) {
		const [moved] = slides[0].entries().flatMap(({ entry }) => entry.motionPaths ?? []);
		// Points are kept relative to the object's middle: 1000, 1000 on the page is 0, 0, and
		// 3000, 1000 is 2000, 0.
		expect(moved.path[0].points).toEqual([
			{ x: 0, y: 0 },
			{ x: 2000, y: 0 },
		]);
	}
	const pathOf = () =>
		writePath(deck.slides[0].entries().flatMap(({ entry }) => entry.motionPaths ?? [])[0].path);
	const was = pathOf();
	const other = was.replace('2000', '500');
	// Another path of the object has gone meanwhile.
	set(view, { ObjectId: text('4'), Index: text('1'), Path: text(other), Was: text(was) });
	// There is no path at index 1, but the one that equals `Was` is found and changed.
	expect(pathOf()).toBe(other);
	// Without a path to set the answer is false, and no step for Undo is left: the next undo takes
	// back the change before it.
	expect(set(view, { ObjectId: text('4'), Index: text('0'), Path: text('{}'), Was: text(was) })).toBe(false);
	view.history.undo();
	expect(pathOf()).toBe(was);
	// The second step back takes away the path itself.
	view.history.undo();
	expect(deck.slides[0].entries().some(({ entry }) => entry.motionPaths)).toBe(false);
	expect(deck.write()).not.toContain('effects');
});

test('clients are told what new shapes look like, with the text that can be written in them', async () => {
	const server = await TestServer.start();
	const client = await TestClient.open(server.address, 'samples/deck.slides');
	const ghostOf = async (shape: string) => {
		client.send(commandValuesRequest.write({ command: shapeGhostRequest(shape) }));
		// Only the command's name comes back, so one shape has to be answered before the next is
		// asked for.
		const answer = await client.next(commandValues, ({ commandName }) => commandName === '.vyx:ShapeGhost');
		return answer.commandValues as ShapeGhost;
	};
	// As large as the server makes one by itself.
	const size = { x: 0, y: 0, width: 3600, height: 2400 };
	const ghost = await ghostOf('BasicShapes.rectangle');
	// The ghost lies at 0, 0, as it has no place on a page yet.
	expect(ghost).toMatchObject({ shape: 'BasicShapes.rectangle', styleKey: 'k1in.', ...size });
	// The shape itself comes first, without a kind, and its text second.
	expect(ghost.objects.map(({ kind }) => kind)).toEqual([undefined, 'texteditoverlay']);
	expect(JSON.stringify(ghost.objects[1].primitives)).toContain('textSimplePortion');
	const [connector] = (await ghostOf('ConnectorCurve')).objects;
	expect(connector).toMatchObject({ routing: { kind: 'bezier' }, line: { width: 0 } });
	// A text box has a second look under `grows`, again of two objects.
	expect((await ghostOf('Text')).grows?.objects).toHaveLength(2);
	await server.end();
});
