/**
 * A position in the document, in whole twips, with the part and mode it belongs to. Prefixes name the unit:
 * none for twips, p for core pixels, c for CSS pixels, v for the place where the active layout shows it.
 */

import { app } from '../core/app';
import { ensureValue } from '../core/ensureValue';
import { coreToTwips, cssToTwips, round, twipsToCore, twipsToCss } from './units';

/** x and y, in the unit that the member's prefix names. */
export type Pair = [x: number, y: number];
export type ReadonlyPair = readonly [x: number, y: number];

export class SimplePoint {
	private _x: number;
	private _y: number;

	/** -1 stands for no part and no mode. */
	constructor(
		x: number,
		y: number,
		public part = -1,
		public mode = -1,
	) {
		this._x = round(x);
		this._y = round(y);
	}

	static fromCorePixels(point: ReadonlyPair, part?: number, mode?: number): SimplePoint {
		return new SimplePoint(coreToTwips(point[0]), coreToTwips(point[1]), part, mode);
	}

	clone(): SimplePoint {
		return new SimplePoint(this._x, this._y, this.part, this.mode);
	}

	get x(): number {
		return this._x;
	}
	set x(twips: number) {
		this._x = round(twips);
	}

	get y(): number {
		return this._y;
	}
	set y(twips: number) {
		this._y = round(twips);
	}

	get pX(): number {
		return twipsToCore(this._x);
	}
	set pX(pixels: number) {
		this._x = coreToTwips(pixels);
	}

	get pY(): number {
		return twipsToCore(this._y);
	}
	set pY(pixels: number) {
		this._y = coreToTwips(pixels);
	}

	get cX(): number {
		return twipsToCss(this._x);
	}
	set cX(pixels: number) {
		this._x = cssToTwips(pixels);
	}

	get cY(): number {
		return twipsToCss(this._y);
	}
	set cY(pixels: number) {
		this._y = cssToTwips(pixels);
	}

	get vX(): number {
		ensureValue(app.activeDocument, 'active document');
		return app.activeDocument.activeLayout?.documentToViewX(this) ?? this.pX;
	}

	get vY(): number {
		ensureValue(app.activeDocument, 'active document');
		return app.activeDocument.activeLayout?.documentToViewY(this) ?? this.pY;
	}

	equals(point: ReadonlyPair): boolean {
		return this._x === round(point[0]) && this._y === round(point[1]);
	}

	pEquals(point: ReadonlyPair): boolean {
		return this.pX === round(point[0]) && this.pY === round(point[1]);
	}

	cEquals(point: ReadonlyPair): boolean {
		return this.cX === round(point[0]) && this.cY === round(point[1]);
	}

	toArray(): Pair {
		return [this._x, this._y];
	}

	pToArray(): Pair {
		return [this.pX, this.pY];
	}

	cToArray(): Pair {
		return [this.cX, this.cY];
	}

	vToArray(): Pair {
		return [this.vX, this.vY];
	}

	distanceTo(point: ReadonlyPair): number {
		return Math.hypot(this._x - point[0], this._y - point[1]);
	}

	pDistanceTo(point: ReadonlyPair): number {
		return Math.hypot(this.pX - point[0], this.pY - point[1]);
	}

	cDistanceTo(point: ReadonlyPair): number {
		return Math.hypot(this.cX - point[0], this.cY - point[1]);
	}
}

export const InternPointUtil = {
	/** How much larger each zoom level shows the document than the one below it. */
	SCALE: 1.2,
} as const;
