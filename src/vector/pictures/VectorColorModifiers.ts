/**
 * What the engine's colour modifiers do, as steps that change one colour after the other. Pictures and whole subtrees
 * are changed by them, as pixels here and as filters of the canvas in `VectorColorFilters`. Alpha always stays.
 */

import type { ColorModifier } from '../../protocol/vectors/primitives';
import { parse } from '../colors/VectorColors';

/** Three weights and a constant for each of red, green and blue. Unless clamped, results may leave 0 to 1. */
export interface MatrixStep {
	readonly kind: 'matrix';
	readonly rows: readonly number[];
	readonly clamped: boolean;
}

export interface LinearStep {
	readonly kind: 'linear';
	readonly slopes: readonly number[];
	readonly intercepts: readonly number[];
}

export interface PowerStep {
	readonly kind: 'power';
	readonly exponent: number;
}

export type Step = MatrixStep | LinearStep | PowerStep;

/** Red, green and blue from 0 to 1, as bytes of sRGB divided by 255. */
export type Color = number[];

const LUMINANCE = [77 / 256, 151 / 256, 28 / 256];
const LUMINANCE_TO_ALPHA = [0.2125, 0.7154, 0.0721];
/** The smallest difference between two bytes becomes that of black and white. */
const THRESHOLD_SLOPE = 1e6;

const kinds = new Map<unknown, (modifier: ColorModifier) => Step[]>([
	['gray', () => [sameForAll([...LUMINANCE, 0])]],
	['invert', () => [linear(-1, [1, 1, 1])]],
	['luminance_to_alpha', () => [sameForAll([...LUMINANCE_TO_ALPHA.map((weight) => -weight), 1])]],
	['replace', ({ color }) => [towards(color, 0, true)]],
	['interpolate', ({ color, value }) => [towards(color, held(value, 0), false)]],
	['saturate', ({ matrix }) => ofNine(matrix, false)],
	['hueRotate', ({ matrix }) => ofNine(matrix, true)],
	['matrix', ({ matrix }) => ofTwenty(matrix)],
	[
		'black_and_white',
		({ value = 0.5 }) => {
			const intercept = 1 - THRESHOLD_SLOPE * value;
			return [sameForAll([...LUMINANCE, 0]), linear(THRESHOLD_SLOPE, [intercept, intercept, intercept])];
		},
	],
	[
		'gamma',
		({ value = 1 }) =>
			value > 0 && value <= 10 && value !== 1 ? [{ kind: 'power', exponent: 1 / value }] : [],
	],
	['RGBLuminanceContrast', luminanceContrastSteps],
]);

/** None for a modifier that changes nothing, or that isn't known. */
export function steps(modifier: ColorModifier): Step[] {
	return kinds.get(modifier.modifier)?.(modifier) ?? [];
}

export function changesColors(modifier: ColorModifier): boolean {
	return steps(modifier).length > 0;
}

/** Changes a colour in place. */
export function colorChange(modifier: ColorModifier): ((color: Color) => void) | undefined {
	const all = steps(modifier);
	if (!all.length) return undefined;
	return (color) => {
		for (const step of all) applyStep(step, color);
	};
}

/** Four bytes a pixel, as `getImageData` gives them. */
export function applyToPixels(data: Uint8ClampedArray, modifiers: readonly ColorModifier[]): void {
	const all = modifiers.flatMap(steps);
	if (!all.length) return;
	const color = [0, 0, 0];
	let last = -1;
	for (let at = 0; at < data.length; at += 4) {
		if (!data[at + 3]) continue;
		const packed = (data[at] << 16) | (data[at + 1] << 8) | data[at + 2];
		// Neighbours often have the same colour.
		if (packed !== last) {
			last = packed;
			for (let channel = 0; channel < 3; channel++) color[channel] = data[at + channel] / 255;
			for (const step of all) applyStep(step, color);
		}
		for (let channel = 0; channel < 3; channel++) data[at + channel] = color[channel] * 255;
	}
}

export function applyStep(step: Step, color: Color): void {
	if (step.kind === 'matrix') {
		const [r, g, b] = color;
		const { rows, clamped } = step;
		for (let channel = 0; channel < 3; channel++) {
			const row = channel * 4;
			const value = rows[row] * r + rows[row + 1] * g + rows[row + 2] * b + rows[row + 3];
			color[channel] = clamped ? clamp(value) : value;
		}
		return;
	}
	for (let channel = 0; channel < 3; channel++) {
		color[channel] =
			step.kind === 'linear'
				? clamp(color[channel] * step.slopes[channel] + step.intercepts[channel])
				: // A negative number has no power.
					clamp(color[channel]) ** step.exponent;
	}
}

/** -1 to 1 each. The contrast turns about the middle byte, 128. */
function luminanceContrastSteps({ red, green, blue, luminance, contrast }: ColorModifier): Step[] {
	const [r, g, b, light, steepness] = [red, green, blue, luminance, contrast].map((value) => held(value, -1));
	if (!r && !g && !b && !light && !steepness) return [];
	const slope = steepness >= 0 ? 128 / (128 - 127 * steepness) : (128 + 127 * steepness) / 128;
	const shared = light + (128 - 128 * slope) / 255;
	return [linear(slope, [r + shared, g + shared, b + shared])];
}

function sameForAll(row: readonly number[]): MatrixStep {
	return { kind: 'matrix', rows: [...row, ...row, ...row], clamped: true };
}

function linear(slope: number, intercepts: readonly number[]): LinearStep {
	return { kind: 'linear', slopes: [slope, slope, slope], intercepts };
}

/** So much of the colour as it was, the rest of the given one. */
function towards(color: string | undefined, share: number, clamped: boolean): MatrixStep {
	const { r, g, b } = parse(color) ?? { r: 0, g: 0, b: 0 };
	const rest = 1 - share;
	const rows = [share, 0, 0, rest * r, 0, share, 0, rest * g, 0, 0, share, rest * b];
	return { kind: 'matrix', rows, clamped };
}

function ofNine(matrix: readonly number[] | undefined, clamped: boolean): Step[] {
	if (matrix?.length !== 9) return [];
	const [a, b, c, d, e, f, g, h, i] = matrix;
	return [{ kind: 'matrix', rows: [a, b, c, 0, d, e, f, 0, g, h, i, 0], clamped }];
}

/** Rows of five: what alpha would add joins the constant, as if all were opaque. */
function ofTwenty(matrix: readonly number[] | undefined): Step[] {
	if (matrix?.length !== 20) return [];
	const rows = [0, 5, 10].flatMap((at) => [...matrix.slice(at, at + 3), matrix[at + 3] + matrix[at + 4]]);
	return [{ kind: 'matrix', rows, clamped: true }];
}

function held(value = 0, least: number): number {
	return Math.min(Math.max(value, least), 1);
}

function clamp(value: number): number {
	return Math.min(Math.max(value, 0), 1);
}
