/**
 * The bars with the commands, in one of two forms: menus with a toolbar, or the ribbon. Who only reads has the menus,
 * whichever form they have chosen for writing. Loaded with the page's other controls.
 */

import { app } from '../../core/app';
import type { DocumentView } from '../../map/DocumentView';
import type { DocumentType } from '../../protocol/session';
import { RefreshScrollables } from '../jsdialog/layout/scrollableBars';
import { Menubar } from '../menubar/Menubar';
import { createNotebookbar } from '../notebookbar/definitions';
import type { NotebookbarBase } from '../notebookbar/NotebookbarBase';
import { TopToolbar } from '../toolbars/TopToolbar';

declare global {
	interface Window {
		/** A host's branding may change the bars whenever they have been built. */
		initializedUI?(): void;
	}
}

export class CommandBars {
	private _isRibbonShown = false;
	/** Only its tabs show, or will as soon as it is there again. */
	private _isRibbonFolded: boolean;
	/** Those for objects in the document, by the type of documents that they are like. */
	private readonly _inPlaceRibbons = new Map<DocumentType, NotebookbarBase>();
	private _objectType: DocumentType | null = null;

	constructor(
		private readonly _map: DocumentView,
		/** The document's own. Phones have none. */
		private readonly _ribbon?: NotebookbarBase,
	) {
		this._isRibbonFolded = _map.uiManager.isNotebookbarCollapsed();
		app.events.on('updatepermission', () => this._followPermission(), _map.signal);
		// Only in the dark theme the document's ground can be another one.
		_map.on('themechanged', this.refreshLayouts, this, _map.signal);
		// Whether the user has a certificate.
		if (window.documentSigningEnabled) _map.on('updateviewslist', this.refreshLayouts, this, _map.signal);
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
		this._map.uiManager.extendNotebookbar();
		this._map.menubar = new Menubar().addTo(this._map);
		this._map.uiManager._offerButtonsInMenus();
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
		this._map.uiManager.notebookbar!.onAdd();
		this._isRibbonShown = true;
		this._showTypeColour(this._objectType);
		if (this._isRibbonFolded) this._map.uiManager.collapseNotebookbar();
	}

	private removeNotebookbarUI(): void {
		if (!this._isRibbonShown) return;
		this._isRibbonFolded = this._map.uiManager.isNotebookbarCollapsed();
		this._map.uiManager.notebookbar!.onRemove();
		this._isRibbonShown = false;
		this._showTypeColour(null);
	}

	/** The document's own is that of the page. */
	private _showTypeColour(objectType: DocumentType | null): void {
		for (const bar of document.querySelectorAll<HTMLElement>('.main-nav, #toolbar-wrapper')) {
			if (objectType) bar.dataset.doctype = objectType;
			else delete bar.dataset.doctype;
		}
	}

	/** What the definitions of the tabs look at has changed. */
	refreshLayouts(): void {
		for (const ribbon of [this._ribbon, ...this._inPlaceRibbons.values()]) ribbon?.impl.refreshIfChanged();
	}

	/**
	 * Whoever edits a sheet within a text has the ribbon of sheets; null brings that of the document back. Of several
	 * wishes in a frame the last one counts.
	 */
	showInPlaceNotebookbar(objectType: DocumentType | null): void {
		this._objectType = objectType === this._map.getDocType() ? null : objectType;
		app.layoutingService.appendLayoutingTask(() => this._followObject());
	}

	private _followObject(): void {
		const { uiManager } = this._map;
		const wanted = this._objectType ? this._inPlaceRibbonOf(this._objectType) : this._ribbon;
		if (!this._ribbon || wanted === uiManager.notebookbar) return;
		const isShown = this._isRibbonShown;
		this.removeNotebookbarUI();
		uiManager.notebookbar = wanted;
		if (isShown) this.addNotebookbarUI();
		if (this._objectType) wanted?.selectTab('Home');
	}

	private _inPlaceRibbonOf(type: DocumentType): NotebookbarBase {
		const ribbon = this._inPlaceRibbons.get(type) ?? createNotebookbar(this._map, type);
		this._inPlaceRibbons.set(type, ribbon);
		ribbon.ignoreCoreUpdates();
		return ribbon;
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
		map.uiManager.permissionViewMode?.updateShareButton();
		window.initializedUI?.();
		for (const event of ['rulerchanged', 'statusbarchanged', 'a11ystatechanged'] as const) map.fire(event);
		RefreshScrollables();
		// Once the browser has laid them out.
		app.layoutingService.appendLayoutingTask(() => map.fire('refreshoverflows', { force: true }));
	}
}
