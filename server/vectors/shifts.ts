/** Where columns or rows were put in and taken out, between two orders of them. */

import type { IndexShift } from '../../src/protocol/vectors/sheets';
import type { Order } from '../sheet/axes/Axis';

export function shiftsBetween(before: Order, now: Order): Pick<IndexShift, 'at' | 'by'>[] {
	if (before === now) return [];
	const shifts: Pick<IndexShift, 'at' | 'by'>[] = [];
	let same = 0;
	while (same < before.length && before[same] === now[same]) same++;
	// Of a hundred thousand, mostly a few have come or gone. The one behind them shows where that ends.
	let behind = 0;
	const most = Math.min(before.length, now.length) - same;
	while (behind < most && before.at(-1 - behind) === now.at(-1 - behind)) behind++;
	const rest = Math.max(0, behind - 1);
	const there = new Set(now.slice(same, now.length - rest));
	const wasThere = new Set(before.slice(same, before.length - rest));
	/** In the order as far as it has been followed: what is before it is as it is now. */
	let at = same;
	let old = same;
	while (old < before.length - rest) {
		let count = 0;
		if (before[old] === now[at]) {
			old++;
			at++;
		} else if (!there.has(before[old])) {
			while (old < before.length - rest && !there.has(before[old])) [old, count] = [old + 1, count + 1];
			shifts.push({ at: at + count, by: -count });
		} else {
			while (at < now.length - rest && !wasThere.has(now[at])) [at, count] = [at + 1, count + 1];
			// They have changed places, which no shift tells.
			if (!count) return shifts;
			shifts.push({ at: at - count, by: count });
		}
	}
	return shifts;
}
