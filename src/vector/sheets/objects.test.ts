import { expect, test } from 'vitest';
import type { SheetObject } from '../../protocol/vectors/sheets';
import { fitAxis, tavloLayerId, tavloPlacedObject, tavloTwipsMap } from './objectPlacing';

const edges = new Map([
	[2100, 1875],
	[2600, 2345],
]);
const map = tavloTwipsMap({
	getSize: (unit) => (unit === 'printtwips' ? 9000 : 8000),
	getTileTwipsPosFromPrint: (position) => edges.get(position) ?? Number.NaN,
});

test('both edges of an object lie where its cells have them', () => {
	const { scale, move } = fitAxis(map, 2000, 100, 500);
	expect([scale, Math.round(move)]).toEqual([0.94, 1781]);
	// A line that goes straight down.
	expect(fitAxis(map, 2000, 100, 0)).toEqual({ scale: 1, move: 1775 });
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
	expect(tavloPlacedObject(content, { scaleX: -2, scaleY: 2, moveX: 1000, moveY: 5 })).toMatchObject({
		...{ layer: 1, x: 780, y: 45, width: 200, height: 100 },
		transform: [-200, 8, -12, 100, 980, 45],
		handles: [{ kind: 1, x: 980, y: 45 }],
		path: [{ closed: true, points: [{ x: 980, y: 45, aheadX: 940, aheadY: 85 }] }],
		primitives: [{ type: 'transform', matrix: [-2, 0, 0, 2, 1000, 5], children: content.primitives }],
	});
	expect(['front', 'back', 'internal', undefined].map(tavloLayerId)).toEqual([0, 1, 2, 2]);
});
