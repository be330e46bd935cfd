/** Puts a laid out text into its place among drawing primitives. */

import type { RangeValues } from '../../src/protocol/vectors/primitives';

/** Where the corner of the text's page lies on that of the primitives, and how much it is enlarged. */
export interface TextPlace {
	left: number;
	top: number;
	scale: number;
}

/** From twips of the text's page to those of the primitives. A tenth of one is seen at no zoom. */
export class Placed {
	constructor(private readonly place: TextPlace) {}

	get scale(): number {
		return this.place.scale;
	}

	length(twips: number): number {
		return tenths(twips * this.place.scale);
	}

	x(twips: number): number {
		return tenths(this.place.left + twips * this.place.scale);
	}

	y(twips: number): number {
		return tenths(this.place.top + twips * this.place.scale);
	}

	range(left: number, top: number, right: number, bottom: number): RangeValues {
		return [this.x(left), this.y(top), this.x(right), this.y(bottom)];
	}

	rectangle(left: number, top: number, right: number, bottom: number): string {
		const [fromX, fromY, toX, toY] = this.range(left, top, right, bottom);
		return `M${fromX} ${fromY}H${toX}V${toY}H${fromX}Z`;
	}
}

export function tenths(twips: number): number {
	return Math.round(twips * 10) / 10;
}
