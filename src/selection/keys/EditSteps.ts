/** Which way a key goes, and how far. Lengths are twips. */

import { hasInches } from '../../app/interface/lengths';
import { app } from '../../core/app';
import type { XY } from '../../geometry/XY';
import type { Held } from '../drags/SelectionInteraction';

const MILLIMETRE = 57;
const CENTIMETRE = 567;
const INCH = 1440;

/** By the names of the arrow keys. */
const arrowWays: ReadonlyMap<string, XY> = new Map([
	['ArrowUp', { x: 0, y: -1 }],
	['ArrowDown', { x: 0, y: 1 }],
	['ArrowLeft', { x: -1, y: 0 }],
	['ArrowRight', { x: 1, y: 0 }],
]);

/** Nothing for other keys. Sheets that run from right to left count from there. */
export function arrowWay(key: string): XY | undefined {
	const way = arrowWays.get(key);
	return way?.x && app.map._docLayer.isTavloRTL() ? { x: -way.x, y: 0 } : way;
}

/** Of selected objects and of their handles, by an arrow key. */
export function stepFor({ shiftKey }: KeyboardEvent): number {
	return shiftKey ? CENTIMETRE : MILLIMETRE;
}

/** Of the view, by an arrow key with nothing selected: a tenth of it, or nearly all with Ctrl. */
export function scrollStep({ ctrlKey, metaKey }: KeyboardEvent, width: number, height: number) {
	const share = ctrlKey || metaKey ? 0.9 : 0.1;
	return { x: width * share, y: height * share };
}

/** Degrees: of a turn by a key that nothing makes longer. */
export const KEY_TURN = 1;

/** Degrees to which a turn snaps; without Shift it is free. */
export function turnSnap({ shiftKey }: { shiftKey: boolean }): number | undefined {
	return shiftKey ? 15 : undefined;
}

/** Whole units while Ctrl is held, tenths of them with Alt. */
export type Steps = 'whole' | 'tenth';

export function stepsHeld({ ctrlKey, metaKey, altKey }: Held): Steps | undefined {
	return ctrlKey || metaKey ? 'whole' : altKey ? 'tenth' : undefined;
}

/** Of a length, as people measure. */
export function lengthSnap(steps: Steps): number {
	const unit = hasInches() ? INCH : CENTIMETRE;
	return steps === 'whole' ? unit : unit / 10;
}

/** The next multiple of the step: up with 1, down with -1. */
export function nextStep(value: number, step: number, way: number): number {
	const steps = value / step;
	// What lies on a step, but for rounding, goes on to the next.
	const rounded = Math.abs(steps - Math.round(steps)) < 1e-4 ? Math.round(steps) : undefined;
	if (rounded !== undefined) return (rounded + way) * step;
	return (way > 0 ? Math.ceil(steps) : Math.floor(steps)) * step;
}

/** It takes back what a handle has done, wherever the keyboard has the digit. */
export const isZero = ({ code, ctrlKey, altKey, metaKey }: KeyboardEvent): boolean =>
	/^(Digit|Numpad)0$/.test(code) && !(ctrlKey || altKey || metaKey);
