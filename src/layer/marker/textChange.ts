/** What an input method or a browser did to a text: characters taken from its end, and others put there. */

export interface TextChange {
	removed: number;
	inserted: string;
}

export function findChange(before: string, after: string): TextChange {
	// Nearly always a letter more.
	if (after.startsWith(before)) return { removed: 0, inserted: after.slice(before.length) };
	let same = 0;
	while (before[same] === after[same]) same++;
	// That may be in the middle of a character.
	const startAt = (text: string) => charactersOf(text).containing(same)?.index ?? same;
	const kept = Math.min(startAt(before), startAt(after));
	return { removed: [...charactersOf(before.slice(kept))].length, inserted: after.slice(kept) };
}

/** To make it takes some 10 ms, so it waits for the first correction. */
let segmenter: Intl.Segmenter | undefined;

/** Characters as people see them, which is how the server counts them. */
function charactersOf(text: string): Intl.Segments {
	segmenter ??= new Intl.Segmenter(undefined, { granularity: 'grapheme' });
	return segmenter.segment(text);
}
