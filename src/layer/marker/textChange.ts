/** What an input method or a browser did to a text: characters taken from its end, and others put there. */

/** Characters as people see them, which is how the server counts them. */
const characters = new Intl.Segmenter(undefined, { granularity: 'grapheme' });

export interface TextChange {
	removed: number;
	inserted: string;
}

export function findChange(before: string, after: string): TextChange {
	// Nearly always a letter more.
	if (after.startsWith(before)) return { removed: 0, inserted: after.slice(before.length) };
	let kept = 0;
	let removed = 0;
	for (const { index, segment } of characters.segment(before)) {
		if (removed === 0 && characters.segment(after).containing(index)?.segment === segment) {
			kept = index + segment.length;
		} else removed++;
	}
	return { removed, inserted: after.slice(kept) };
}
