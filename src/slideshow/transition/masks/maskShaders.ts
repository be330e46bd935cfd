/**
 * Where the new picture shows, for the graphics card: a condition for each transition, on the place `uv`, which runs from
 * the top left to the bottom right, and the progress `p`. `pieces.ts` has the same as shapes.
 */

import type { TransitionFilterInfo } from '../TransitionFilterInfo';
import { TransitionSubType, TransitionType } from '../types';
import { BARS, bladesOf, CELLS, random, waterfallStart } from './sweep';

const { DIAMOND, VERTICAL, HORIZONTAL, ACROSS, CORNERSIN, LEFTTORIGHT, TOPTOBOTTOM } = TransitionSubType;

/**
 * GLSL has no constant for it, and the conditions for the wheel and the fan need it.
 */
const PI = 'const float PI = 3.141592653589793;';

/** When each bar or cell appears, row after row. Graphics cards would come to other numbers. */
function orderOf(columns: number, rows: number): string {
	// The index runs along a row first, which must agree with the lookup in the condition for
	// DISSOLVE: column + CELLS * row. The numbers come from the same function that pieces.ts
	// calls, so both ways of drawing show the same bars and cells.
	const values = Array.from({ length: columns * rows }, (_, i) =>
		random(i % columns, Math.floor(i / columns)),
	);
	// Six fixed digits keep a decimal point in each number, as an array of floats needs.
	return `const float order[${values.length}] = float[](${values.map((value) => value.toFixed(6)).join()});`;
}

/**
 * Written once, when the module loads, since they depend on nothing in the info.
 */
const orders = new Map<TransitionType, string>([
	[TransitionType.RANDOMBARWIPE, orderOf(BARS, 1)],
	[TransitionType.DISSOLVE, orderOf(CELLS, CELLS)],
]);

/** What the condition needs. */
export function maskHelpersOf({ transitionType }: TransitionFilterInfo): string {
	return `${PI}\n${orders.get(transitionType) ?? ''}\n`;
}

type Mask = (info: TransitionFilterInfo) => string;

const masks = new Map<TransitionType, Mask>([
	[
		TransitionType.BARWIPE,
		({ transitionSubtype: subtype, isDirectionForward: isForward }) => {
			// Backwards, a bar starts from the opposite edge. At p = 0.25 it covers the top
			// quarter forward, and the bottom quarter in reverse.
			if (subtype === TOPTOBOTTOM) return isForward ? 'uv.y <= p' : '1.0 - uv.y <= p';
			// Whatever isn't left to right and forward comes from the right, other subtypes
			// included.
			return subtype === LEFTTORIGHT && isForward ? 'uv.x <= p' : '1.0 - uv.x <= p';
		},
	],
	[
		TransitionType.PINWHEELWIPE,
		({ transitionSubtype }) => {
			// The appended ".0" makes the whole number of blades a float, which GLSL wants in this
			// division. Four blades get a quarter turn each.
			const blade = `(2.0 * PI / ${bladesOf(transitionSubtype)}.0)`;
			// The quarter turn added to the angle puts the first blade's start straight up, and
			// mod repeats it for the others. As y runs down, blades grow clockwise.
			return `mod(atan(uv.y - 0.5, uv.x - 0.5) + PI / 2.0, ${blade}) <= ${blade} * p`;
		},
	],
	[
		TransitionType.RANDOMBARWIPE,
		({ transitionSubtype }) => `order[int(${BARS}.0 * uv.${transitionSubtype === VERTICAL ? 'x' : 'y'})] < p`,
	],
	[
		TransitionType.CHECKERBOARDWIPE,
		({ transitionSubtype }) => {
			// Each square of the 8 by 8 board fills along this axis.
			const along = transitionSubtype === ACROSS ? 'x' : 'y';
			// 0 for squares with an even sum of column and row, 1 for the others. The first fill
			// while p goes to 0.5, the others after that: at p = 0.75 the first are full and the
			// others half full.
			const isLate = 'mod(floor(8.0 * uv.x) + floor(8.0 * uv.y), 2.0)';
			return `fract(8.0 * uv.${along}) < clamp(2.0 * p - ${isLate}, 0.0, 1.0)`;
		},
	],
	[
		TransitionType.FOURBOXWIPE,
		({ transitionSubtype }) =>
			transitionSubtype === CORNERSIN
				? 'min(fromMiddle.x, fromMiddle.y) >= 0.505 * (1.0 - p)'
				: 'max(abs(fromMiddle.x - 0.25), abs(fromMiddle.y - 0.25)) <= p / 4.0',
	],
	[
		TransitionType.IRISWIPE,
		({ transitionSubtype }) =>
			transitionSubtype === DIAMOND
				? 'fromMiddle.x + fromMiddle.y <= 1.5 * p'
				: 'max(fromMiddle.x, fromMiddle.y) <= 0.75 * p',
	],
	[
		TransitionType.ELLIPSEWIPE,
		({ transitionSubtype }) =>
			transitionSubtype === VERTICAL
				? 'length(fromMiddle * vec2(2.0, 1.0)) <= 1.2 * p'
				: 'length(fromMiddle) <= 1.5 * p',
	],
	[TransitionType.FANWIPE, () => 'abs(atan(uv.x - 0.5, uv.y - 0.5)) <= PI * p'],
	[
		TransitionType.BLINDSWIPE,
		({ transitionSubtype }) => `fract(6.0 * uv.${transitionSubtype === HORIZONTAL ? 'y' : 'x'}) <= p`,
	],
	[TransitionType.DISSOLVE, () => `p > order[int(${CELLS}.0 * uv.x) + ${CELLS} * int(${CELLS}.0 * uv.y)]`],
	[
		TransitionType.BARNDOORWIPE,
		({ transitionSubtype }) => `fromMiddle.${transitionSubtype === HORIZONTAL ? 'y' : 'x'} < 0.75 * p`,
	],
	[
		TransitionType.WATERFALLWIPE,
		(info) => {
			// The direction is already in these two flags, so the condition needs no other case
			// for it.
			const { fromRight, fromBottom } = waterfallStart(info);
			// The upper edge of the row, from 0.0 to 0.9. Each row lags the one before by 0.1, and
			// the factor 2.0 lets the last one finish: at p = 0.5, from the top left, the first
			// row is full and the sixth is half full.
			const row = 'floor(10.0 * uv.y) / 10.0';
			return `${fromRight ? '1.0 - uv.x' : 'uv.x'} <= 2.0 * p - ${fromBottom ? `(1.0 - ${row})` : row}`;
		},
	],
]);

/**
 * Undefined for a type without a mask; ClippingTransition then shows the new picture everywhere.
 */
export function maskShaderOf(info: TransitionFilterInfo): string | undefined {
	return masks.get(info.transitionType)?.(info);
}
