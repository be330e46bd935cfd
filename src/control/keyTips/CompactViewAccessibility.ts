/** The letters of the classic bars: those of the menus, the toolbar, and a few buttons of the header. */

import { app } from '../../core/app';
import { FindFocusableWithin } from '../jsdialog/focus/focusables';
import type { Menubar } from '../menubar/Menubar';
import type { Tip } from './KeyTipBoxes';
import { KeyTipMode } from './KeyTipMode';
import { buttonsWithKeys, getTipsOf } from './ribbonTips';

/**
 * Gathers letters from the toolbar's items, the menus for the present type of document and two
 * places with buttons, anew each time the boxes are shown. The base class does the typing and
 * pressing.
 */
export class CompactViewAccessibility extends KeyTipMode {
	protected override isInUse(): boolean {
		return !app.map.uiManager.wantsNotebookbar();
	}

	protected override getTips(): Tip[] {
		const { map } = app;
		return [
			...getTipsOf(map.topToolbar?.getToolItems() ?? []),
			...this._menus,
			...buttonsWithKeys(['viewModeDropdownButton', 'userListHeader']),
		];
	}

	private get _menus(): Tip[] {
		const { menubar } = app.map;
		const docType = app.map.getDocType();
		if (!menubar || !docType) return [];
		// What the entry itself says is spread last, so its focusBack wins over the false here.
		// Entries without letters give an empty list and drop out.
		return (menubar as Menubar).options[docType].flatMap(({ id, accessibility }) =>
			accessibility ? [{ id: `menu-${id}`, focusBack: false, ...accessibility }] : [],
		);
	}

	/**
	 * Tab comes here as ArrowDown too; the other arrows lead to the menus.
	 */
	protected override move(key: string): void {
		const place = document.getElementById(key === 'ArrowDown' ? 'toolbar-up' : 'main-menu');
		if (place) FindFocusableWithin(place, 'next')?.focus();
	}
}
