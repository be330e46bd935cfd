/** Where objects stand on a slide, and how they get from there to their places on the next one. Lengths are twips, angles radians. */

import { Matrix2D } from '../../geometry/Matrix2D';
import type { VectorEntry } from '../../protocol/vectors/pages';

export interface MorphPlace {
	centerX: number;
	centerY: number;
	width: number;
	/** Below 0 for an object that is mirrored. */
	height: number;
	/** Clockwise on the screen. */
	angle: number;
}

export const places = {
	/** None for what covers nothing. */
	placeOf({ transform, x, y, width, height }: VectorEntry): MorphPlace | undefined {
		const hasBox = x !== undefined && y !== undefined && width !== undefined && height !== undefined;
		const frame =
			Matrix2D.fromArray(transform) ?? (hasBox ? new Matrix2D(width, 0, 0, height, x, y) : undefined);
		if (!frame) return undefined;
		const { x: centerX, y: centerY } = frame.apply(0.5, 0.5);
		const isMirrored = frame.a * frame.d - frame.b * frame.c < 0;
		const down = frame.lengthOfYAxis();
		return {
			centerX,
			centerY,
			width: frame.lengthOfXAxis(),
			height: isMirrored ? -down : down,
			angle: frame.rotation(),
		};
	},

	/** What is put there keeps its size, and moves and turns with the place. */
	anchorOf({ centerX, centerY, angle }: MorphPlace): Matrix2D {
		return Matrix2D.IDENTITY.rotateAround(0, 0, angle).translate(centerX, centerY);
	},

	/** The shorter way. */
	turnBetween(from: number, to: number): number {
		const full = 2 * Math.PI;
		const turn = (to - from) % full;
		if (turn > Math.PI) return turn - full;
		return turn < -Math.PI ? turn + full : turn;
	},

	/** The second place, written so that an object that is mirrored in one of them flips over without spinning. */
	endOf(from: MorphPlace, to: MorphPlace): MorphPlace {
		if (from.height * to.height >= 0) return to;
		const flipped = { ...to, width: -to.width, height: -to.height, angle: to.angle + Math.PI };
		const turnTo = ({ angle }: MorphPlace) => Math.abs(places.turnBetween(from.angle, angle));
		return turnTo(flipped) < turnTo(to) ? flipped : to;
	},

	/** `t` runs from 0 to 1. */
	placeAt(from: MorphPlace, to: MorphPlace, t: number): MorphPlace {
		const end = places.endOf(from, to);
		const between = (name: keyof MorphPlace) => from[name] + (end[name] - from[name]) * t;
		return {
			centerX: between('centerX'),
			centerY: between('centerY'),
			width: between('width'),
			height: between('height'),
			angle: from.angle + places.turnBetween(from.angle, end.angle) * t,
		};
	},

	/** Carries what stands in the one place to the other. */
	moving(from: MorphPlace, to: MorphPlace): Matrix2D {
		const factor = (name: 'width' | 'height') => (from[name] === 0 ? 1 : to[name] / from[name]);
		return Matrix2D.IDENTITY.translate(-from.centerX, -from.centerY)
			.rotateAround(0, 0, -from.angle)
			.scale(factor('width'), factor('height'))
			.rotateAround(0, 0, to.angle)
			.translate(to.centerX, to.centerY);
	},
};
