/*
 * Works through the placing of drawing objects with small numbers, in both directions. Print twips
 * go to the tiles through `fitAxis` and `tavloPlacedObject`, and messages with tile places come
 * back through `tavloMessageInPrintTwips`. Sheet sizes, edges and placings are fixed stubs, so
 * each expected value can be worked out by hand.
 */
import { expect, test } from 'vitest';
import type { SheetObject } from '../../protocol/vectors/sheets';
import { type ObjectPlacement, tavloMessageInPrintTwips } from './objectMessages';
import { fitAxis, tavloLayerId, tavloPlacedObject, tavloTwipsMap } from './objectPlacing';

/**
 * The edges at 2000 + 100 and 500 further on; another place within the sheet gives NaN.
 */
const edges = new Map([
	[2100, 1875],
	[2600, 2345],
]);
const map = tavloTwipsMap({
	getSize: (unit) => (unit === 'printtwips' ? 9000 : 8000),
	getTileTwipsPosFromPrint: (position) => edges.get(position) ?? Number.NaN,
});

test('both edges of an object lie where its cells have them', () => {
	// The scale is (2345 - 1875) / 500 = 0.94, and the move 1875 - 0.94 · 100 = 1781, rounded
	// because 0.94 is not exact in binary.
	const { scale, move } = fitAxis(map, 2000, 100, 500);
	expect([scale, Math.round(move)]).toEqual([0.94, 1781]);
	// A line that goes straight down.
	expect(fitAxis(map, 2000, 100, 0)).toEqual({ scale: 1, move: 1775 });
	// Neither place is looked up: 9100 lies 100 behind the printed end, so 8000 + 100.
	expect([map(-5), map(9100)]).toEqual([-5, 8100]);
});

test('an object takes all its places along, also on a sheet from right to left', () => {
	const content: SheetObject = {
		...{ anchorColumn: 0, anchorRow: 0, layer: 'back', x: 10, y: 20, width: 100, height: 50 },
		transform: [100, 4, 6, 50, 10, 20],
		handles: [{ kind: 1, x: 10, y: 20 }],
		path: [{ closed: true, points: [{ x: 10, y: 20, aheadX: 30, aheadY: 40 }] }],
		primitives: [{ type: 'group' }],
	};
	// The box begins at its flipped right edge, -2 · 110 + 1000 = 780, but the handle at 10 goes
	// to 980.
	expect(tavloPlacedObject(content, { scaleX: -2, scaleY: 2, moveX: 1000, moveY: 5 })).toMatchObject({
		...{ layer: 1, x: 780, y: 45, width: 200, height: 100 },
		transform: [-200, 8, -12, 100, 980, 45],
		handles: [{ kind: 1, x: 980, y: 45 }],
		path: [{ closed: true, points: [{ x: 980, y: 45, aheadX: 940, aheadY: 85 }] }],
		primitives: [{ type: 'transform', matrix: [-2, 0, 0, 2, 1000, 5], children: content.primitives }],
	});
	expect(['front', 'back', 'internal', undefined].map(tavloLayerId)).toEqual([0, 1, 2, 2]);
});

/**
 * Backwards, x=600 becomes (600 - 100) / 0.5 = 1000.
 */
const placing = { scaleX: 0.5, scaleY: 0.5, moveX: 100, moveY: 200 };
/** 1 lies by itself; 7 and 8 are in a group, which would be placed otherwise where it goes. */
const placement: ObjectPlacement = {
	placingOf: (id) => (id === 9 ? undefined : placing),
	// With the corner as the move, results are distances from it: the whole group's corner is
	// (600, 690), so 7 lands at (0, 10).
	placingAt: (_, { x, y }) => ({ scaleX: 1, scaleY: 1, moveX: x, moveY: y }),
	outermostOf: (id) => (id === 7 || id === 8 ? 6 : id),
	membersOf: (id) => (id === 7 || id === 8 ? [7, 8] : [id]),
};

test.each([
	['setobjecthandle id=1 point=2 x=600 y=700', 'setobjecthandle id=1 point=2 x=1000 y=1000'],
	['cropobject id=1 x1=600 y1=700 x2=101 y2=200', 'cropobject id=1 x1=1000 y1=1000 x2=2 y2=0'],
	['setobjectpoints id=1 changes=0,3,0,600,700,1', 'setobjectpoints id=1 changes=0,3,0,1000,1000,1'],
	['setobjectpoints id=1 changes=+0,3,600,700;-0,2', 'setobjectpoints id=1 changes=+0,3,1000,1000;-0,2'],
	// One of a group stays tied to where that is, and a whole group goes to its new corner.
	[
		'setobjecttransform to=7,1000,0,0,500,600,700',
		'setobjecttransform to=7,2000.0000,0.0000,0.0000,1000.0000,1000.0000,1000.0000',
	],
	[
		'setobjecttransform to=7,10,0,0,10,600,700;8,10,0,0,10,650,690;odd sequence=4',
		'setobjecttransform to=7,10.0000,0.0000,0.0000,10.0000,0.0000,10.0000;8,10.0000,0.0000,0.0000,10.0000,50.0000,0.0000;odd sequence=4',
	],
	['cropobject id=9 x1=600', 'cropobject id=9 x1=600'],
	['mouse type=move x=600 y=700', 'mouse type=move x=600 y=700'],
])('the engine hears "%s" in its own twips', (message, heard) => {
	expect(tavloMessageInPrintTwips(message, placement)).toBe(heard);
});
