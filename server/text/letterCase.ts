/** Capital and small letters, for what is selected or the word at the caret. */

import { insert } from './editing';
import { wordAt } from './movement';
import type { TextView } from './TextView';

/**
 * Digits and apostrophes count as part of a word, so "don't" becomes "Don't" and "3rd" stays. The
 * other letters keep their case.
 */
const capitalize = (text: string) =>
	text.replace(/(?<![\p{L}\p{N}'’])\p{L}/gu, (letter) => letter.toUpperCase());
const isLower = (text: string) => text === text.toLowerCase();
const toggle = (letter: string) => (isLower(letter) ? letter.toUpperCase() : letter.toLowerCase());

const changes: Record<string, (text: string) => string> = {
	ToUpper: (text) => text.toUpperCase(),
	ToLower: (text) => text.toLowerCase(),
	ToTitleCase: capitalize,
	ToSentenceCase: (text) => text.replace(/(^|[.!?]\s+)(\p{L})/gu, (start) => start.toUpperCase()),
	ToToggleCase: (text) => text.replace(/\p{L}/gu, toggle),
	/** Small letters, then capitals at the start of words, then capitals alone. */
	RotateCase: (text) => {
		// Goes round in three steps: "old map", "Old Map", "OLD MAP" and back. A single letter has
		// only two, as its capital is already all capitals.
		if (isLower(text)) return capitalize(text);
		return text === text.toUpperCase() ? text.toLowerCase() : text.toUpperCase();
	},
};

export const caseCommands = Object.entries(changes).map(
	([name, change]) =>
		[
			`.vyx:ChangeCase${name}`,
			(view: TextView) => {
				if (!view.hasSelection) view.select(wordAt(view.text, view.caret));
				// Copies, so that the range stays the same whatever happens to the selection
				// during the insert.
				const [from, to] = [{ ...view.selection.from }, { ...view.selection.to }];
				const paragraphs = view.text.read(from, to).map((paragraph) => ({
					...paragraph,
					runs: paragraph.runs.map(({ text, marks }) => ({ text: change(text), marks })),
				}));
				view.history.close();
				insert(view, paragraphs, 'case');
				// Ends at the caret and not at the old end, because the length can change:
				// "Straße" has 6 letters and "STRASSE" 7. With the range selected again, the next
				// command works on the same words.
				view.select({ from, to: { ...view.caret } });
			},
		] as const,
);
