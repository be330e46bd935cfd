/**
 * The columns or the rows of a sheet: how large each is, and where it begins. A sheet has up to a million rows, and
 * most are alike, so they are kept as runs of equal ones.
 */

/** As the server reports them. Each list is a text of runs, "value:last " with the index of the run's last element. */
export interface DimensionReport {
	/** In twips. */
	sizes: string;
	/** Here only the first run has its value: after it, runs of 0 and 1 take turns. */
	hidden: string;
	filtered: string;
}

interface Run {
	value: number;
	last: number;
}

interface Span {
	first: number;
	last: number;
	/** Of each element; 0 for those that don't show. */
	size: number;
	/** Where the first one begins. */
	start: number;
}

export class SheetDimension {
	private readonly spans: Span[] = [];

	/** Throws when the lists can't be read, or don't end together. */
	constructor({ sizes, hidden, filtered }: DimensionReport) {
		const lists = [sizes, hidden, filtered].map(readRuns);
		const last = lists[0].at(-1)!.last;
		if (lists.some((runs) => runs.at(-1)!.last !== last)) throw new Error('Sizes of a sheet that end apart');
		const at = lists.map(() => 0);
		let start = 0;
		for (let first = 0; first <= last; ) {
			const runs = lists.map((list, i) => list[at[i]]);
			const end = Math.min(...runs.map((run) => run.last));
			const [{ value }, ...gone] = runs;
			const size = gone.some((run) => run.value) ? 0 : value;
			this.spans.push({ first, last: end, size, start });
			start += size * (end - first + 1);
			first = end + 1;
			for (const [i, run] of runs.entries()) if (run.last === end) at[i]++;
		}
	}

	/** The place of an element, or of the last one. */
	getElementData(index: number): { startpos: number; size: number } {
		const { first, last, size, start } = this.spanAt(index, 'first');
		return { startpos: start + size * (Math.min(index, last) - first), size };
	}

	/** What lies at a position; beyond an end, the element there. */
	getIndexFromPos(position: number): number {
		const { first, last, size, start } = this.spanAt(position, 'start');
		return size ? Math.max(0, Math.min(last, first + Math.floor((position - start) / size))) : last;
	}

	/** The next element that shows, or -1. */
	getNextVisibleIndex(index: number, direction: -1 | 1): number {
		let next = index + direction;
		while (next >= 0 && next <= this.spans.at(-1)!.last) {
			const { first, last, size } = this.spanAt(next, 'first');
			if (size) return next;
			next = direction > 0 ? last + 1 : first - 1;
		}
		return -1;
	}

	/** The last span that begins no later. */
	private spanAt(value: number, key: 'first' | 'start'): Span {
		let [low, high] = [0, this.spans.length - 1];
		while (low < high) {
			const middle = Math.ceil((low + high) / 2);
			if (this.spans[middle][key] <= value) low = middle;
			else high = middle - 1;
		}
		return this.spans[low];
	}
}

function readRuns(text: string): Run[] {
	const runs: Run[] = [];
	for (const field of text.trim().split(' ')) {
		const [value, last] = field.includes(':') ? field.split(':') : [runs.at(-1)?.value ? 0 : 1, field];
		const run = { value: Number(value), last: Number(last) };
		const isNext = Number.isInteger(run.last) && run.last > (runs.at(-1)?.last ?? -1);
		if (!isNext || !(run.value >= 0)) throw new Error(`Unreadable sizes of a sheet: ${field}`);
		runs.push(run);
	}
	return runs;
}
