/** A plain rectangle without a unit, between its smallest and its greatest corner. */

import { console } from '../core/console';
import { Point, type PointLike, wholeNumbers } from './Point';

export class Bounds {
	/** The corners are the bounds' own points. Empty bounds have none until `extend` (see `isValid`). */
	min!: Point;
	max!: Point;

	/** From two opposite corners, from a list of points, or empty. */
	constructor(a?: PointLike | readonly PointLike[], b?: PointLike) {
		if (!a) return;
		if (!b) {
			for (const point of a as readonly PointLike[]) this.extend(point);
			return;
		}
		this.min = copyOf(a as PointLike);
		const corner = copyOf(b);
		if (corner.x >= this.min.x && corner.y >= this.min.y) {
			this.max = corner;
		} else {
			this.max = this.min.clone();
			this.extend(corner);
		}
	}

	/** The first four whole numbers of the text as x, y, width and height. */
	static parse(text: unknown): Bounds | undefined {
		if (typeof text !== 'string') {
			console.error('invalid input type, expected string');
			return undefined;
		}
		const numbers = wholeNumbers(text);
		if (numbers.length < 4) {
			console.error('incomplete rectangle');
			return undefined;
		}
		return fromRectangle(numbers, 0);
	}

	/** Every four whole numbers of the text as one bounds. */
	static parseArray(text: unknown): Bounds[] | undefined {
		if (typeof text !== 'string') {
			console.error('invalid input type, expected string');
			return undefined;
		}
		const numbers = wholeNumbers(text);
		const list: Bounds[] = [];
		for (let at = 0; at + 4 <= numbers.length; at += 4) list.push(fromRectangle(numbers, at));
		return list;
	}

	/** Bounds are given back themselves, not as a copy. */
	static toBounds(a: Bounds | readonly PointLike[]): Bounds;
	static toBounds(a: PointLike, b: PointLike): Bounds;
	static toBounds(missing: undefined | null): undefined;
	static toBounds(
		a: Bounds | PointLike | readonly PointLike[] | undefined | null,
		b?: PointLike,
	): Bounds | undefined {
		if (!a) return undefined;
		return a instanceof Bounds ? a : new Bounds(a, b);
	}

	/** Enlarges the bounds so that the point lies within. */
	extend(point: PointLike): this {
		const { x, y } = Point.toPoint(point);
		if (this.min) {
			this.min.x = Math.min(x, this.min.x);
			this.min.y = Math.min(y, this.min.y);
			this.max.x = Math.max(x, this.max.x);
			this.max.y = Math.max(y, this.max.y);
		} else {
			this.min = new Point(x, y);
			this.max = new Point(x, y);
		}
		return this;
	}

	clone(): Bounds {
		return this.min ? new Bounds(this.min, this.max) : new Bounds();
	}

	isValid(): boolean {
		return !!(this.min && this.max);
	}

	getCenter(rounded = false): Point {
		return new Point((this.min.x + this.max.x) / 2, (this.min.y + this.max.y) / 2, rounded);
	}

	getTopLeft(): Point {
		return this.min.clone();
	}
	getTopRight(): Point {
		return new Point(this.max.x, this.min.y);
	}
	getBottomLeft(): Point {
		return new Point(this.min.x, this.max.y);
	}
	getBottomRight(): Point {
		return this.max.clone();
	}

	/** Bottom left, bottom right, top left, top right. */
	getPointArray(): Point[] {
		return [this.getBottomLeft(), this.getBottomRight(), this.getTopLeft(), this.getTopRight()];
	}

	/** Width and height. */
	getSize(): Point {
		return new Point(this.max.x - this.min.x, this.max.y - this.min.y);
	}

	round(): void {
		this.min._round();
		this.max._round();
	}

	translate(dx: number, dy: number): void {
		this.min.x += dx;
		this.min.y += dy;
		this.max.x += dx;
		this.max.y += dy;
	}

	add(point: { x: number; y: number }): Bounds {
		return this.clone()._add(point);
	}
	_add(point: { x: number; y: number }): this {
		this.translate(point.x, point.y);
		return this;
	}

	/** A point or bounds on the edge is inside. */
	contains(other: Bounds | PointLike): boolean {
		if (!(other instanceof Bounds)) {
			const { x, y } = Point.toPoint(other);
			return x >= this.min.x && x <= this.max.x && y >= this.min.y && y <= this.max.y;
		}
		return (
			other.min.x >= this.min.x &&
			other.max.x <= this.max.x &&
			other.min.y >= this.min.y &&
			other.max.y <= this.max.y
		);
	}

	/** Bounds that only touch intersect too. */
	intersects(other: Bounds | readonly PointLike[]): boolean {
		const bounds = Bounds.toBounds(other);
		return this._meetsX(bounds) && this._meetsY(bounds);
	}

	intersectsAny(list: readonly Bounds[]): boolean {
		return list.some((bounds) => bounds.intersects(this));
	}

	/** The gap between the two; 0 when they touch. */
	distanceTo(other: Bounds): number {
		const gapX = this._meetsX(other) ? 0 : gap(this.min.x, this.max.x, other.min.x, other.max.x);
		const gapY = this._meetsY(other) ? 0 : gap(this.min.y, this.max.y, other.min.y, other.max.y);
		return Math.hypot(gapX, gapY);
	}

	private _meetsX(other: Bounds): boolean {
		return other.max.x >= this.min.x && other.min.x <= this.max.x;
	}
	private _meetsY(other: Bounds): boolean {
		return other.max.y >= this.min.y && other.min.y <= this.max.y;
	}

	clampX(x: number): number {
		return Math.max(this.min.x, Math.min(this.max.x, x));
	}
	clampY(y: number): number {
		return Math.max(this.min.y, Math.min(this.max.y, y));
	}

	/** The nearest point, or bounds, that lies within. */
	clamp(other: Point): Point;
	clamp(other: Bounds): Bounds;
	clamp(other: unknown): Point | Bounds | undefined {
		if (other instanceof Point) return new Point(this.clampX(other.x), this.clampY(other.y));
		if (other instanceof Bounds) return new Bounds(this.clamp(other.min), this.clamp(other.max));
		console.error('invalid argument type');
		return undefined;
	}

	equals(other: Bounds): boolean {
		return this.min.equals(other.min) && this.max.equals(other.max);
	}

	toString(): string {
		return `[${this.min}, ${this.max}]`;
	}

	/** x, y, width and height. */
	toRectangle(): [x: number, y: number, width: number, height: number] {
		return [this.min.x, this.min.y, this.max.x - this.min.x, this.max.y - this.min.y];
	}

	/** "x, y, width, height", as messages write a rectangle. */
	toCoreString(): string {
		return this.toRectangle().join(', ');
	}
}

function copyOf(point: PointLike): Point {
	const own = Point.toPoint(point);
	return own === point ? own.clone() : own;
}

function fromRectangle(numbers: number[], at: number): Bounds {
	const [x, y] = [numbers[at], numbers[at + 1]];
	return new Bounds(new Point(x, y), new Point(x + numbers[at + 2], y + numbers[at + 3]));
}

function gap(minA: number, maxA: number, minB: number, maxB: number): number {
	return minA > maxB ? minA - maxB : minB - maxA;
}
