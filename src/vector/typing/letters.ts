/** Texts are counted in UTF-16 units, what people delete in characters: a pair of surrogates is one. */

export const isHighSurrogate = (code: number): boolean => code >= 0xd800 && code <= 0xdbff;
export const isLowSurrogate = (code: number): boolean => code >= 0xdc00 && code <= 0xdfff;

/** Whether the index lies within a character. */
export function splitsCharacter(text: string, index: number): boolean {
	return isHighSurrogate(text.charCodeAt(index - 1)) && isLowSurrogate(text.charCodeAt(index));
}

/** The index that many characters away, in the direction of the limit and no further. */
export function stepCodePoints(text: string, index: number, count: number, limit: number): number {
	const step = limit < index ? -1 : 1;
	let at = index;
	for (let left = count; left > 0 && at !== limit; left--) {
		at += step;
		if (at !== limit && splitsCharacter(text, at)) at += step;
	}
	return at;
}

const rightToLeft = /[\u0590-\u08ff\ufb1d-\ufdff\ufe70-\ufefc\u200e\u200f\u202a-\u202e\u2066-\u2069]/;

/** Letters that run from right to left, and signs that turn the direction. */
export const hasRightToLeft = (text: string): boolean => rightToLeft.test(text);
