/** What new objects look like, so that clients can draw them while people drag them out. */

import { Range2D } from '../../../src/geometry/Range2D';
import type { ShapeGhost } from '../../../src/protocol/objects/creating';
import type { SlidesView } from '../../slides/SlidesView';
import { PageObject } from '../PageObject';
import { BOX_OF_TEXT, isEven, makers } from './newObjects';

/** Nobody changes what new shapes look like here. */
export const STYLE_KEY = 'k1';

const SQUARE = new Range2D(0, 0, 1000, 1000);

export function ghostOf(view: SlidesView, query: string): ShapeGhost | undefined {
	const shape = new URLSearchParams(query).get('Shape') ?? '';
	const make = makers.get(shape);
	if (!make) return undefined;
	const box = shape === 'Text' ? BOX_OF_TEXT : SQUARE;
	const object = new PageObject(0, make({ box }), {});
	// Whoever has made it can write in it at once.
	object.writers = [view.id];
	const { minX: x, minY: y, width, height } = box;
	const look = { shape, styleKey: STYLE_KEY, x, y, width, height, objects: object.entries };
	return {
		...look,
		...(isEven(shape) && { asWideAsHigh: true }),
		...(shape === 'Text' && { grows: look }),
	};
}
