/** A plain point without a unit: pointer positions, section and overlay geometry, sizes, cell addresses. */

import { console } from '../core/console';
import { round } from './units';

/** What the operations take for a point; a document position counts with its twips. */
export type PointLike = Point | { x: number; y: number } | readonly [x: number, y: number];

export class Point {
	x: number;
	y: number;

	constructor(x: number, y: number, rounded = false) {
		this.x = rounded ? round(x) : x;
		this.y = rounded ? round(y) : y;
	}

	/** The first two whole numbers of the text, whatever stands between them. */
	static parse(text: unknown): Point | undefined {
		if (typeof text !== 'string') {
			console.error('invalid point string');
			return undefined;
		}
		const numbers = wholeNumbers(text);
		if (numbers.length < 2) {
			console.error('incomplete point');
			return undefined;
		}
		return new Point(numbers[0], numbers[1]);
	}

	/** A point is given back itself, not as a copy. */
	static toPoint(point: PointLike): Point;
	static toPoint(x: number, y: number, rounded?: boolean): Point;
	static toPoint(missing: undefined | null): undefined;
	static toPoint(x: PointLike | number | undefined | null, y?: number, rounded?: boolean): Point | undefined {
		if (x instanceof Point) return x;
		if (x === undefined || x === null) return undefined;
		if (typeof x === 'number') return new Point(x, y as number, rounded);
		return 'x' in x ? new Point(x.x, x.y) : new Point(x[0], x[1]);
	}

	/** Rounded to five decimals. */
	static formatNum(value: number): number {
		return round(value * 100000) / 100000;
	}

	clone(): Point {
		return new Point(this.x, this.y);
	}

	// New points

	add(point: PointLike): Point {
		return this.clone()._add(Point.toPoint(point));
	}
	subtract(point: PointLike): Point {
		return this.clone()._subtract(Point.toPoint(point));
	}
	divideBy(divisor: number): Point {
		return new Point(this.x / divisor, this.y / divisor);
	}
	multiplyBy(factor: number): Point {
		return new Point(this.x * factor, this.y * factor);
	}
	round(): Point {
		return new Point(this.x, this.y, true);
	}
	floor(): Point {
		return new Point(Math.floor(this.x), Math.floor(this.y));
	}
	ceil(): Point {
		return new Point(Math.ceil(this.x), Math.ceil(this.y));
	}

	// The same on the point itself, which they return

	_add(point: { x: number; y: number }): this {
		this.x += point.x;
		this.y += point.y;
		return this;
	}
	_subtract(point: { x: number; y: number }): this {
		this.x -= point.x;
		this.y -= point.y;
		return this;
	}
	_divideBy(divisor: number): this {
		this.x /= divisor;
		this.y /= divisor;
		return this;
	}
	_multiplyBy(factor: number): this {
		this.x *= factor;
		this.y *= factor;
		return this;
	}
	_round(): this {
		this.x = round(this.x);
		this.y = round(this.y);
		return this;
	}
	_floor(): this {
		this.x = Math.floor(this.x);
		this.y = Math.floor(this.y);
		return this;
	}
	_ceil(): this {
		this.x = Math.ceil(this.x);
		this.y = Math.ceil(this.y);
		return this;
	}

	length(): number {
		return Math.sqrt(this.x * this.x + this.y * this.y);
	}

	/** Positive when `point` lies clockwise from this direction on the screen. */
	cross(point: { x: number; y: number }): number {
		return this.x * point.y - this.y * point.x;
	}
	dot(point: { x: number; y: number }): number {
		return this.x * point.x + this.y * point.y;
	}

	distanceTo(point: PointLike): number {
		const other = Point.toPoint(point);
		return Math.hypot(other.x - this.x, other.y - this.y);
	}

	equals(point: PointLike): boolean {
		const other = Point.toPoint(point);
		return Math.abs(other.x - this.x) < Number.EPSILON && Math.abs(other.y - this.y) < Number.EPSILON;
	}

	/** Whether `point`, read as a size, fits into this one. */
	contains(point: PointLike): boolean {
		const other = Point.toPoint(point);
		return Math.abs(other.x) <= Math.abs(this.x) && Math.abs(other.y) <= Math.abs(this.y);
	}

	/** The setters tell whether the value has changed. */
	setX(x: number): boolean {
		if (x === this.x) return false;
		this.x = x;
		return true;
	}
	setY(y: number): boolean {
		if (y === this.y) return false;
		this.y = y;
		return true;
	}
	assign(point: { x: number; y: number }): boolean {
		const changedX = this.setX(point.x);
		return this.setY(point.y) || changedX;
	}

	toString(): string {
		return `Point(${Point.formatNum(this.x)}, ${Point.formatNum(this.y)})`;
	}
}

/** Every run of digits with the sign directly before it; anything else separates. */
export function wholeNumbers(text: string): number[] {
	return text.match(/-?\d+/g)?.map(Number) ?? [];
}
