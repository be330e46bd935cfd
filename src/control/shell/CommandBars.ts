/**
 * The bars with the commands, in one of two forms: menus with a toolbar, or the ribbon. Who only reads has the menus,
 * whichever form they have chosen for writing. Loaded with the page's other controls.
 */

import { app } from '../../core/app';
import type { DocumentView } from '../../map/DocumentView';
import { RefreshScrollables } from '../jsdialog/layout/scrollableBars';
import { Menubar } from '../menubar/Menubar';
import type { NotebookbarBase } from '../notebookbar/NotebookbarBase';
import { TopToolbar } from '../toolbars/TopToolbar';

export class CommandBars {
	private _isRibbonShown = false;

	constructor(
		private readonly _map: DocumentView,
		/** Phones have none. */
		private readonly _ribbon?: NotebookbarBase,
	) {
		app.events.on('updatepermission', () => this._followPermission(), _map.signal);
		this.rebuild();
	}

	/** Puts the form on the page that belongs there now, also when it is there already. */
	rebuild(): void {
		const focused = this._focusedId;
		this.removeClassicUI();
		this.removeNotebookbarUI();
		if (this._map.uiManager.wantsNotebookbar()) this.addNotebookbarUI();
		else this.addClassicUI();
		this._map.uiManager._updateMenubar();
		if (focused !== undefined) this._giveFocusBack(focused);
		this._tellOfNewBars();
	}

	/** Whoever begins to write, or ends, may need the other form. */
	private _followPermission(): void {
		if (this._map.uiManager.wantsNotebookbar() !== this._isRibbonShown) this.rebuild();
		else this._map.uiManager._updateMenubar();
	}

	// --- Menus and toolbar

	private addClassicUI(): void {
		this._map.menubar = new Menubar().addTo(this._map);
		if (!window.mode.isSmallScreenDevice()) this._map.topToolbar = new TopToolbar(this._map);
	}

	private removeClassicUI(): void {
		this._map.menubar?.remove();
		this._map.menubar = undefined;
		this._map.topToolbar?.onRemove();
		this._map.topToolbar = undefined;
	}

	// --- The ribbon

	private addNotebookbarUI(): void {
		this._ribbon!.onAdd();
		this._isRibbonShown = true;
	}

	private removeNotebookbarUI(): void {
		if (!this._isRibbonShown) return;
		this._ribbon!.onRemove();
		this._isRibbonShown = false;
	}

	// --- What follows a change

	/** The id of what has the keyboard in the bars, if it is there. */
	private get _focusedId(): string | undefined {
		const { activeElement } = document;
		return activeElement?.closest('#toolbar-wrapper') ? activeElement.id : undefined;
	}

	/** To the same control, else to the document. */
	private _giveFocusBack(id: string): void {
		if (document.activeElement !== document.body) return;
		const control = document.getElementById(id);
		if (control) control.focus();
		else this._map.focus();
	}

	/** Their buttons take their states from these events. */
	private _tellOfNewBars(): void {
		const { _map: map } = this;
		for (const event of ['rulerchanged', 'statusbarchanged', 'a11ystatechanged'] as const) map.fire(event);
		RefreshScrollables();
		// Once the browser has laid them out.
		app.layoutingService.appendLayoutingTask(() => map.fire('refreshoverflows', { force: true }));
	}
}
