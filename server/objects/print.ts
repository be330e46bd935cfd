/** The page of a file has no canvas, on which effects are put together: such drawings come into it as pictures. */

import type { VectorEntry } from '../../src/protocol/vectors/pages';
import type { Primitive } from '../../src/protocol/vectors/primitives';
import { type Context, canvases } from '../../src/vector/canvases';
import type { VectorPrimitiveRenderer } from '../../src/vector/VectorPrimitiveRenderer';

/** 300 to the inch. */
const PIXELS_PER_TWIP = 300 / 1440;
/** Twips: a pixel of a screen. */
const THINNEST_LINE = 15;

/** What a page of a file takes as it is. */
const plain = new Set([
	'group',
	'objectInfo',
	'transform',
	'mask',
	'backgroundColor',
	'slideBackgroundFill',
	'polyPolygonColor',
	'polyPolygonRGBA',
	'polygonStrokeArrow',
	'captionTail',
	'polygonStroke',
	'polyPolygonStroke',
	'polygonHairline',
	'filledRectangle',
	'lineRectangle',
	'singleLine',
	'bitmap',
	'bitmapAlpha',
	'graphic',
	'textHierarchyBlock',
	'textHierarchyParagraph',
	'textHierarchyLine',
	'textHierarchyBullet',
	'textHierarchyField',
	'textSimplePortion',
	'textDecoratedPortion',
]);

export function isPlain({ type, children = [], ...fields }: Primitive): boolean {
	return plain.has(type) && !('colorModifiers' in fields) && children.every(isPlain);
}

/** Turns the colours of what lies below it, which has to be on the same canvas. */
export function inverts({ type, children = [] }: Primitive): boolean {
	return type === 'invert' || children.some(inverts);
}

export function piecesForPrint(primitives: readonly Primitive[]): readonly Primitive[] {
	return primitives.some(inverts) ? [{ type: 'group', children: primitives }] : primitives;
}

/** Draws it apart, as large as its object. */
export function renderAsPicture(
	renderer: VectorPrimitiveRenderer,
	context: Context,
	primitive: Primitive,
	{ x = 0, y = 0, width = 0, height = 0 }: VectorEntry,
): void {
	const [across, down] = [width, height].map((twips) => Math.ceil(twips * PIXELS_PER_TWIP));
	const apart = across && down ? canvases.make(across, down).getContext('2d') : null;
	if (!apart) return;
	apart.scale(PIXELS_PER_TWIP, PIXELS_PER_TWIP);
	apart.translate(-x, -y);
	renderer._thinnest = THINNEST_LINE * PIXELS_PER_TWIP;
	try {
		renderer._drawsApart(context, apart, () => renderer.renderPrimitive(apart, primitive));
	} finally {
		renderer._thinnest = 1;
	}
	context.drawImage(apart.canvas, x, y, across / PIXELS_PER_TWIP, down / PIXELS_PER_TWIP);
}
