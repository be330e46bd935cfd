/** Finds places among letters that stand in one line. Those that are side by side may be apart in the text. */

import type { Letter } from './lines';

/** Where the letter at an offset begins, or the last one ends. `start` is for a line without any. */
export function xAmong(letters: Iterable<Letter>, offset: number, start: number): number {
	let x = start;
	for (const { offset: at, left, right, goesLeft } of letters) {
		if (at >= offset) return goesLeft ? right : left;
		x = goesLeft ? left : right;
	}
	return x;
}

/** The offset whose place is nearest to x; `end` is the last one that counts. */
export function offsetAmong(letters: readonly Letter[], end: number, x: number): number {
	const distance = ({ left, right }: Letter) => Math.max(left - x, x - right, 0);
	const nearest = letters.reduce<Letter | undefined>(
		(best, letter) => (best && distance(best) <= distance(letter) ? best : letter),
		undefined,
	);
	if (!nearest) return end;
	const { offset, character, left, right, goesLeft = false } = nearest;
	const isBefore = x < (left + right) / 2 !== goesLeft;
	return Math.min(end, isBefore ? offset : offset + character.length);
}

/** From where to where the letters between two offsets reach. */
export function stretchesBetween(
	letters: readonly Letter[],
	from: number,
	to: number,
): [left: number, right: number][] {
	const stretches: [left: number, right: number][] = [];
	const selected = letters.filter(({ offset }) => offset >= from && offset < to);
	for (const { left, right } of selected.sort((a, b) => a.left - b.left)) {
		const last = stretches.at(-1);
		if (last && left - last[1] < 1) last[1] = right;
		else stretches.push([left, right]);
	}
	return stretches;
}
