/** Finds places on an edge by their distance along it, from a table of lengths that is made once. */

import type { CubicBezier } from './CubicBezier';
import { lengthOf, moreOrEqual } from './FloatTools';

export class CubicBezierHelper {
	/** From the start up to the end of each chord. */
	readonly lengths: number[] = [];
	/** The chords that were measured: one for a straight edge. */
	readonly edgeCount: number;

	constructor(curve: CubicBezier, divisions = 9) {
		if (!curve.isBezier()) {
			this.edgeCount = 1;
			this.lengths.push(curve.edgeLength());
			return;
		}
		this.edgeCount = Math.min(Math.max(divisions, 1), 1000) + 1;
		let length = 0;
		let from = curve.start;
		for (let chord = 1; chord <= this.edgeCount; chord++) {
			const to = chord < this.edgeCount ? curve.interpolatePoint(chord / this.edgeCount) : curve.end;
			length += lengthOf(to.x - from.x, to.y - from.y);
			this.lengths.push(length);
			from = to;
		}
	}

	length(): number {
		return this.lengths[this.lengths.length - 1];
	}

	/** The share at that distance. */
	distanceToRelative(distance: number): number {
		if (distance <= 0) return 0;
		const whole = this.length();
		if (whole === 0 || moreOrEqual(distance, whole)) return 1;
		if (this.edgeCount === 1) return distance / whole;
		const chord = this.lengths.findIndex((length) => length >= distance);
		const low = chord > 0 ? this.lengths[chord - 1] : 0;
		return (chord + (distance - low) / (this.lengths[chord] - low)) / this.edgeCount;
	}
}
