/** Lists all places of a phrase in the text, beside it, while people write there. They go from one to the next. */

import {
	PAGE_ENTRY_PREFIX,
	PAGE_ENTRY_SUFFIX,
	type TreeViewEntry,
	type TreeViewJSON,
} from '../../../src/protocol/dialogs/trees';
import type { WidgetJSON } from '../../../src/protocol/dialogs/widgets';
import { type WidgetEvent, WindowId } from '../../../src/protocol/dialogs/windows';
import type { PageView } from '../../text/pageSetup';
import { findAll, nextPlace, showFound } from '../../text/search';
import { comparePositions, type Range } from '../../text/TextModel';
import { type DialogContent, DialogWindow } from '../DialogWindow';

/**
 * Keeps the places of the current phrase and the version of the text they were found in, and
 * builds the count and the list from them. A new phrase searches at once and moves the selection
 * to a place. After a change of the document the search is repeated only if the text has another
 * version, and a widget is sent only if its content differs from what was last sent. Which place
 * is the current one isn't stored but worked out from the selection.
 */
const LIST = 'searchfinds';
/** Letters around a place, and how many places are listed. */
const [BEFORE, AFTER, MOST_LISTED] = [12, 60, 500];

export class QuickFind extends DialogWindow<PageView> {
	override readonly id = WindowId.QuickFind;
	protected override readonly jsontype = 'quickfind';
	private phrase = '';
	private places: Range[] = [];
	/** Of the text in which they were found. */
	private version = 0;
	/** What the page has. */
	private shown = '';
	private counted = '';

	protected override describe(): DialogContent {
		return { type: 'container', vertical: true, children: [this.count(), this.list()] };
	}

	override onEvent({ id, cmd, data }: WidgetEvent): void {
		// The list sends the row of an entry, which is an index into `places`. A page heading has
		// a row such as "page-2", which gives NaN and so no place, and `show` then does nothing.
		if (id === 'searchterm' && cmd === 'change') this.find(data);
		else if (id === 'search' || id === 'backsearch') this.go(id === 'backsearch');
		else if (id === LIST && cmd === 'activate') this.show(this.places[Number(data)]);
	}

	/** The first place that isn't before the selection: a longer phrase stays where the shorter one was. */
	private find(phrase: string): void {
		this.phrase = phrase;
		this.search();
		const { from } = this.view.selection;
		// If all places lie before the selection it starts over with the first one. Without any
		// place this is undefined, and the selection stays.
		this.show(this.places.find((place) => comparePositions(place.from, from) >= 0) ?? this.places[0]);
	}

	private go(backwards: boolean): void {
		this.show(nextPlace(this.view, this.places, backwards));
	}

	private show(place?: Range): void {
		if (place) showFound(this.view, this.phrase, this.places, place);
	}

	private search(): void {
		const { text } = this.view;
		this.version = text.version;
		this.places = findAll(text, { phrase: this.phrase });
	}

	/** What others write may hold the phrase, too. */
	override onDocumentChange(): void {
		// Moves of the selection come here too, with the same version, and need no new search.
		if (this.phrase && this.version !== this.view.text.version) this.search();
		const list = this.list();
		// The entries say which one is selected, so going to another listed place changes this
		// description even when the places are the same.
		const description = JSON.stringify(list.entries);
		if (description !== this.shown) {
			this.shown = description;
			this.update(list);
		}
		const count = this.count();
		if (count.text !== this.counted) {
			this.counted = count.text!;
			this.update(count);
		}
	}

	/**
	 * The index of the place that is selected exactly, from start to end, or -1 if the selection
	 * is anything else.
	 */
	private get current(): number {
		const { from, to } = this.view.selection;
		return this.places.findIndex(
			(place) => comparePositions(place.from, from) === 0 && comparePositions(place.to, to) === 0,
		);
	}

	private count(): WidgetJSON {
		const { current, places, phrase } = this;
		const all = places.length.toLocaleString('en');
		// With 1,234 places and the third one selected this is "3 of 1,234", and with the
		// selection elsewhere "1,234 found".
		const found = current < 0 ? `${all} found` : `${current + 1} of ${all}`;
		const text = !phrase ? '' : places.length ? found : 'Not found';
		return { type: 'fixedtext', id: 'numberofsearchfinds', text, ariaLive: 'polite' };
	}

	private list(): TreeViewJSON {
		const { view, phrase, places, current } = this;
		let lastPage = -1;
		// Cut from the start, so that the row remains the index in `places`. Page headings come on
		// top of the limit. Places on the pages 0, 0 and 2 give the rows page-0, 0, 1, page-2, 2.
		const entries = places.slice(0, MOST_LISTED).flatMap((place, row): TreeViewEntry[] => {
			const page = view.document.layout.pageOf(place.from);
			const text = this.excerpt(place);
			const entry = { row, text, columns: [{ text }], selected: row === current };
			if (page === lastPage) return [entry];
			lastPage = page;
			const name = `${PAGE_ENTRY_PREFIX}Page ${page + 1}${PAGE_ENTRY_SUFFIX}`;
			return [{ row: `page-${page}`, text: name, columns: [{ text: name }] }, entry];
		});
		return {
			type: 'treelistbox',
			id: LIST,
			aria: { label: 'Places' },
			singleclickactivate: true,
			noSearchField: true,
			hideIfEmpty: true,
			highlightTerm: phrase,
			entries,
		};
	}

	/** The words around it, with the place itself in square brackets. */
	private excerpt({ from, to }: Range): string {
		const { text } = this.view.text.paragraphs[from.paragraph];
		// Begins after a space, so as not to cut a word: for a place at 30 the search starts at
		// 18, and a space at 21 gives 22. Without any further space indexOf gives -1, and the
		// excerpt begins with the paragraph.
		const start = from.offset <= BEFORE ? 0 : text.indexOf(' ', from.offset - BEFORE) + 1;
		// The next space may lie within or behind the place; then nothing is shown before it.
		const begin = Math.min(start, from.offset);
		const found = text.slice(from.offset, to.offset);
		const lead = begin ? '… ' : '';
		return `${lead}${text.slice(begin, from.offset)}[${found}]${text.slice(to.offset, to.offset + AFTER)}`;
	}
}
