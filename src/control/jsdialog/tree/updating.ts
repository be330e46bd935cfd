/**
 * The server describes a list anew with every change in it. The rows stay, and with them the focus, the search, what
 * is being written in a cell, and the place to which people have scrolled.
 */

import { app } from '../../../core/app';
import type { TreeViewEntry, TreeViewHeader, TreeViewJSON } from '../../../protocol/dialogs/trees';
import { isSame, isSameBut } from '../builder/updateInPlace';
import {
	cellText,
	findSelectedRow,
	hasChildren,
	isLongList,
	isMenu,
	isSameKind,
	kindOf,
	preprocessColumnData,
	TreeViewHasSearchField,
} from './description';
import { isRow } from './longList';
import type { RowElement, TreeViewControl } from './TreeViewControl';
import { setTracks } from './tracks';

/** What has become of a row since it was made. */
const keptClasses = ['ui-treeview-expandable', 'selected', 'hidden'];

export const updating = {
	/** False when the list would look different, and is to be built anew. */
	_update(this: TreeViewControl, data: TreeViewJSON): boolean {
		const { entries = [], headers = [] } = data;
		preprocessColumnData(entries);
		if (!this._fits(data)) return false;
		this._data = data;
		setTracks(this._container, data, this._kind, this._isLong);
		for (const [at, header] of headers.entries()) this._updateName(header, at);

		const selected = findSelectedRow(entries);
		const wasSelected = this._rows.get(String(selected))?.classList.contains('selected');
		const { _activeElement: activeElement } = this;
		const focused = this._container.contains(activeElement) ? activeElement : null;
		this._updateEntries(entries, 1, this._tbody);
		const search = this._searchField?.value;
		if (search) this.filterEntries(search, true);
		else this._onRowsMoved();
		this._goOnAt(focused);
		if (selected !== undefined && !wasSelected) {
			app.layoutingService.appendLayoutingTask(() => this.scrollSelectedRowIntoView());
		}
		return true;
	},

	/** Whether only its rows say something else, and perhaps the names in its headings. */
	_fits(this: TreeViewControl, data: TreeViewJSON): boolean {
		const { _data: known } = this;
		return (
			Boolean(known.entries?.length && data.entries?.length) &&
			!isMenu(data) &&
			!data.sortLocally &&
			isSameBut(['entries', 'headers'], known, data) &&
			isSame(known.headers?.map(withoutName), data.headers?.map(withoutName)) &&
			isSameKind(this._kind, kindOf(data)) &&
			this._isLong === isLongList(data) &&
			TreeViewHasSearchField(known) === TreeViewHasSearchField(data)
		);
	},

	/** Only new rows are made, and those that have got before others. */
	_updateEntries(this: TreeViewControl, entries: TreeViewEntry[], level: number, parent: Element): void {
		const places = new Map(entries.map(({ row }, at) => [String(row), at]));
		const kept = new Map<number, RowElement>();
		let lastPlace = -1;
		for (const row of [...parent.children].filter(isRow)) {
			const place = places.get(String(row._entry.row)) ?? -1;
			if (place > lastPlace && hasChildren(row._entry) === hasChildren(entries[place])) {
				kept.set(place, row);
				lastPlace = place;
			} else this._removeRow(row);
		}
		let last = parent === this._tbody ? this._thead : undefined;
		for (const [at, entry] of entries.entries()) {
			const row = kept.get(at);
			if (row) {
				this._updateRow(row, entry);
				last = row;
				if (!hasChildren(entry)) continue;
				last = row.nextElementSibling as HTMLElement;
				this._updateEntries(entry.children!, level + 1, last);
			} else {
				const made = document.createElement('div');
				this.fillEntry(entry, level, made);
				const end = made.lastElementChild as HTMLElement;
				if (last) last.after(...made.children);
				else parent.prepend(...made.children);
				last = end;
			}
		}
	},

	_removeRow(this: TreeViewControl, row: RowElement): void {
		const group = hasChildren(row._entry) ? row.nextElementSibling! : undefined;
		for (const gone of [row, ...(group?.querySelectorAll<RowElement>('.ui-treeview-entry') ?? [])]) {
			const id = String(gone._entry.row);
			// It may stand somewhere else already.
			if (this._rows.get(id) === gone) this._rows.delete(id);
		}
		group?.remove();
		row.remove();
	},

	/** Where Tab leads, and the focus if what had it has been made anew, or is gone. */
	_goOnAt(this: TreeViewControl, focused: Element | null): void {
		const row = this._rowOf(focused) ?? this._rowOf(this._activeElement);
		if (row) this._setTabStops(row);
		else this._resetTabStops();
		if (!focused || this._container.contains(focused)) return;
		const again = this._builder._findElement(this._container, focused.id) ?? this._tabStops[0];
		again?.focus({ preventScroll: true });
	},

	_updateRow(this: TreeViewControl, row: RowElement, entry: TreeViewEntry): void {
		const { _entry: known } = row;
		row._entry = entry;
		if (entry.selected) this.selectEntry(row);
		else if (row.classList.contains('selected')) this.unselectEntry(row);
		if (isSame(ownPart(known), ownPart(entry))) return;

		const kept = keptClasses.filter((name) => row.classList.contains(name));
		this._describeRow(row, ['', ...kept].join(' '));
		if (row.ariaExpanded) row.ariaExpanded = String(!row.classList.contains('collapsed'));
		// In a long list its cells may come later.
		if (!row.hasChildNodes()) return;
		if (this._editor?.row !== row) {
			this._refill(row);
			return;
		}
		for (const [at, cell] of this._getCells(row).entries()) {
			const text = cell.querySelector('.ui-treeview-cell-text-content');
			if (text) text.textContent = cellText(entry, entry.columns?.[at]);
		}
	},

	/** What somebody is writing there stays. */
	_updateName(this: TreeViewControl, { headerName }: TreeViewHeader, at: number): void {
		const field = this._builder._findElement(this._container, `${this._container.id}-header-${at}-name`);
		if (!(field instanceof HTMLInputElement) || headerName === undefined) return;
		const isWriting = field.value !== field.defaultValue;
		field.defaultValue = headerName;
		if (!isWriting) field.value = headerName;
	},
};

function withoutName({ headerName, ...rest }: TreeViewHeader): object {
	return { ...rest, hasName: headerName !== undefined };
}

/** Without what has a row of its own, or is compared with what people see. */
function ownPart({ children, selected, ...rest }: TreeViewEntry): object {
	return rest;
}
