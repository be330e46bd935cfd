/** Finds a phrase in the text, for the engine's command and for the dialog that replaces it too. */

import { writeRectangles } from '../../src/protocol/rectangles';
import { searchNotFound, searchResultSelection } from '../../src/protocol/search';
import { tellViews } from '../reports';
import { noteOf } from './looks/letterLooks';
import { comparePositions, Mark, type Range, rangeIn, type TextModel } from './TextModel';
import type { TextView } from './TextView';

export interface Query {
	phrase: string;
	matchCase?: boolean;
	wholeWords?: boolean;
}

type SearchArguments = Record<string, { value?: unknown } | undefined>;

const FIND_ALL = 1;

/** Without `findsAll`, the next place beyond the selection is meant. */
export function readSearch(args: unknown): { phrase: string; findsAll: boolean; isBackwards: boolean } {
	const items = (args ?? {}) as SearchArguments;
	return {
		phrase: String(items['SearchItem.SearchString']?.value ?? ''),
		findsAll: Number(items['SearchItem.Command']?.value) === FIND_ALL,
		isBackwards: String(items['SearchItem.Backward']?.value) === 'true',
	};
}

export function search(view: TextView, args: unknown): void {
	const { phrase, findsAll, isBackwards } = readSearch(args);
	const places = findAll(view.text, { phrase });
	showFound(view, phrase, places, findsAll ? undefined : nextPlace(view, places, isBackwards));
}

/** Selects one of the places, or the first and marks them all, and has the client go there. */
export function showFound(view: TextView, phrase: string, places: Range[], chosen?: Range): void {
	const { document, client, layout, part } = view;
	if (!places.length) {
		// The page marks nothing any more: what is typed next mustn't take the place of what was found before.
		view.moveTo(view.caret);
		view.isFromSearch = true;
		tellViews(document, view, false);
		client.send(searchNotFound.write(phrase));
		return;
	}
	view.select(chosen ?? places[0]);
	if (!chosen) view.found = places;
	view.isFromSearch = true;
	// The caret and the selection are reported first: the client then goes to them.
	tellViews(document, view, false);
	const searchResult = (chosen ? [chosen] : places).map(({ from, to }) => ({
		part,
		rectangles: writeRectangles(layout.selectionBetween(from, to)),
	}));
	const report = { searchString: phrase, highlightAll: !chosen, searchResultSelection: searchResult };
	client.send(searchResultSelection.write(report));
}

/** Beyond the selection. The search goes on at the other end of the text. */
export function nextPlace({ selection }: TextView, places: Range[], backwards = false): Range | undefined {
	return backwards
		? (places.findLast(({ to }) => comparePositions(to, selection.from) <= 0) ?? places.at(-1))
		: (places.find(({ from }) => comparePositions(from, selection.to) >= 0) ?? places[0]);
}

export function findAll(text: TextModel, query: Query): Range[] {
	if (!query.phrase) return [];
	const pattern = patternFor(query);
	return text.paragraphs.flatMap((written, paragraph) =>
		[...written.text.matchAll(pattern)]
			.map(({ 0: match, index }) => rangeIn(paragraph, index, match.length))
			// What is only marked as deleted is gone for readers, and the numbers of notes can't be replaced.
			.filter(
				({ from, to }) =>
					!text.read(from, to)[0].runs.some((run) => run.marks & Mark.deleted || noteOf(run) !== undefined),
			),
	);
}

export function patternFor({ phrase, matchCase, wholeWords }: Query): RegExp {
	const escaped = phrase.replace(/[.*+?^${}()|[\]\\]/g, '\\$&');
	const letter = '[\\p{L}\\p{M}\\p{N}_]';
	return new RegExp(wholeWords ? `(?<!${letter})${escaped}(?!${letter})` : escaped, matchCase ? 'gu' : 'giu');
}
