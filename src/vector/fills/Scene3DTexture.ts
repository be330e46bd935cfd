/**
 * What lies on the faces of 3D objects, as numbers for whoever paints them. Places are those of the texture: from (0, 0)
 * to its size, with y down.
 */

import type { Matrix2D } from '../../geometry/Matrix2D';
import { Range2D } from '../../geometry/Range2D';
import { twipsPerUnit } from '../../geometry/scenes/scenes';
import type { Gradient, GraphicFill, Hatch } from '../../protocol/vectors/primitives';
import { VectorGradientFrame } from './VectorGradientFrame';

export type TextureSize = readonly number[];

/** From 0 to 1. */
export type Rgb = [red: number, green: number, blue: number];

export interface GradientLook {
	/** Its place among the `styles`. */
	style: number;
	/** From the texture to the gradient's own space. */
	back: Matrix2D;
	/** The width of the box on which it lies, by its height. */
	aspect: number;
	/** Flat bands between two stops; 0 is smooth. */
	steps: number;
	offsets: number[];
	/** Three numbers for each stop. */
	colors: number[];
}

export interface HatchLook {
	/** Three numbers for each set of lines: x and y times the first two and the third come to a whole number on a line. */
	rows: number[];
	color: Rgb;
	fillBackground: boolean;
}

export interface PictureLook {
	checksum?: number;
	/** One copy of it: left, top, width and height. */
	range: [left: number, top: number, width: number, height: number];
	tiled: boolean;
	/** By what share every other row is moved, or every other column. */
	offsetX: number;
	offsetY: number;
}

export const styles: readonly string[] = ['linear', 'axial', 'radial', 'elliptical', 'square', 'rect'];

/** Lines of a hatch that has no distance between them. */
const LINES = 10;

/** What is no colour is black. */
export function rgb(color: string | undefined): Rgb {
	const value = Number.parseInt(String(color).slice(1), 16) || 0;
	return [(value >> 16) & 255, (value >> 8) & 255, value & 255].map((byte) => byte / 255) as Rgb;
}

/** Nothing for one without colours. */
export function gradientOf(gradient: Gradient, size: TextureSize): GradientLook | undefined {
	const { colorStops = [], style = '', steps = 0 } = gradient;
	const frame = VectorGradientFrame.create(gradient, rangeOf(size));
	const back = frame?.matrix.invert();
	if (!frame || !back || !colorStops.length) return undefined;
	const isOneColor = colorStops.every(({ color }) => color === colorStops[0].color);
	const stops = isOneColor ? [{ ...colorStops[0], offset: 0 }] : colorStops;
	return {
		style: Math.max(0, styles.indexOf(style)),
		back,
		aspect: frame.aspectRatio,
		steps,
		offsets: stops.map(({ offset }) => offset),
		colors: stops.flatMap(({ color }) => rgb(color)),
	};
}

export function hatchOf(
	{ style, distance = 0, angle = 0, color, fillBackground }: Hatch,
	size: TextureSize,
): HatchLook {
	const angles = [angle];
	if (style === 'double' || style === 'triple') angles.push(angle + Math.PI / 2);
	if (style === 'triple') angles.push(angle + Math.PI / 4);
	const rows = angles.flatMap((angle) => {
		// Lines lie across it as the colours of a plain gradient do.
		const { matrix } = VectorGradientFrame.create({ angle: (angle * 180) / Math.PI }, rangeOf(size)) ?? {};
		const back = matrix?.invert();
		if (!matrix || !back) return [];
		const lines = distance ? matrix.lengthOfYAxis() / (distance / twipsPerUnit) : LINES;
		return [back.b, back.d, back.f].map((value) => value * lines);
	});
	return { rows, color: rgb(color), fillBackground: fillBackground === true };
}

export function pictureOf(fill: GraphicFill, [width, height]: TextureSize): PictureLook {
	const { checksum, graphicRange = [0, 0, 1, 1], tiling } = fill;
	const [left, top, right, bottom] = graphicRange;
	const [x, y] = [fill.offsetX, fill.offsetY].map((offset = 0) => Math.min(Math.max(offset, 0), 1));
	return {
		checksum,
		range: [
			left * width,
			top * height,
			Math.max(1, (right - left) * width),
			Math.max(1, (bottom - top) * height),
		],
		tiled: tiling === true,
		offsetX: x > 1e-9 ? x : 0,
		offsetY: x > 1e-9 ? 0 : y,
	};
}

function rangeOf([width, height]: TextureSize): Range2D {
	return new Range2D(0, 0, width, height);
}
