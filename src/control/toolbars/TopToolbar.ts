/** The toolbar under the classic menus; `map.topToolbar`. Readers have a few of its buttons. */

import { app } from '../../core/app';
import { _ } from '../../core/translate';
import type { DocumentView } from '../../map/DocumentView';
import { elementIdOf, type WidgetJSON } from '../../protocol/dialogs/widgets';
import type { JSDialogBuilder } from '../jsdialog/builder/JSDialogBuilder';
import { FindNextElementInContainer } from '../jsdialog/focus/spatialNavigation';
import { part } from '../jsdialog/layout/frames';
import { MakeScrollable, RefreshScrollables } from '../jsdialog/layout/scrollableBars';
import { cleanOpts } from '../toolButtons/hostTools';
import { Tooltip } from '../tooltips/Tooltip';
import { documentMenuButton } from './documentMenu';
import { makeToolbarBuilder } from './toolbarBuilder';
import { toolbarItems } from './toolbarItems';
import './topToolbar.css';

/**
 * Every rebuild goes through refresh(), which empties the row and fills it again; it runs at
 * construction and whenever the permission or the host's properties change. What was built stays
 * described in _items, so questions about the toolbar are answered from there and not from the
 * page.
 */
export class TopToolbar {
	private readonly _row = rowOfButtons();
	/** Folds the row with the menus away. */
	private readonly _fold = document.getElementById('fold') as HTMLButtonElement;
	private _builder?: JSDialogBuilder;
	private _items: WidgetJSON[] = [];
	/**
	 * The listeners that get its signal end together in onRemove; a listener added without it
	 * would outlive the toolbar.
	 */
	private readonly _life = new AbortController();

	constructor(private readonly _map: DocumentView) {
		const { signal } = this._life;
		this._row.addEventListener('keydown', (event) => this._onKeyDown(event), { signal });
		this._fold.hidden = false;
		// Without this, pressing the button would move the focus out of the document.
		this._fold.addEventListener('mousedown', (event) => event.preventDefault(), { signal });
		this._fold.addEventListener('click', () => app.dispatcher.dispatch('fold'), { signal });
		Tooltip.attachEventListener(this._fold, _map);
		app.events.on('updatepermission', () => this.refresh(), signal);
		_map.on('wopiprops', () => this.refresh(), signal);
		this.refresh();
	}

	onRemove(): void {
		this._life.abort();
		// The button and the bar belong to the page and not to this object, so they are hidden,
		// not removed; a later toolbar shows them again.
		this._fold.hidden = true;
		document.getElementById('toolbar-up')!.hidden = true;
		this._builder?.end();
		this._row.replaceChildren();
	}

	/** Built anew, it has what the document, the user and the host allow now. */
	refresh(): void {
		const { _map: map, _row: row } = this;
		// Emptying the row destroys the focused button, so its id is kept to find its successor. A
		// focused element without an id gives an empty string, which finds nothing, and the focus
		// goes to the document. Undefined means the focus was elsewhere and stays there.
		const focused = row.contains(document.activeElement) ? document.activeElement!.id : undefined;
		this._builder?.end();
		row.replaceChildren();
		this._builder = makeToolbarBuilder(map);
		this._items = cleanOpts([...documentMenuButton(map), ...toolbarItems(map)]);
		this._builder.build(row, this._items);
		if (focused !== undefined) {
			const control = document.getElementById(focused);
			if (control) control.focus();
			else map.focus();
		}
		const isMenuHidden = map.uiManager.isMenubarHidden();
		this._fold.ariaExpanded = String(!isMenuHidden);
		this._fold.ariaLabel = this._fold.dataset.vexatip = isMenuHidden ? _('Show Menu') : _('Hide Menu');
		RefreshScrollables();
	}

	hasItem(id: string): boolean {
		// Compares what elementIdOf makes of the id, so pass it in that form. Items without an id
		// count as an empty string.
		return this._items.some((item) => elementIdOf(item.id ?? '') === id);
	}

	getToolItems(): WidgetJSON[] {
		// The array itself, not a copy. The next refresh puts another in its place, so ask again
		// instead of keeping it.
		return this._items;
	}

	/** The arrow keys lead from button to button, and Escape back to the document. */
	private _onKeyDown(event: KeyboardEvent): void {
		const { key, target } = event;
		// Keys that a widget has handled already, or that were pressed in a dialog window inside
		// the row, are not for moving about here.
		if (event.defaultPrevented || (target as Element).closest('.jsdialog-window')) return;
		if (key !== 'ArrowLeft' && key !== 'ArrowRight' && key !== 'Escape') return;
		event.preventDefault();
		if (key === 'Escape') this._map.focus();
		else FindNextElementInContainer(this._row, target as HTMLElement, key)?.focus();
	}
}

/** It can be scrolled where it is too long. Whoever watches the window for that does so for good. */
function rowOfButtons(): HTMLElement {
	const bar = document.getElementById('toolbar-up')!;
	bar.role = 'toolbar';
	bar.ariaLabel = _('Toolbar');
	bar.hidden = false;
	// A row left by an earlier toolbar is used again, so MakeScrollable runs once for the bar.
	const known = bar.querySelector<HTMLElement>('.ui-toolbar');
	if (known) return known;
	const scrollable = part('div', '', bar);
	MakeScrollable(bar, scrollable);
	return part('div', 'ui-toolbar', scrollable);
}
