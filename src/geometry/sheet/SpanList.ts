/**
 * A sheet has up to a million rows, and most are alike: the server describes them as spans of equal ones, and so are
 * they kept. A filter can still make a hundred thousand spans, which is why nothing here makes an object of each.
 */

/** The spans follow each other without a gap. Each has the index of its last element, and a value. */
export interface SpanList {
	lasts: number[];
	values: number[];
}

/** The way along an axis. */
export const IndexDirection = { Forward: 1, Backward: -1 } as const;
export type IndexDirection = (typeof IndexDirection)[keyof typeof IndexDirection];

const [BLANK, COLON, ZERO, NINE] = Array.from(' :09', (character) => character.charCodeAt(0));

/**
 * Reads "value:last " for each span, with the blank that ends it. In a list of flags only the first span has a value,
 * as in "0:4 9 99 ": after it, on and off take turns. Nothing when the text is no such list.
 */
export function readSpans(text: string, isFlags = false): SpanList | undefined {
	const spans: SpanList = { lasts: [], values: [] };
	let last = -1;
	let value: number | undefined;
	let number: number | undefined;
	for (let at = 0; at < text.length; at++) {
		const code = text.charCodeAt(at);
		if (code >= ZERO && code <= NINE) {
			number = (number ?? 0) * 10 + code - ZERO;
			continue;
		}
		if (number === undefined) return undefined;
		if (code === COLON && value === undefined) {
			value = isFlags ? Math.min(1, number) : number;
		} else if (code === BLANK && value !== undefined && number > last) {
			last = number;
			spans.lasts.push(last);
			spans.values.push(value);
			value = isFlags ? 1 - value : undefined;
		} else return undefined;
		number = undefined;
	}
	return last < 0 ? undefined : spans;
}

/** The text of a list in which one element has another value. */
export function withValue(text: string, index: number, value: number): string {
	const { lasts, values } = readSpans(text)!;
	const span = firstAbove(lasts, index - 1);
	const isFirst = index === (span ? lasts[span - 1] + 1 : 0);
	const fields = lasts.map((last, i) => `${values[i]}:${last} `);
	fields.splice(span, index === lasts[span] ? 1 : 0, `${value}:${index} `);
	if (!isFirst) fields.splice(span, 0, `${values[span]}:${index - 1} `);
	return fields.join('');
}

/** The sizes, with 0 wherever one of the flags is on. Nothing when the lists don't end together. */
export function hideFlagged(sizes: SpanList, ...flags: SpanList[]): SpanList | undefined {
	const lists = [sizes, ...flags];
	const end = sizes.lasts.at(-1)!;
	if (lists.some(({ lasts }) => lasts.at(-1) !== end)) return undefined;
	const shown: SpanList = { lasts: [], values: [] };
	/** Of each list, the span that comes next. */
	const next = lists.map(() => 0);
	for (let last = -1; last < end; ) {
		last = end;
		let size = sizes.values[next[0]];
		for (let i = 0; i < lists.length; i++) {
			last = Math.min(last, lists[i].lasts[next[i]]);
			if (i > 0 && lists[i].values[next[i]]) size = 0;
		}
		for (let i = 0; i < lists.length; i++) if (lists[i].lasts[next[i]] === last) next[i]++;

		const before = shown.lasts.length - 1;
		if (shown.values[before] === size) shown.lasts[before] = last;
		else {
			shown.lasts.push(last);
			shown.values.push(size);
		}
	}
	return shown;
}

/** Without what comes behind an element. */
export function upTo({ lasts, values }: SpanList, last: number): SpanList {
	const span = firstAbove(lasts, last - 1);
	return { lasts: [...lasts.slice(0, span), last], values: values.slice(0, span + 1) };
}

/** In numbers that never fall: the place of the first one above `limit`, or their count. */
export function firstAbove(numbers: readonly number[], limit: number): number {
	let [low, high] = [0, numbers.length];
	while (low < high) {
		const middle = (low + high) >> 1;
		if (numbers[middle] > limit) high = middle;
		else low = middle + 1;
	}
	return low;
}
