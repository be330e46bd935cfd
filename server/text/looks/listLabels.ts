/** What stands before the items of lists. Numbers count from 1. */

import type { ListKind } from './paragraphLooks';

const bullets = ['•', '–'];
const numberings: ((number: number) => string)[] = [
	(number) => `${number}.`,
	(number) => `${letterFor(number)})`,
	(number) => `${romanFor(number)}.`,
];

export function labelOf(list: ListKind, level: number, number: number): string {
	if (list === 'bullets') return bullets[level % bullets.length];
	return numberings[level % numberings.length](number);
}

/** "a" to "z", then "aa" and on. */
function letterFor(number: number): string {
	const before = Math.floor((number - 1) / 26);
	return (before ? letterFor(before) : '') + String.fromCharCode(97 + ((number - 1) % 26));
}

// biome-ignore format: in their order
const romans: [value: number, sign: string][] = [
	[1000, 'm'], [900, 'cm'], [500, 'd'], [400, 'cd'], [100, 'c'], [90, 'xc'],
	[50, 'l'], [40, 'xl'], [10, 'x'], [9, 'ix'], [5, 'v'], [4, 'iv'], [1, 'i'],
];

function romanFor(number: number): string {
	let rest = number;
	return romans.reduce((written, [value, sign]) => {
		const times = Math.floor(rest / value);
		rest -= times * value;
		return written + sign.repeat(times);
	}, '');
}
