/**
 * Lays a gradient out on a range as the engine does. In the frame's own space a ramp runs along y from 0 to 1, a
 * mirrored one from -1 to 1, a round one fills the circle of radius 1 and a boxed one the square from -1 to 1.
 */

import { Matrix2D } from '../../geometry/Matrix2D';
import type { Range2D } from '../../geometry/Range2D';
import type { Gradient } from '../../protocol/vectors/primitives';

export interface GradientFrame {
	/** From the frame's space to the page. */
	matrix: Matrix2D;
	/** The width of the box on which the ramp lies, by its height. */
	aspectRatio: number;
}

/** The box on which the ramp is laid out, before it is turned. */
interface Extent {
	left: number;
	top: number;
	width: number;
	height: number;
}

export const VectorGradientFrame = {
	/** Nothing for a range that is missing or empty. */
	create(gradient: Gradient, range: Range2D | undefined): GradientFrame | undefined {
		if (!range || range.isEmpty()) return undefined;
		// Angles of gradients go counter-clockwise.
		const turn = (-(gradient.angle ?? 0) * Math.PI) / 180;
		switch (gradient.style) {
			case 'radial':
			case 'elliptical':
				return elliptical(gradient, range, turn);
			case 'square':
			case 'rect':
				return boxed(gradient, range, turn);
			default:
				return oneDimensional(gradient, growForRotation(extentOf(range), turn), turn);
		}
	},
};

function extentOf({ minX, minY, width, height }: Range2D): Extent {
	return { left: minX, top: minY, width, height };
}

/** About its centre. */
function resize({ left, top, width, height }: Extent, newWidth: number, newHeight: number): Extent {
	return {
		left: left - (newWidth - width) / 2,
		top: top - (newHeight - height) / 2,
		width: newWidth,
		height: newHeight,
	};
}

/** The upright box around the turned one. */
function growForRotation(extent: Extent, turn: number): Extent {
	if (!turn) return extent;
	const [cos, sin] = [Math.abs(Math.cos(turn)), Math.abs(Math.sin(turn))];
	const { width, height } = extent;
	return resize(extent, width * cos + height * sin, height * cos + width * sin);
}

function oneDimensional({ style, border = 0 }: Gradient, extent: Extent, turn: number): GradientFrame {
	const ramp =
		style === 'axial'
			? Matrix2D.IDENTITY.scale(1, (1 - border) / 2).translate(0, 0.5)
			: Matrix2D.IDENTITY.scale(1, 1 - border).translate(0, border);
	return place(ramp, extent, turn, extent.left, extent.top);
}

function elliptical(gradient: Gradient, range: Range2D, turn: number): GradientFrame {
	const { width, height } = range;
	const extent = extentOf(range);
	if (gradient.style === 'elliptical') {
		return centered(gradient, range, resize(extent, width * Math.SQRT2, height * Math.SQRT2), turn);
	}
	const diagonal = Math.hypot(width, height);
	return centered(gradient, range, resize(extent, diagonal, diagonal), 0);
}

function boxed(gradient: Gradient, range: Range2D, turn: number): GradientFrame {
	const extent = extentOf(range);
	if (gradient.style === 'rect') return centered(gradient, range, growForRotation(extent, turn), turn);
	const side = Math.max(range.width, range.height);
	return centered(gradient, range, resize(extent, side, side), turn);
}

function centered(gradient: Gradient, range: Range2D, extent: Extent, turn: number): GradientFrame {
	const { border = 0, offsetX = 0.5, offsetY = 0.5 } = gradient;
	const half = (1 - border) / 2;
	return place(
		Matrix2D.IDENTITY.scale(half, half).translate(0.5, 0.5),
		extent,
		turn,
		extent.left + (offsetX - 0.5) * range.width,
		extent.top + (offsetY - 0.5) * range.height,
	);
}

/** `ramp` maps the frame's space to the unit square of the extent. */
function place(ramp: Matrix2D, extent: Extent, turn: number, left: number, top: number): GradientFrame {
	const { width, height } = extent;
	const sized = ramp.scale(width, height);
	const turned = turn ? sized.rotateAround(width / 2, height / 2, turn) : sized;
	return { matrix: turned.translate(left, top), aspectRatio: height ? width / height : 1 };
}
