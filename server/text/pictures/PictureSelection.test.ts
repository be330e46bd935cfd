/*
 * Drives a picture in a text document as a client would, with commands, mouse events and keys, and
 * compares what the document then holds. Before each test a new document gets its picture in the
 * middle one of three paragraphs, and a click selects it, so that a test starts with the handles
 * in place. The selection reports sent to `ada` are kept in `reports`, where the last one tells
 * what her client shows.
 */
import { createCanvas } from '@napi-rs/canvas';
import { beforeEach, expect, test } from 'vitest';
import { VYXKey } from '../../../src/protocol/keys';
import { graphicSelection, type SelectionReport } from '../../../src/protocol/objects/selection';
import { takeMouse } from '../../messages/pointer';
import { pressKey } from '../../messages/typing';
import { tellViews } from '../../reports';
import { readPlain } from '../copying/html';
import { writeStored } from '../files/stored';
import { TextDocument } from '../TextDocument';
import type { TextView } from '../TextView';
import { type } from '../writing/editing';
import { pictureCommands } from './pictureCommands';
import { characterFor } from './pictures';

/** 3000 by 1500 twips. */
const picture = characterFor(createCanvas(200, 100).toBuffer('image/png'))!;
/**
 * The picture stands behind "a " and so at offset 2, and `AT` is a point in twips that lies on it
 * once the page is laid out.
 */
const [PICTURE, AT] = [
	{ paragraph: 1, offset: 2 },
	{ x: 2500, y: 2300 },
];

let document: TextDocument;
let ada: TextView;
let reports: SelectionReport[];

const run = (name: string, values: Record<string, number>) => {
	const args = Object.entries(values).map(([name, value]) => [name, { type: 'long', value }]);
	pictureCommands.find(([command]) => command === `.vyx:${name}`)![1](ada, Object.fromEntries(args));
};
/**
 * Clients send the place where the handle ends up, not the way it went. Both amounts count from
 * the bottom right corner: -1500 across makes a width of 3000 into 1500.
 */
const drag = (HandleNum: number, across: number, down: number) => {
	const { x, y, width, height } = ada.pictures!.picture!;
	const [right, bottom] = [x + width, y + height];
	run('MoveShapeHandle', { HandleNum, NewPosX: right + across, NewPosY: bottom + down });
};
const mouse = (type: 'buttondown' | 'move' | 'buttonup', x: number, y: number) =>
	takeMouse(ada, { type, x, y, count: 1, buttons: 1, modifier: 0 });
const click = (x: number, y: number) => {
	mouse('buttondown', x, y);
	mouse('buttonup', x, y);
};
/** A picture is "*", with its size in twips where it has one. */
const written = () =>
	writeStored(document.text.paragraphs)
		.replace(/<img src="[^"]*"(?: style="width: ([\d.]+)pt; height: ([\d.]+)pt")?>/g, (_, width, height) =>
			width ? `*${width * 20}x${height * 20}*` : '*',
		)
		.trim();

beforeEach(() => {
	const runs = [{ text: `a ${picture} b`, marks: 0 }];
	document = new TextDocument(
		'test',
		[...readPlain('first'), { style: 'text', runs }, ...readPlain('last')],
		() => 1,
	);
	reports = [];
	// Only lines about the selected object are kept.
	const send = (line: string) => {
		if (line.startsWith(graphicSelection.prefix)) reports.push(graphicSelection.read(line));
	};
	ada = document.join({ send, sendBinary() {} }, undefined);
	click(AT.x, AT.y);
});

// Between the margins there are 12240 - 2 * 1440 = 9360 twips, so 3000 + 20000 is cut to that.
// Handle 4 sits on a side, and the 300 down change nothing.
test.each<[what: string, act: () => void, becomes: string]>([
	['a corner sizes it', () => drag(7, -1500, -500), 'a *1500x1000* b'],
	['a side leaves the other one', () => drag(4, -1000, 300), 'a *2000x1500* b'],
	['it stays between the margins', () => drag(4, 20_000, 0), 'a *9360x1500* b'],
	['it never gets too small to be seen', () => drag(7, -3000, -1500), 'a *100x100* b'],
	['what is typed goes behind it', () => type(ada, readPlain('next')), 'a *next b'],
	['Delete removes it', () => pressKey(ada, VYXKey.DELETE), 'a  b'],
])('%s, and an undo takes that back', (_, act, becomes) => {
	expect(ada.selection).toEqual({ from: PICTURE, to: { paragraph: 1, offset: 4 } });
	act();
	expect(written()).toBe(`first\n${becomes}\nlast`);
	ada.history.undo();
	// The size belongs to the looks of the character, so after the undo the image is written
	// without one.
	expect(written()).toBe('first\na * b\nlast');
});

test('the mouse carries it to another line in one step, with its size', () => {
	drag(7, -1500, -750);
	const { x, y, height } = ada.pictures!.picture!;
	mouse('buttondown', x + 100, y + 100);
	mouse('move', 1500, y + 500);
	// The mouse holds it 100 twips inside its corner, so that corner lands at 1400 across and 750
	// + 500 = 1250 below where it was, on the line of "last".
	mouse('buttonup', 1500, y + height + 600);
	expect(written()).toBe('first\na  b\n*1500x750*last');
	expect(ada.pictures!.picture).toMatchObject({ width: 1500, height: 750 });
	// Taking it out and putting it in again are undone together; the sizing before that is a step
	// of its own and stays.
	ada.history.undo();
	expect(written()).toBe('first\na *1500x750* b\nlast');
});

test('the handles follow while somebody writes above, and a copy has an id of its own', () => {
	const tell = () => tellViews(document, ada, false);
	const told = () => {
		tell();
		// Where nothing has changed nothing is sent, so the last report may come from an earlier
		// call and still holds.
		const report = reports.at(-1)!;
		return report.state === 'selected' ? { top: report.rectangle[1], id: report.info!.id } : report.state;
	};
	const before = told() as { top: number; id: number };
	const ben = document.join({ send() {}, sendBinary() {} }, undefined);
	type(ben, readPlain('new\n'));
	const now = told() as typeof before;
	expect(now.top).toBeGreaterThan(before.top);
	// The remembered place moves with the text that `ben` adds. It still equals the start of the
	// selection, so no new id is given.
	expect(now.id).toBe(before.id);
	expect(ada.isWriting).toBe(false);

	pressKey(ada, VYXKey.ESCAPE);
	expect(told()).toBe('none');
	expect(ada.isWriting).toBe(true);
	type(ada, [{ style: 'text', runs: [{ text: picture, marks: 0 }] }]);
	const { paragraph, offset } = ada.caret;
	// The caret stands behind the typed picture, which takes two units. Selected by itself it
	// counts as an object again.
	ada.select({ from: { paragraph, offset: offset - 2 }, to: { paragraph, offset } });
	// Escape set the id to 0, and the next one is counted on from the latest, although the picture
	// is the same character.
	expect((told() as typeof before).id).not.toBe(before.id);
});
