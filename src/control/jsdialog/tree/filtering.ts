/** Finding rows by a text: the search field of long lists hides all others, windows may also mark what is found. */

import { app } from '../../../core/app';
import { _ } from '../../../core/translate';
import { h } from '../../../dom/markup';
import { keepSize } from '../fields/comboboxSearch';
import { cellTexts } from './description';
import { contains } from './rows';
import type { RowElement, TreeViewControl } from './TreeViewControl';

/** In ms: who types fast has the list filtered once. */
const FILTER_DELAY = 100;

export const filtering = {
	_showSearchBar(this: TreeViewControl): void {
		const { _container: container, _tbody: body } = this;
		body.id = `${container.id}-list`;
		const field = h('input', {
			type: 'search',
			id: `${container.id}-search-input`,
			class: 'jsdialog ui-edit ui-edit-input ui-treeview-search-input',
			placeholder: _('Search...'),
			autocomplete: 'off',
			'aria-label': _('Search items'),
			'aria-controls': body.id,
		});
		field.addEventListener('input', () => this.filterEntries(field.value));
		this._searchField = field;
		container.append(h('div', { class: 'ui-treeview-search-container' }, field), body);
	},

	filterEntries(this: TreeViewControl, text: string, immediately = false): void {
		app.timerRegistry.clearTimeout(this._pendingFilter);
		if (immediately) this._filter(text.trim());
		else {
			const filter = () => this._filter(text.trim());
			this._pendingFilter = app.timerRegistry.setTimeout('list filter', filter, FILTER_DELAY);
		}
	},

	_filter(this: TreeViewControl, text: string): void {
		// The window would follow the rows that are left, and take the search field away from who writes in it.
		const { style, offsetWidth } = this._container;
		if (text && !style.minWidth && offsetWidth) keepSize(this._container);
		for (const row of this._rows.values()) row.classList.toggle('hidden', !matches(row, text));
		this._onRowsMoved();
		if (text) this._chooseAmongFound();
		if (!this._rowOf(this._activeElement)) this._resetTabStops();
	},

	/** The window's button would take what is selected, and nobody sees that any more. */
	_chooseAmongFound(this: TreeViewControl): void {
		const [selected] = this._getSelectedRows();
		const [found] = this._getNavigableRows();
		if (!this._searchField || !selected?.classList.contains('hidden') || !found) return;
		this._selectOnly(found);
		if (this._data.serverSyncSelection !== false) this._reportSelection(found);
	},

	highlightEntries(this: TreeViewControl, text: string): void {
		app.layoutingService.appendLayoutingTask(() => {
			const wanted = text.trim();
			for (const row of this._rows.values()) {
				row.classList.toggle('highlighted', wanted !== '' && matches(row, wanted));
			}
		});
	},
};

function matches({ _entry: entry }: RowElement, text: string): boolean {
	return text === '' || cellTexts(entry).some((shown) => contains(shown, text));
}
