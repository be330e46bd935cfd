/**
 * An area of the document, in whole twips, with the part and mode it belongs to. Prefixes name the unit:
 * none for twips, p for core pixels, c for CSS pixels, v for the place where the active layout shows it.
 */

import { app } from '../core/app';
import { ensureValue } from '../core/ensureValue';
import { type Pair, type ReadonlyPair, SimplePoint } from './SimplePoint';
import { coreToTwips, cssToTwips, round, twipsToCore, twipsToCss } from './units';

/** Near corner and size, in the unit that the member's prefix names. */
export type Quad = [x: number, y: number, width: number, height: number];
/**
 * The last two values are a size, unlike in `Range2D.toArray`, which gives the far corner there. A
 * `SimpleRectangle` isn't a quad itself: pass its `toArray()`, or the variant in the unit that the
 * method expects.
 */
export type ReadonlyQuad = readonly [x: number, y: number, width: number, height: number];

/**
 * Only the near corner and the size are stored, in twips; far corners, pixels and view positions
 * are worked out at each read, so they follow a change of scale without an update. Sizes may be
 * negative, and no method puts them right: such a rectangle contains nothing.
 */
export class SimpleRectangle {
	private _x1: number;
	private _y1: number;
	private _width: number;
	private _height: number;

	/** -1 stands for no part and no mode. */
	constructor(
		x: number,
		y: number,
		width: number,
		height: number,
		public part = -1,
		public mode = -1,
	) {
		// Each value is rounded by itself, so the far corner is the sum of two rounded numbers: x
		// 0.5 and width 0.5 give 1 and 1, and `x2` is 2.
		this._x1 = round(x);
		this._y1 = round(y);
		this._width = round(width);
		this._height = round(height);
	}

	static fromCorePixels(rectangle: ReadonlyQuad, part?: number, mode?: number): SimpleRectangle {
		return new SimpleRectangle(
			coreToTwips(rectangle[0]),
			coreToTwips(rectangle[1]),
			coreToTwips(rectangle[2]),
			coreToTwips(rectangle[3]),
			part,
			mode,
		);
	}

	clone(): SimpleRectangle {
		return new SimpleRectangle(this._x1, this._y1, this._width, this._height, this.part, this.mode);
	}

	// Near corner. Writing it moves the whole rectangle.

	get x1(): number {
		return this._x1;
	}
	/**
	 * The width stays, so the far edge moves along: from 0 to 5 with width 10, `x2` goes from 10
	 * to 15. To keep the far edge, read `x2` before this and write it back after.
	 */
	set x1(twips: number) {
		this._x1 = round(twips);
	}

	get y1(): number {
		return this._y1;
	}
	set y1(twips: number) {
		this._y1 = round(twips);
	}

	get pX1(): number {
		return twipsToCore(this._x1);
	}
	/**
	 * The result is stored as it comes, without a further `round`; that the fields stay whole
	 * rests on the conversion.
	 */
	set pX1(pixels: number) {
		this._x1 = coreToTwips(pixels);
	}

	get pY1(): number {
		return twipsToCore(this._y1);
	}
	set pY1(pixels: number) {
		this._y1 = coreToTwips(pixels);
	}

	get cX1(): number {
		return twipsToCss(this._x1);
	}
	set cX1(pixels: number) {
		this._x1 = cssToTwips(pixels);
	}

	get cY1(): number {
		return twipsToCss(this._y1);
	}
	set cY1(pixels: number) {
		this._y1 = cssToTwips(pixels);
	}

	// Far corner: in pixels the near corner plus the size, so that both always agree. Writing it resizes.

	get x2(): number {
		return this._x1 + this._width;
	}
	/**
	 * The width depends on the near corner at this moment, so when both change, write `x1` first.
	 * A value below `x1` makes the width negative.
	 */
	set x2(twips: number) {
		this._width = round(twips) - this._x1;
	}

	get y2(): number {
		return this._y1 + this._height;
	}
	set y2(twips: number) {
		this._height = round(twips) - this._y1;
	}

	/**
	 * This can differ from `x2` converted at once: at 10 twips a pixel, a corner at 5 and a width
	 * of 5 both round up to 1 pixel, which gives 2, though 10 twips are 1 pixel.
	 */
	get pX2(): number {
		return this.pX1 + this.pWidth;
	}
	/**
	 * The size is taken in twips, not from the rounded pixel corner, so reading `pX2` afterwards
	 * can give a neighbouring value.
	 */
	set pX2(pixels: number) {
		this._width = coreToTwips(pixels) - this._x1;
	}

	get pY2(): number {
		return this.pY1 + this.pHeight;
	}
	set pY2(pixels: number) {
		this._height = coreToTwips(pixels) - this._y1;
	}

	get cX2(): number {
		return this.cX1 + this.cWidth;
	}
	set cX2(pixels: number) {
		this._width = cssToTwips(pixels) - this._x1;
	}

	get cY2(): number {
		return this.cY1 + this.cHeight;
	}
	set cY2(pixels: number) {
		this._height = cssToTwips(pixels) - this._y1;
	}

	// Size

	get width(): number {
		return this._width;
	}
	set width(twips: number) {
		this._width = round(twips);
	}

	get height(): number {
		return this._height;
	}
	set height(twips: number) {
		this._height = round(twips);
	}

	get pWidth(): number {
		return twipsToCore(this._width);
	}
	set pWidth(pixels: number) {
		this._width = coreToTwips(pixels);
	}

	get pHeight(): number {
		return twipsToCore(this._height);
	}
	set pHeight(pixels: number) {
		this._height = coreToTwips(pixels);
	}

	get cWidth(): number {
		return twipsToCss(this._width);
	}
	set cWidth(pixels: number) {
		this._width = cssToTwips(pixels);
	}

	get cHeight(): number {
		return twipsToCss(this._height);
	}
	set cHeight(pixels: number) {
		this._height = cssToTwips(pixels);
	}

	/**
	 * Negative when just one of the sizes is negative; two negative ones give a positive area.
	 */
	get area(): number {
		return this._width * this._height;
	}
	/**
	 * The product of the rounded pixel sizes, not the area in twips converted.
	 */
	get pArea(): number {
		return this.pWidth * this.pHeight;
	}
	get cArea(): number {
		return this.cWidth * this.cHeight;
	}

	/** Not rounded: it can end in one half. */
	get center(): Pair {
		return [(this._x1 + this.x2) / 2, (this._y1 + this.y2) / 2];
	}
	get pCenter(): Pair {
		return [(this.pX1 + this.pX2) / 2, (this.pY1 + this.pY2) / 2];
	}
	get cCenter(): Pair {
		return [(this.cX1 + this.cX2) / 2, (this.cY1 + this.cY2) / 2];
	}

	toArray(): Quad {
		return [this._x1, this._y1, this._width, this._height];
	}
	pToArray(): Quad {
		return [this.pX1, this.pY1, this.pWidth, this.pHeight];
	}
	cToArray(): Quad {
		return [this.cX1, this.cY1, this.cWidth, this.cHeight];
	}

	// Containment: what lies on an edge is inside.

	containsX(x: number): boolean {
		return spans(this._x1, this.x2, x);
	}
	containsY(y: number): boolean {
		return spans(this._y1, this.y2, y);
	}
	containsPoint(point: ReadonlyPair): boolean {
		return this.containsX(point[0]) && this.containsY(point[1]);
	}
	/**
	 * Two opposite corners are enough, as each axis is a single span. The far end is rounded as a
	 * sum: x 0.4 with width 0.4 ends at 1, whereas a rectangle built from these values would end
	 * at 0.
	 */
	containsRectangle([x, y, width, height]: ReadonlyQuad): boolean {
		return this.containsX(x) && this.containsY(y) && this.containsX(x + width) && this.containsY(y + height);
	}

	/**
	 * Measured against the rounded pixel edges, so the answer for the same place in the document
	 * can change with the zoom.
	 */
	pContainsX(x: number): boolean {
		return spans(this.pX1, this.pX2, x);
	}
	pContainsY(y: number): boolean {
		return spans(this.pY1, this.pY2, y);
	}
	pContainsPoint(point: ReadonlyPair): boolean {
		return this.pContainsX(point[0]) && this.pContainsY(point[1]);
	}
	pContainsRectangle([x, y, width, height]: ReadonlyQuad): boolean {
		return (
			this.pContainsX(x) && this.pContainsY(y) && this.pContainsX(x + width) && this.pContainsY(y + height)
		);
	}

	cContainsX(x: number): boolean {
		return spans(this.cX1, this.cX2, x);
	}
	cContainsY(y: number): boolean {
		return spans(this.cY1, this.cY2, y);
	}
	cContainsPoint(point: ReadonlyPair): boolean {
		return this.cContainsX(point[0]) && this.cContainsY(point[1]);
	}
	cContainsRectangle([x, y, width, height]: ReadonlyQuad): boolean {
		return (
			this.cContainsX(x) && this.cContainsY(y) && this.cContainsX(x + width) && this.cContainsY(y + height)
		);
	}

	// Overlap: only a shared area counts, a shared edge doesn't.

	intersectsRectangle([x, y, width, height]: ReadonlyQuad): boolean {
		// The other rectangle isn't rounded here, unlike in the containment checks: against 0 to
		// 10, one that starts at 9.9 overlaps, though rounded to 10 it would only touch.
		return overlap(this._x1, this._width, x, width) && overlap(this._y1, this._height, y, height);
	}
	pIntersectsRectangle([x, y, width, height]: ReadonlyQuad): boolean {
		return overlap(this.pX1, this.pWidth, x, width) && overlap(this.pY1, this.pHeight, y, height);
	}
	cIntersectsRectangle([x, y, width, height]: ReadonlyQuad): boolean {
		return overlap(this.cX1, this.cWidth, x, width) && overlap(this.cY1, this.cHeight, y, height);
	}

	/**
	 * Part and mode aren't compared; a caller for whom they matter must check them too.
	 */
	equals([x, y, width, height]: ReadonlyQuad): boolean {
		return (
			this._x1 === round(x) &&
			this._y1 === round(y) &&
			this._width === round(width) &&
			this._height === round(height)
		);
	}
	/**
	 * Equal on the screen, not in the document: at 15 twips a pixel, corners at 1500 and 1501 are
	 * both pixel 100.
	 */
	pEquals([x, y, width, height]: ReadonlyQuad): boolean {
		return (
			this.pX1 === round(x) &&
			this.pY1 === round(y) &&
			this.pWidth === round(width) &&
			this.pHeight === round(height)
		);
	}
	cEquals([x, y, width, height]: ReadonlyQuad): boolean {
		return (
			this.cX1 === round(x) &&
			this.cY1 === round(y) &&
			this.cWidth === round(width) &&
			this.cHeight === round(height)
		);
	}

	moveTo(corner: ReadonlyPair): void {
		this._x1 = round(corner[0]);
		this._y1 = round(corner[1]);
	}
	pMoveTo(corner: ReadonlyPair): void {
		this._x1 = coreToTwips(corner[0]);
		this._y1 = coreToTwips(corner[1]);
	}
	cMoveTo(corner: ReadonlyPair): void {
		this._x1 = cssToTwips(corner[0]);
		this._y1 = cssToTwips(corner[1]);
	}

	/**
	 * The step is rounded before it is added, so many small ones don't add up: a delta of 0.4
	 * moves nothing, however often it is repeated.
	 */
	moveBy(delta: ReadonlyPair): void {
		this._x1 += round(delta[0]);
		this._y1 += round(delta[1]);
	}
	pMoveBy(delta: ReadonlyPair): void {
		this._x1 += coreToTwips(delta[0]);
		this._y1 += coreToTwips(delta[1]);
	}
	cMoveBy(delta: ReadonlyPair): void {
		this._x1 += cssToTwips(delta[0]);
		this._y1 += cssToTwips(delta[1]);
	}

	// The corners as the active layout shows them: 1 top left, 2 top right, 3 bottom left, 4 bottom right.

	get v1X(): number {
		// `??` falls back only when there is no answer; a layout that answers 0 is believed.
		return this._viewX(this._x1, this._y1) ?? this.pX1;
	}
	get v1Y(): number {
		return this._viewY(this._x1, this._y1) ?? this.pY1;
	}
	get v2X(): number {
		return this._viewX(this.x2, this._y1) ?? this.pX2;
	}
	/**
	 * Both coordinates of the corner go to the layout, though one comes back. Without a layout the
	 * top right corner has the y of the near edge, hence `pY1`.
	 */
	get v2Y(): number {
		return this._viewY(this.x2, this._y1) ?? this.pY1;
	}
	get v3X(): number {
		return this._viewX(this._x1, this.y2) ?? this.pX1;
	}
	get v3Y(): number {
		return this._viewY(this._x1, this.y2) ?? this.pY2;
	}
	get v4X(): number {
		return this._viewX(this.x2, this.y2) ?? this.pX2;
	}
	get v4Y(): number {
		return this._viewY(this.x2, this.y2) ?? this.pY2;
	}

	/** Nothing when no layout is active. */
	private _viewX(x: number, y: number): number | undefined {
		ensureValue(app.activeDocument, 'active document');
		// The point is made anew for each call and carries part and mode, so the layout can tell
		// where it belongs and can't change the rectangle through it.
		return app.activeDocument.activeLayout?.documentToViewX(new SimplePoint(x, y, this.part, this.mode));
	}

	private _viewY(x: number, y: number): number | undefined {
		ensureValue(app.activeDocument, 'active document');
		return app.activeDocument.activeLayout?.documentToViewY(new SimplePoint(x, y, this.part, this.mode));
	}
}

/**
 * Only the value is rounded; the edges come in as they are stored or converted. With an edge at
 * 10, 10.4 is still inside, while 10.5 becomes 11 and is out. When `far` is below `near`, nothing
 * fits.
 */
function spans(near: number, far: number, value: number): boolean {
	const rounded = round(value);
	return near <= rounded && rounded <= far;
}

/** Whether two extents of one axis share more than an end: their centres lie closer than half their sizes. */
export function overlap(startA: number, sizeA: number, startB: number, sizeB: number): boolean {
	// For 0 to 10 and 8 to 12 the centres 5 and 10 are 5 apart, less than the 7 of both halves.
	// From 10 to 14 they are 7 apart, which is a mere touch. Two extents without a size never
	// overlap, not even at the same place.
	return Math.abs(startA + sizeA / 2 - (startB + sizeB / 2)) < (sizeA + sizeB) / 2;
}

/**
 * The list stays loosely typed because it may hold two numbers or two corners; `toPair` tells them
 * apart at run time.
 */
type Corner = SimplePoint | readonly unknown[];

export const InternBoundsUtil = {
	/**
	 * A rectangle from corners in several forms: points or [x, y] pairs, as two arguments or as one list.
	 * One corner alone gives a rectangle without a size; what isn't a corner gives nothing.
	 */
	flexConstruct(a?: SimpleRectangle | Corner, b?: Corner): SimpleRectangle | undefined {
		if (!a) return undefined;
		// Given back itself, not as a copy, so later changes to the result reach the caller's
		// rectangle; `b` plays no part.
		if (a instanceof SimpleRectangle) return a;
		let near = toPair(a);
		let far = b === undefined || b === null ? near : toPair(b);
		// Reached by lists that aren't a pair of numbers themselves. Both entries must be points
		// or neither, and the second one replaces whatever `b` gave.
		if (
			!near &&
			Array.isArray(a) &&
			a.length >= 2 &&
			a[0] instanceof SimplePoint === a[1] instanceof SimplePoint
		) {
			near = toPair(a[0]);
			far = toPair(a[1]);
		}
		if (!near || !far) return undefined;
		// The near corner has to stand before the far one is written, since those setters derive
		// the size from it: (1, 2) and (5, 7) give 4 by 5. Part and mode of the corners aren't
		// taken over; the result has -1 for both.
		const rectangle = new SimpleRectangle(near[0], near[1], 0, 0);
		rectangle.x2 = far[0];
		rectangle.y2 = far[1];
		return rectangle;
	},

	// The new point has -1 for part and mode, whatever the rectangle holds.
	getTopLeft(rectangle: SimpleRectangle): SimplePoint {
		return new SimplePoint(rectangle.x1, rectangle.y1);
	},

	getBottomRight(rectangle: SimpleRectangle): SimplePoint {
		return new SimplePoint(rectangle.x2, rectangle.y2);
	},
} as const;

/**
 * A point yields a fresh pair, but an array is passed on itself and only its first two entries are
 * checked, so [1, 2, 3, 4] counts as the corner (1, 2).
 */
function toPair(corner: unknown): ReadonlyPair | undefined {
	if (corner instanceof SimplePoint) return corner.toArray();
	if (Array.isArray(corner) && typeof corner[0] === 'number' && typeof corner[1] === 'number') {
		return corner as unknown as ReadonlyPair;
	}
	return undefined;
}
