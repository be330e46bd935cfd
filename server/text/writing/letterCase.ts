/** Capital and small letters, for what is selected or the word at the caret. */

import { wordAt } from '../movement';
import { comparePositions, rangeIn } from '../TextModel';
import type { TextView } from '../TextView';
import { markInserted } from './changes';
import { erase, partsBetween } from './erasing';

/**
 * Only the first letter of a word changes and the rest stays: `hELLO` becomes `HELLO`. A letter
 * after a digit or an apostrophe doesn't begin a word, as in `3rd` and `don't`.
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
		// `one two` becomes `One Two`, then `ONE TWO`, then `one two` again.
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
				const { text, history, selection } = view;
				const [from, to] = [{ ...selection.from }, { ...selection.to }];
				const end = { ...to };
				text.followers.add(end);
				history.close();
				const edit = history.edit('case');
				for (const part of partsBetween(text, from, to)) {
					const [{ runs, ...format }] = text.read(part.from, part.to);
					let { offset } = part.to;
					// From the last run to the first, as the new text may be longer: `straße`
					// becomes `STRASSE`, and the offsets before it still hold.
					for (const { text: before, marks } of runs.toReversed()) {
						offset -= before.length;
						const after = change(before);
						// The number of a note stays the one that belongs to it.
						if (after === before) continue;
						const place = rangeIn(part.from.paragraph, offset, before.length);
						const changed = [{ ...format, runs: [{ text: after, marks }] }];
						// The new text goes in behind the old one, so `place` still holds when it
						// is erased.
						const behind = text.insert(edit, place.to, view.isTracking ? markInserted(changed) : changed);
						// `end` has to lie behind the new text. With `one` at 0 to 3 it goes to 6,
						// and back to 3 once the old letters are erased. Letters that are only
						// marked as deleted leave it at 6.
						if (comparePositions(place.to, to) === 0) Object.assign(end, behind);
						erase(view, edit, place);
					}
				}
				history.close();
				text.followers.delete(end);
				// The same text stays selected, so that the command can be given again.
				view.select({ from, to: end });
			},
		] as const,
);
