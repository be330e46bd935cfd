/** Shows and hides the rows around the document, as the user or the host wants. */

import { app } from '../../core/app';
import { Rulers } from '../rulers/Rulers';
import type { UIManager } from './UIManager';

export const bars = {
	// --- The row with the menus. In the ribbon's place they are its tabs, which always show.

	showMenubar(this: UIManager): void {
		this._menubarShouldBeHidden = this._menubarHiddenByUser = false;
		this._updateMenubar();
	},
	hideMenubar(this: UIManager, byUser = false): void {
		this._menubarShouldBeHidden = true;
		this._menubarHiddenByUser = byUser;
		this._updateMenubar();
	},
	toggleMenubar(this: UIManager): void {
		if (this.isMenubarHidden()) this.showMenubar();
		else this.hideMenubar(true);
	},
	isMenubarHidden(): boolean {
		return Boolean(document.querySelector<HTMLElement>('.main-nav')!.hidden);
	},
	/** After a change of the wish, of the form of the bars, or of the rights: readers need the menus. */
	_updateMenubar(this: UIManager): void {
		const isClassic = this.getCurrentMode() === 'classic' && !window.mode.isSmallScreenDevice();
		const isForReaders = this._menubarHiddenByUser && app.map.isReadOnlyMode();
		const isHidden = this._menubarShouldBeHidden && isClassic && !isForReaders;
		if (isHidden === this.isMenubarHidden()) return;
		document.querySelector<HTMLElement>('.main-nav')!.hidden = isHidden;
		app.map.topToolbar?.refresh();
	},

	/** Only who may edit has any use for rulers, and phones have no room for them. */
	initializeRuler(this: UIManager): void {
		if (window.mode.isSmallScreenDevice() || app.isReadOnly()) return;
		this._rulers = new Rulers(app.map);
		if (this.getBooleanDocTypePref('ShowRuler', window.mode.isOVDesktop())) this.showRuler();
		else this.reportToggleState('showruler', false);
	},
	showRuler(this: UIManager): void {
		this._rulers?.show().catch(app.console.error);
		this._noteRuler(true);
	},
	hideRuler(this: UIManager): void {
		this._rulers?.hide();
		this._noteRuler(false);
	},
	toggleRuler(this: UIManager): void {
		if (this.isRulerVisible()) this.hideRuler();
		else this.showRuler();
	},
	isRulerVisible(this: UIManager): boolean {
		return this._rulers?.isVisible ?? false;
	},
	_noteRuler(this: UIManager, isVisible: boolean): void {
		this.setDocTypePref('ShowRuler', isVisible);
		this.reportToggleState('showruler', isVisible);
	},

	/** Its room is there from the start, so that the document needn't move for it. */
	_reserveStatusBar(this: UIManager): void {
		const isVisible = this.getBooleanDocTypePref('ShowStatusbar', true);
		const bar = statusBar();
		if (bar) bar.hidden = !isVisible;
		this.reportToggleState('showstatusbar', isVisible);
	},
	showStatusBar(this: UIManager): void {
		this._switchStatusBar(true);
	},
	hideStatusBar(this: UIManager): void {
		if (this.isStatusBarVisible()) this._switchStatusBar(false);
	},
	toggleStatusBar(this: UIManager): void {
		this._switchStatusBar(!this.isStatusBarVisible());
	},
	isStatusBarVisible(): boolean {
		return !statusBar()?.hidden;
	},
	_switchStatusBar(this: UIManager, isVisible: boolean): void {
		const bar = statusBar();
		if (bar) bar.hidden = !isVisible;
		this.setDocTypePref('ShowStatusbar', isVisible);
		this.reportToggleState('showstatusbar', isVisible);
		app.map.fire('statusbarchanged');
	},

	/** Only its tabs show. */
	isNotebookbarCollapsed(): boolean {
		return Boolean(document.getElementById('toolbar-row')!.hidden);
	},
	extendNotebookbar(this: UIManager): void {
		collapseRibbon(false);
	},
	collapseNotebookbar(this: UIManager): void {
		if (this.getCurrentMode() === 'notebookbar') collapseRibbon(true);
	},

	/** Whether a sheet marks the row and the column of the cell cursor. */
	getHighlightMode(): boolean {
		return window.prefs.getBoolean(HIGHLIGHT);
	},
	setHighlightMode(this: UIManager, isOn: boolean): void {
		window.prefs.set(HIGHLIGHT, isOn);
		this.reportToggleState('columnrowhighlight', isOn);
	},

	showNavigator(): void {
		app.map.navigator?.requestShow();
	},

	/** Texts are searched beside the document where there is a place for that. */
	focusSearch(): void {
		const { map } = app;
		if (map.navigator && map.isText()) map.fire('focussearch');
		else map.sendVyxCommand('.vyx:SearchDialog');
	},
};

const HIGHLIGHT = 'ColumnRowHighlightEnabled';

const statusBar = () => document.getElementById('toolbar-down');

function collapseRibbon(isCollapsed: boolean): void {
	document.getElementById('toolbar-row')!.hidden = isCollapsed;
	document.getElementById('document-container')!.classList.toggle('tabs-collapsed', isCollapsed);
}
