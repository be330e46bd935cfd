/**
 * A list, a table or a tree in a window. Its description is its model: rows are made from it, people's changes go
 * into it, and searching reads it. What is selected, open or hidden stands in the classes of the rows. When the
 * server describes the list anew, the rows stay, and only what differs changes (`updating.ts`).
 */

import { app } from '../../../core/app';
import { addTopics, joinTopics } from '../../../core/joinTopics';
import type { TreeViewEntry, TreeViewJSON } from '../../../protocol/dialogs/trees';
import { elementIdOf } from '../../../protocol/dialogs/widgets';
import type { JSDialogBuilder } from '../builder/JSDialogBuilder';
import type { WidgetElement } from '../builder/widgetTypes';
import { SetupA11yLabelForNonLabelableElement } from '../focus/names';
import { TypeAhead } from '../focus/TypeAhead';
import { activeCell } from './activeCell';
import { type CellEditor, cellEditing } from './cellEditing';
import { cells } from './cells';
import { clicks } from './clicks';
import {
	isLongList,
	kindOf,
	type ListKind,
	preprocessColumnData,
	TreeViewHasSearchField,
} from './description';
import { filtering } from './filtering';
import { headers } from './headers';
import { keys } from './keys';
import { longList } from './longList';
import { rowDragging } from './rowDragging';
import { rows } from './rows';
import { type AwaitedSelection, selection } from './selection';
import { sorting } from './sorting';
import { setTracks } from './tracks';
import { updating } from './updating';
import './treeView.css';

export interface RowElement extends HTMLElement {
	_entry: TreeViewEntry;
}

const topics = joinTopics(
	rows,
	cells,
	longList,
	headers,
	sorting,
	filtering,
	selection,
	clicks,
	keys,
	activeCell,
	cellEditing,
	rowDragging,
	updating,
);
type Topics = typeof topics;

export interface TreeViewControl extends Topics {}

export class TreeViewControl {
	static {
		addTopics(TreeViewControl, topics);
	}

	readonly _kind: ListKind;
	readonly _isLong: boolean;
	/** Has the widget's id, and scrolls. */
	readonly _container: WidgetElement;
	/** Holds the rows, and is the list for assistive technology: a search field can't be part of one. */
	readonly _tbody: HTMLElement;
	_thead?: HTMLElement;
	_searchField?: HTMLInputElement;
	/** By the row of the entry, as text. */
	readonly _rows = new Map<string, RowElement>();
	/** Those that can be scrolled to, in their order; gone when that has changed. */
	_shownRows?: RowElement[];
	/** What Tab reaches: one row, and its checkbox when it is selected. */
	_tabStops: HTMLElement[] = [];
	/** Of a table of numbers. */
	_activeColumn = 1;
	_editor?: CellEditor;
	/** What the server has been told to select and hasn't answered yet. */
	_awaitedSelections: AwaitedSelection[] = [];
	_typeAhead = new TypeAhead();
	/** The timer that will filter the rows. */
	_pendingFilter?: number;

	constructor(
		public _data: TreeViewJSON,
		readonly _builder: JSDialogBuilder,
	) {
		this._kind = kindOf(_data);
		this._isLong = isLongList(_data);
		this._container = document.createElement('div');
		this._container.id = elementIdOf(_data.id ?? '');
		this._tbody = TreeViewHasSearchField(_data) ? document.createElement('div') : this._container;
	}

	build(): void {
		const { _data: data, _container: container, _tbody: body, _kind: kind } = this;
		const { entries = [], heightRows } = data;
		preprocessColumnData(entries);
		container.className = `${this._builder.options.cssClass} ui-treeview`;
		container.classList.toggle('ui-treeview-tree', kind.isRealTree && !data.headers?.length);
		container.classList.toggle('ui-treeview-long', this._isLong);
		if (heightRows) container.style.setProperty('--treeview-height-rows', String(heightRows));
		body.classList.add('ui-treeview-rows');
		setTracks(container, data, kind, this._isLong);
		body.role = kind.role;
		SetupA11yLabelForNonLabelableElement(body, data, this._builder);

		if (data.headers) this.fillHeaders(data.headers);
		this.fillEntries(entries, 1, body);
		if (data.entries && !entries.length) this._makeEmptyList();
		if (body !== container) this._showSearchBar();
		this._listen();
		if (this._getSelectedRows().length > 1) body.ariaMultiSelectable = 'true';
		if (!this._tabStops.length) this._resetTabStops();
		// Once the list is on the page.
		app.layoutingService.appendLayoutingTask(() => {
			this.scrollSelectedRowIntoView();
			if (this._isDataTable() && !this._editor) this._resetTabStops();
		});
	}

	private _listen(): void {
		const { _container: container } = this;
		container.addEventListener('click', (event) => this._onClick(event));
		container.addEventListener('dblclick', (event) => this._onDoubleClick(event));
		container.addEventListener('contextmenu', (event) => this._onContextMenu(event));
		container.addEventListener('change', (event) => this._onChange(event));
		container.addEventListener('keydown', (event) => this._onKeyDown(event));
		container.addEventListener('focusin', (event) => this._onFocusIn(event));
		container.addEventListener('focusout', () => this._onFocusOut());
		container.addEventListener('pointerover', (event) => this._onPointerOver(event));
		this._listenToDrags();
		if (this._isLong) this._fillWhereSeen();

		container.onSelect = (row) => this._onServerSelection(row);
		container.onFocus = () => this.focusSelectedRow();
		container.onReeditCell = (row, column) => this.reeditCell(row, column);
		container.updateRenders = (row) => this._updateRenders(row);
		container.filterEntries = (text, immediately) => this.filterEntries(text, immediately);
		container.highlightEntries = (text) => this.highlightEntries(text);
	}

	/** Some windows have a document of their own. */
	get _activeElement(): Element | null {
		return this._container.ownerDocument.activeElement;
	}

	/** Tells whoever the window belongs to. */
	_report(event: string, data: unknown): unknown {
		return this._builder.callback('treeview', event, this._data, data, this._builder);
	}
}
