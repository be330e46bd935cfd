/*
 * Searches the cells of a sheet and replaces text in them, as the sheet's side of the shared
 * find-and-replace dialog. The base class gathers the phrase and the options, calls the overrides
 * here and reports their results. Both ways of replacing end in one helper and differ only in the
 * cells they hand to it.
 */
import type { Address } from '../sheet/cells/addresses';
import type { SheetView } from '../sheet/SheetView';
import { findCells, nextCell, showFoundCells } from '../sheet/search';
import { usedCells, writeTexts } from '../sheet/writing/editing';
import { patternFor, type Query } from '../text/search';
import { FindReplaceDialog } from './FindReplaceDialog';

export class FindInSheet extends FindReplaceDialog<SheetView> {
	/** A cell is always selected: nobody means that by it. */
	protected override selectedPhrase(): string {
		const { isWriting, writing } = this.view;
		const { from, to } = writing.selected;
		return isWriting ? writing.text.slice(from, to) : '';
	}

	protected override findNext(query: Query, isBackwards: boolean) {
		const cells = findCells(this.view.sheet, query);
		const next = nextCell(this.view, cells, isBackwards);
		showFoundCells(this.view, query.phrase, next ? [next] : []);
		// Counts from 1, as 0 means no hit: the third of five cells gives number 3, count 5.
		// `indexOf` compares objects by identity, so `next` must be an element of `cells` itself.
		return { number: next ? cells.indexOf(next) + 1 : 0, count: cells.length };
	}

	protected override replaceFound(query: Query, replacement: string): boolean {
		const { cursor } = this.view;
		return this.replaceIn([cursor], query, replacement) > 0;
	}

	protected override replaceEverywhere(query: Query, replacement: string): number {
		const first = { column: 0, row: 0 };
		return this.replaceIn(usedCells(this.view, { first, last: this.view.sheet.end }), query, replacement);
	}

	/** In formulas too, as they are written. */
	private replaceIn(cells: Iterable<Address>, query: Query, replacement: string): number {
		if (!query.phrase) return 0;
		const pattern = patternFor(query);
		const changed = Array.from(cells, (at) => {
			const text = this.view.sheet.textAt(at);
			// A function hands over the replacement, so that `$&` or `$1` in it stay as typed
			// instead of being expanded.
			return { at, text, now: text.replace(pattern, () => replacement) };
		}).filter(({ text, now }) => now !== text);
		writeTexts(
			this.view,
			changed.map(({ at, now }) => [at, now]),
		);
		return changed.length;
	}
}
