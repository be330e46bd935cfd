/** How a mask runs that is to play backwards, or to take something out. */

import type { TransitionFilterInfo } from '../TransitionFilterInfo';
import { TransitionSubType, TransitionType } from '../types';

export interface Sweep {
	/** The mask gets the time, and not what is left of it. */
	isForward: boolean;
	/** What it covers shows the old picture. */
	isInverted: boolean;
	/** It has one scale across and down, and lies over the longer side. */
	isIsotropic: boolean;
}

/** These grow from the middle: backwards, they close in on it. The others turn by themselves, or don't. */
const closing = new Set<TransitionType>([
	TransitionType.IRISWIPE,
	TransitionType.ELLIPSEWIPE,
	TransitionType.FOURBOXWIPE,
	TransitionType.BARNDOORWIPE,
]);

export function sweepOf(info: TransitionFilterInfo): Sweep {
	const { transitionType: type, transitionSubtype: subtype, isDirectionForward, isModeIn } = info;
	const isClosing = !isDirectionForward && closing.has(type);
	const isCircle = type === TransitionType.ELLIPSEWIPE && subtype === TransitionSubType.CIRCLE;
	return {
		isForward: isClosing !== isModeIn,
		isInverted: isClosing,
		isIsotropic: isCircle || type === TransitionType.PINWHEELWIPE,
	};
}

/** Random bars, and the cells in a row of those that dissolve. */
export const BARS = 128;
export const CELLS = 16;

/** From 0 to 1, always the same for the same bar or cell. */
export function random(x: number, y: number): number {
	const value = Math.sin(12.9898 * x + 78.233 * y) * 43758.5453;
	return value - Math.floor(value);
}

/** Of the wheel. */
export function bladesOf(subtype: TransitionSubType): number {
	const { TWOBLADEVERTICAL, THREEBLADE, FOURBLADE, EIGHTBLADE } = TransitionSubType;
	const blades = new Map<TransitionSubType, number>([
		[TWOBLADEVERTICAL, 2],
		[THREEBLADE, 3],
		[FOURBLADE, 4],
		[EIGHTBLADE, 8],
	]);
	return blades.get(subtype) ?? 1;
}

/** Whether the rows of a waterfall begin at the right, and at the bottom. */
export function waterfallStart({ transitionSubtype, isDirectionForward }: TransitionFilterInfo) {
	const isRight = transitionSubtype === TransitionSubType.HORIZONTALRIGHT;
	const isLeft = transitionSubtype === TransitionSubType.HORIZONTALLEFT;
	return {
		fromRight: isDirectionForward ? isRight : isLeft,
		fromBottom: !isDirectionForward && (isRight || isLeft),
	};
}
