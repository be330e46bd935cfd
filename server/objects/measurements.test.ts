/*
 * Puts dimension lines and captions on a slide and checks what they draw after handles are taken
 * and objects are moved. Handles go through the real message handlers, as if a client had sent
 * them, while moves change the page directly. Both tests look at the resulting drawing, so making,
 * changing and drawing an object are covered together.
 */
import { expect, test } from 'vitest';
import { Matrix2D } from '../../src/geometry/Matrix2D';
import { Range2D } from '../../src/geometry/Range2D';
import { setObjectHandle } from '../../src/protocol/objects/handles';
import { SlidesDocument } from '../slides/SlidesDocument';
import { makers } from './creating/newObjects';
import { movedBy } from './editing';
import { objectMessages } from './messages';
import type { PageObject } from './PageObject';

/**
 * Finds the first text in the drawing, or undefined if it has none.
 */
const textIn = (object: PageObject) =>
	/"text":"([^"]*)"/.exec(JSON.stringify(object.drawing.entry.primitives))?.[1];

/**
 * The language decides how lengths are written: German gives centimetres with a comma, the empty
 * one inches with a point.
 */
function make(command: string, language = 'de') {
	const deck = new SlidesDocument('presentation', 'deck.slides', '# One\n', () => 1);
	const [{ objects: page }] = deck.slides;
	const object = page.insert(
		{},
		makers.get(command)!({ box: new Range2D(2000, 2000, 4835, 3000), language }),
	);
	const view = deck.join({ send() {}, sendBinary() {} }, 'Ada');
	return {
		object,
		change: (matrix: Matrix2D) => page.changeAll({}, new Map(movedBy(page, [object], matrix))),
		take(at: number, x: number, y: number) {
			const line = setObjectHandle.write({ id: object.id, kind: 0, polygon: 0, point: 0, at, x, y });
			objectMessages.find(({ word }) => line.startsWith(word))!.handle(view, line, new Uint8Array());
		},
	};
}

test('a dimension line writes how long it is, in the lengths of who has made it', () => {
	const { object, change, take } = make('MeasureLine');
	const written = () => textIn(object);
	// The box is 2835 twips wide, and 2835 / 566.93 is 5.0006, which rounds to 5 without trailing
	// zeros.
	expect(written()).toBe('5 cm');
	take(3, 6252, 2000);
	expect(written()).toBe('7,5 cm');
	// Its letters and distances don't grow with it, and it stays on its side when it is turned over.
	change(new Matrix2D(2, 0, 0, -2, 0, 0));
	expect(written()).toBe('15 cm');
	// The start at (2000, 2000) goes to (4000, -4000) and the length of 4252 doubles. The second
	// axis is back at one twip, and the mirroring shows only in the switched side.
	expect(object.fields).toMatchObject({
		transform: [8504, 0, expect.closeTo(0), 1, 4000, -4000],
		measurement: { below: true, lineDistance: 454 },
	});
	expect(textIn(make('MeasureLine', '').object)).toBe('1.97 in');
});

// Moving the caption by 3000 must leave the tail at its place on the page, and the object's box
// must still reach it.
test.each([1, 2, 3])('the tail of caption %i ends where it was taken, wherever the caption goes', (kind) => {
	const { object, change, take } = make(`CalloutShapes.line-callout-${kind}`);
	take(-1, 1000, 6000);
	change(new Matrix2D(1, 0, 0, 1, 3000, 0));
	const { handles, x, y, height } = object.drawing.entry;
	expect(handles).toMatchObject([{ kind: 9, x: 1000, y: 6000 }]);
	expect(x).toBeLessThanOrEqual(1000);
	expect(y! + height!).toBeGreaterThanOrEqual(6000);
});
