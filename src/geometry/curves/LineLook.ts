/** How a line looks, with every value set: the engine leaves out what is as usual. */

import type { LineValues } from '../../protocol/vectors/primitives';

export class LineLook {
	/** What a line has whose values don't say, in every document. */
	static defaults: LineValues = {
		color: '#000000',
		width: 0,
		transparence: 0,
		linejoin: 'round',
		linecap: 'butt',
	};

	readonly color: string;
	/** In twips; 0 is a hairline. */
	readonly width: number;
	/** From 0, opaque, to 1. */
	readonly transparence: number;
	readonly join: string;
	readonly cap: string;
	/** Dashes and gaps in turn, in twips. */
	readonly dashes: readonly number[];
	/** Of one round of them. */
	readonly dashesLength: number;

	static takeDefaults(values?: LineValues | null): void {
		LineLook.defaults = { ...LineLook.defaults, ...values };
	}

	constructor(values?: LineValues | null) {
		const { color, width, transparence, linejoin, linecap, stroke } = { ...LineLook.defaults, ...values };
		this.color = color ?? '#000000';
		this.width = width ?? 0;
		this.transparence = transparence ?? 0;
		this.join = linejoin ?? 'round';
		this.cap = linecap ?? 'butt';
		this.dashes = stroke?.dotDashArray ?? [];
		const length = stroke?.fullDotDashLen ?? 0;
		this.dashesLength = length > 0 ? length : this.dashes.reduce((sum, dash) => sum + dash, 0);
	}

	isDashed(): boolean {
		return this.dashes.length > 0 && this.dashesLength > 0;
	}
}
