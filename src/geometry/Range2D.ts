/** The area between two corners, in the caller's unit. It never changes: every operation gives a new one. */

import { Point } from './Point';
import type { XY } from './XY';

export class Range2D {
	/** The corners stay as they are given, also the wrong way round: such a range is empty. */
	constructor(
		readonly minX: number,
		readonly minY: number,
		readonly maxX: number,
		readonly maxY: number,
	) {}

	/** From [minX, minY, maxX, maxY]; nothing when values are missing. */
	static fromArray(values: readonly number[] | null | undefined): Range2D | undefined {
		if (!values || values.length < 4) return undefined;
		return new Range2D(values[0], values[1], values[2], values[3]);
	}

	/** The smallest range that holds the points; without points an empty one, which changes no union. */
	static fromPoints(points: Iterable<XY>): Range2D {
		let [minX, minY, maxX, maxY] = [Infinity, Infinity, -Infinity, -Infinity];
		for (const { x, y } of points) {
			minX = Math.min(minX, x);
			minY = Math.min(minY, y);
			maxX = Math.max(maxX, x);
			maxY = Math.max(maxY, y);
		}
		return new Range2D(minX, minY, maxX, maxY);
	}

	get width(): number {
		return this.maxX - this.minX;
	}
	get height(): number {
		return this.maxY - this.minY;
	}
	get centerX(): number {
		return (this.minX + this.maxX) / 2;
	}
	get centerY(): number {
		return (this.minY + this.maxY) / 2;
	}

	/** By so much on each side; negative values shrink. */
	expand(across: number, down: number): Range2D {
		return new Range2D(this.minX - across, this.minY - down, this.maxX + across, this.maxY + down);
	}

	/** The nearest point that lies within. */
	clamp(point: XY): Point {
		return new Point(
			Math.min(Math.max(point.x, this.minX), this.maxX),
			Math.min(Math.max(point.y, this.minY), this.maxY),
		);
	}

	union(other: Range2D): Range2D {
		return new Range2D(
			Math.min(this.minX, other.minX),
			Math.min(this.minY, other.minY),
			Math.max(this.maxX, other.maxX),
			Math.max(this.maxY, other.maxY),
		);
	}

	/** The range around the mapped corners; larger than the mapped shape when that is turned. */
	transform(mapping: { apply(x: number, y: number): XY }): Range2D {
		return Range2D.fromPoints([
			mapping.apply(this.minX, this.minY),
			mapping.apply(this.maxX, this.minY),
			mapping.apply(this.maxX, this.maxY),
			mapping.apply(this.minX, this.maxY),
		]);
	}

	/** No width or no height counts as empty, and so does a corner that is no number. */
	isEmpty(): boolean {
		return !(this.maxX > this.minX && this.maxY > this.minY);
	}

	toArray(): [minX: number, minY: number, maxX: number, maxY: number] {
		return [this.minX, this.minY, this.maxX, this.maxY];
	}
}
