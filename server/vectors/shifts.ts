/** Where columns or rows were put in and taken out, between two orders of them. */

import type { IndexShift } from '../../src/protocol/vectors/sheets';
import type { Order } from '../sheet/Axis';

export function shiftsBetween(before: Order, now: Order): Pick<IndexShift, 'at' | 'by'>[] {
	if (before === now) return [];
	const shifts: Pick<IndexShift, 'at' | 'by'>[] = [];
	const [there, wasThere] = [new Set(now), new Set(before)];
	/** In the order as far as it has been followed: what is before it is as it is now. */
	let at = 0;
	let old = 0;
	while (old < before.length) {
		let count = 0;
		if (before[old] === now[at]) {
			old++;
			at++;
		} else if (!there.has(before[old])) {
			while (old < before.length && !there.has(before[old])) [old, count] = [old + 1, count + 1];
			shifts.push({ at: at + count, by: -count });
		} else {
			while (at < now.length && !wasThere.has(now[at])) [at, count] = [at + 1, count + 1];
			// They have changed places, which no shift tells.
			if (!count) return shifts;
			shifts.push({ at: at - count, by: count });
		}
	}
	return shifts;
}
