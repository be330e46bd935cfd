/** The engine command that searches the text. */

import { writeRectangles } from '../../src/protocol/rectangles';
import { searchNotFound, searchResultSelection } from '../../src/protocol/search';
import { tellViews } from '../reports';
import { comparePositions, type Range, rangeIn, type TextModel } from './TextModel';
import type { TextView } from './TextView';

type SearchArguments = Record<string, { value?: unknown } | undefined>;

/** `SearchItem.Command` for all places at once; otherwise the next one behind the caret is found. */
const FIND_ALL = 1;

export function search(view: TextView, args: unknown): void {
	const items = (args ?? {}) as SearchArguments;
	const phrase = String(items['SearchItem.SearchString']?.value ?? '');
	const highlightAll = Number(items['SearchItem.Command']?.value) === FIND_ALL;
	const { document, client, text, layout, part } = view;
	const places = findAll(text, phrase);
	if (!places.length) {
		client.send(searchNotFound.write(phrase));
		return;
	}
	const next = places.find(({ from }) => comparePositions(from, view.selection.to) >= 0) ?? places[0];
	view.select(highlightAll ? places[0] : next);
	if (highlightAll) view.found = places;
	// The caret and the selection are reported first: the client then goes to them.
	tellViews(document, view, false);
	const searchResult = (highlightAll ? places : [next]).map(({ from, to }) => ({
		part,
		rectangles: writeRectangles(layout.selectionBetween(from, to)),
	}));
	client.send(
		searchResultSelection.write({ searchString: phrase, highlightAll, searchResultSelection: searchResult }),
	);
}

function findAll({ paragraphs }: TextModel, phrase: string): Range[] {
	if (!phrase) return [];
	const pattern = new RegExp(phrase.replace(/[.*+?^${}()|[\]\\]/g, '\\$&'), 'giu');
	return paragraphs.flatMap(({ text }, paragraph) =>
		[...text.matchAll(pattern)].map(({ 0: match, index }) => rangeIn(paragraph, index, match.length)),
	);
}
