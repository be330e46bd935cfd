/** Frames that glide into each other. Each is a matrix that maps the unit square onto a box on the slide, in twips. */

import { Matrix2D } from '../../geometry/Matrix2D';

export interface FrameParts {
	x: number;
	y: number;
	/** Radians, clockwise on the screen. */
	rotation: number;
	scaleX: number;
	scaleY: number;
	shear: number;
}

export const frames = {
	partsOf({ a, b, c, d, e, f }: Matrix2D): FrameParts {
		const scaleX = Math.hypot(a, b);
		const rotation = scaleX === 0 ? 0 : Math.atan2(b, a);
		const [cos, sin] = [Math.cos(rotation), Math.sin(rotation)];
		const along = c * cos + d * sin;
		const scaleY = d * cos - c * sin;
		return { x: e, y: f, rotation, scaleX, scaleY, shear: scaleY === 0 ? 0 : along / scaleY };
	},

	frameOf({ x, y, rotation, scaleX, scaleY, shear }: FrameParts): Matrix2D {
		const [cos, sin] = [Math.cos(rotation), Math.sin(rotation)];
		const along = shear * scaleY;
		return new Matrix2D(
			scaleX * cos,
			scaleX * sin,
			along * cos - scaleY * sin,
			along * sin + scaleY * cos,
			x,
			y,
		);
	},

	/** `t` runs from 0 to 1. The frame turns the shorter way. */
	interpolate(from: Matrix2D, to: Matrix2D, t: number): Matrix2D {
		const [start, end] = [frames.partsOf(from), frames.partsOf(to)];
		const between = (name: keyof FrameParts) => start[name] + (end[name] - start[name]) * t;
		const full = 2 * Math.PI;
		let turn = (end.rotation - start.rotation) % full;
		if (turn > Math.PI) turn -= full;
		else if (turn <= -Math.PI) turn += full;
		return frames.frameOf({
			x: between('x'),
			y: between('y'),
			rotation: start.rotation + turn * t,
			scaleX: between('scaleX'),
			scaleY: between('scaleY'),
			shear: between('shear'),
		});
	},

	/** Carries what is drawn in one frame to another; nothing for a frame without an area. */
	mapping(source: Matrix2D, target: Matrix2D): Matrix2D | null {
		return source.invert()?.then(target) ?? null;
	},
};
