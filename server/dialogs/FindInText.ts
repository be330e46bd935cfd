/*
 * Searches the paragraphs of a text and replaces what is found, as the text's side of the shared
 * find-and-replace dialog. Each operation searches the text anew, so places are not kept while
 * other people write. A single replacement works on the selection.
 */
import { readPlain, writePlain } from '../text/copying/html';
import { findAll, nextPlace, type Query, showFound } from '../text/search';
import { comparePositions } from '../text/TextModel';
import type { TextView } from '../text/TextView';
import { replaceAll, type } from '../text/writing/editing';
import { FindReplaceDialog } from './FindReplaceDialog';

export class FindInText extends FindReplaceDialog<TextView> {
	protected override selectedPhrase(): string {
		const { from, to } = this.view.selection;
		// A selection across paragraphs gives an empty string, and the dialog then keeps the
		// phrase it had.
		return from.paragraph === to.paragraph ? writePlain(this.view.text.read(from, to)).trim() : '';
	}

	protected override findNext(query: Query, isBackwards: boolean) {
		const { view } = this;
		const places = findAll(view.text, query);
		const next = nextPlace(view, places, isBackwards);
		showFound(view, query.phrase, places, next);
		return { number: next ? places.indexOf(next) + 1 : 0, count: places.length };
	}

	protected override replaceFound(query: Query, replacement: string): boolean {
		const { view } = this;
		const { from, to } = view.selection;
		// Both ends of the selection must match a place of the current query. If the caret has
		// moved or the phrase has changed, nothing is replaced, and the dialog only goes on to the
		// next place.
		const isFound = findAll(view.text, query).some(
			(place) => comparePositions(place.from, from) === 0 && comparePositions(place.to, to) === 0,
		);
		if (!isFound) return false;
		type(view, readPlain(replacement));
		view.history.close();
		return true;
	}

	protected override replaceEverywhere(query: Query, replacement: string): number {
		const places = findAll(this.view.text, query);
		replaceAll(this.view, places, replacement);
		return places.length;
	}
}
