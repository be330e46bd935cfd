/**
 * Comparing doubles with the tolerances of the engine, and a few small vector functions. Curves that the page makes
 * itself land on the engine's coordinates only as long as both agree on what is equal.
 */

import { Matrix2D } from '../Matrix2D';
import { Point } from '../Point';

/** A single precision 1e-9, so a little below it. */
export const smallValue = Math.fround(1e-9);

export function equalZero(value: number): boolean {
	return Math.abs(value) <= smallValue;
}

/**
 * Relative, to about fifteen digits. Nothing but 0 equals 0: use `equalZero` where a tolerance is meant. Two whole
 * numbers are never equal, however close, as long as doubles hold them without loss.
 */
export function equal(a: number, b: number): boolean {
	if (a === b) return true;
	if (a === 0 || b === 0 || a < 0 !== b < 0) return false;
	const difference = Math.abs(a - b);
	if (!Number.isFinite(difference)) return false;
	const smaller = Math.min(Math.abs(a), Math.abs(b));
	const fiveInTheFifteenthDigit = 10 ** Math.floor(Math.log10(smaller)) * 5e-15;
	if (difference >= Math.max(smaller * 2 ** -48, fiveInTheFifteenthDigit)) return false;
	return !(Number.isSafeInteger(a) && Number.isSafeInteger(b));
}

export function less(a: number, b: number): boolean {
	return a < b && !equal(a, b);
}
export function lessOrEqual(a: number, b: number): boolean {
	return a < b || equal(a, b);
}
export function more(a: number, b: number): boolean {
	return a > b && !equal(a, b);
}
export function moreOrEqual(a: number, b: number): boolean {
	return a > b || equal(a, b);
}

export function betweenOrEqualEither(value: number, low: number, high: number): boolean {
	return (low < value && value < high) || equal(value, low) || equal(value, high);
}

// --- Vectors

export function isZeroVector(x: number, y: number): boolean {
	return equalZero(x) && equalZero(y);
}

export function lengthOf(x: number, y: number): number {
	return Math.sqrt(x * x + y * y);
}

/** A vector without a length has no direction, and stays without a length. */
export function withLength(x: number, y: number, length: number): Point {
	const now = lengthOf(x, y);
	return now ? new Point((x / now) * length, (y / now) * length) : new Point(0, 0);
}

export function normalized(x: number, y: number): Point {
	return withLength(x, y, 1);
}

/** The point at that share of the way, never beyond its ends, which come back exactly. */
export function between(from: Point, to: Point, share: number): Point {
	if (share <= 0 || (from.x === to.x && from.y === to.y)) return from.clone();
	if (share >= 1) return to.clone();
	return new Point((to.x - from.x) * share + from.x, (to.y - from.y) * share + from.y);
}

/** Exact at right angles, so that what is level or upright stays so when it is turned. */
export function sinCos(angle: number): { sin: number; cos: number } {
	const quarters = Math.round(angle / (Math.PI / 2));
	if (!equalZero(angle - quarters * (Math.PI / 2))) return { sin: Math.sin(angle), cos: Math.cos(angle) };
	const turn = ((quarters % 4) + 4) % 4;
	return { sin: [0, 1, 0, -1][turn], cos: [1, 0, -1, 0][turn] };
}

/** Scales, then turns by radians from the x axis towards the y axis, then moves. */
export function scaleRotateMove(
	scaleX: number,
	scaleY: number,
	angle: number,
	moveX: number,
	moveY: number,
): Matrix2D {
	const { sin, cos } = equalZero(angle) ? { sin: 0, cos: 1 } : sinCos(angle);
	return new Matrix2D(cos * scaleX, sin * scaleX, -sin * scaleY, cos * scaleY, moveX, moveY);
}
