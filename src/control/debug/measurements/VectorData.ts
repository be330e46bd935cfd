/** How much has come of what the client draws itself, from the first page on, by its kind. */

import type { DataTally } from './vectorDataText';

const newTally = (): DataTally => ({ frames: 0, bytes: 0, smallest: Number.MAX_SAFE_INTEGER, largest: 0 });

export class VectorData {
	/** All that has come of a kind, and what of it the server has sent by itself. */
	readonly kinds = new Map<string, { all: DataTally; pushed: DataTally; json: number }>();

	/** `bytes` as they came, `json` of them when they are unpacked. */
	add(kind: string, bytes: number, json: number, isPushed = false): void {
		let counts = this.kinds.get(kind);
		if (!counts) {
			counts = { all: newTally(), pushed: newTally(), json: 0 };
			this.kinds.set(kind, counts);
		}
		counts.json += json;
		for (const tally of isPushed ? [counts.all, counts.pushed] : [counts.all]) {
			tally.frames++;
			tally.bytes += bytes;
			tally.smallest = Math.min(tally.smallest, bytes);
			tally.largest = Math.max(tally.largest, bytes);
		}
	}
}
