/** The menu of a column or row: by the right button, a long press, or the keyboard. On phones it is a panel. */

import { _VYX } from '../../../app/commandTexts/commandLabel';
import { QFUtil } from '../../../app/QFUtil';
import type { SheetEdit } from '../../../app/state/sheets';
import type { WidgetElement } from '../../../control/jsdialog/builder/widgetTypes';
import type { DropdownEntry } from '../../../control/jsdialog/dropdown/DropdownEntry';
import type { MenuJSON } from '../../../control/phone/wizard/menus';
import { app } from '../../../core/app';
import { _ } from '../../../core/translate';
import type { SimplePoint } from '../../../geometry/SimplePoint';
import type { Header } from './Header';

type Operation = (header: Header, index: number) => void;

/** What each command of a menu does to the column or row that the menu is for. */
export type HeaderMenu = ReadonlyMap<string, Operation>;

/** At the cell cursor. */
const freezePanes = [
	'.vyx:FreezePanes',
	(header: Header) => header._map.sendVyxCommand('.vyx:FreezePanes'),
] as const;

export const columnMenu: HeaderMenu = new Map<string, Operation>([
	['.vyx:InsertColumnsBefore', (header, index) => header.insertColumnBefore(index)],
	['.vyx:InsertColumnsAfter', (header, index) => header.insertColumnAfter(index)],
	['.vyx:DeleteColumns', (header, index) => header.deleteColumn(index)],
	['.vyx:ColumnWidth', (header, index) => header._operateOn(index, '.vyx:ColumnWidth')],
	['.vyx:SetOptimalColumnWidth', (header, index) => header.optimalWidth(index)],
	['.vyx:HideColumn', (header, index) => header.hideColumn(index)],
	['.vyx:ShowColumn', (header, index) => header.showColumn(index)],
	freezePanes,
]);

export const rowMenu: HeaderMenu = new Map<string, Operation>([
	['.vyx:InsertRowsBefore', (header, index) => header.insertRowAbove(index)],
	['.vyx:InsertRowsAfter', (header, index) => header.insertRowBelow(index)],
	['.vyx:DeleteRows', (header, index) => header.deleteRow(index)],
	['.vyx:RowHeight', (header, index) => header._operateOn(index, '.vyx:RowHeight')],
	['.vyx:SetOptimalRowHeight', (header, index) => header.optimalHeight(index)],
	['.vyx:HideRow', (header, index) => header.hideRow(index)],
	['.vyx:ShowRow', (header, index) => header.showRow(index)],
	freezePanes,
]);

const endOfGroup = /:(Delete|SetOptimal|Show)/;

/** Who may do it on a protected sheet, where the sheet says so. Sizes have dialogs, which the server refuses itself. */
const allowedOnProtected = new Map<string, SheetEdit | true>([
	['.vyx:FreezePanes', true],
	['.vyx:ColumnWidth', true],
	['.vyx:RowHeight', true],
	['.vyx:InsertColumnsBefore', 'insertcolumns'],
	['.vyx:InsertColumnsAfter', 'insertcolumns'],
	['.vyx:DeleteColumns', 'deletecolumns'],
	['.vyx:InsertRowsBefore', 'insertrows'],
	['.vyx:InsertRowsAfter', 'insertrows'],
	['.vyx:DeleteRows', 'deleterows'],
]);

export const menu = {
	/** For the cell cursor's column or row. */
	openContextMenuForCurrentSelection(this: Header): void {
		const { visible, address } = app.tavlo.cellCursor;
		if (!visible) return;
		const index = this._isColumn ? address.x : address.y;
		this._openMenu(index, this._keyboardMenuAnchor(index));
	},

	/** Beside its name, or in the corner when that is out of sight. */
	_keyboardMenuAnchor(this: Header, index: number): { x: number; y: number } {
		const entry = this.getHeaderEntryBoundingClientRect(index);
		if (!entry) return this.containerObject!.getCanvasBoundingClientRect();
		return this._isColumn ? { x: entry.left, y: entry.bottom } : { x: entry.right, y: entry.top };
	},

	/** `place` is on the page. */
	_openMenuAt(this: Header, point: SimplePoint, place: { x: number; y: number }): void {
		const hit = this._hitAt(this._placeOf(point));
		if (!hit || !this._map.isEditMode()) return;
		// The press was for the menu, and selects nothing.
		this.containerObject?.cancelDragging();
		this._openMenu(hit.entry.index, place);
	},

	_openMenu(this: Header, index: number, place: { x: number; y: number }): void {
		const { _map: map, _menu: items } = this;
		// A painted dialog would take what is selected for its own.
		if (!map.isEditMode() || map.dialog?.hasOpenedDialog()) return;
		const commands = [...items.keys()].filter((command) => this._isHeaderCommandUsable(command, index));
		const run = (command: string) => {
			this._isMenuOpen = false;
			items.get(command)?.(this, index);
		};
		this._isMenuOpen = true;
		if (window.mode.isSmallScreenDevice())
			map.fire('mobilewizard', { data: phoneMenu(this._titleOf(index), commands, run) });
		else this._openDropdown(commands, run, this._createMenuPositionElement(index, place));
	},

	_openDropdown(this: Header, commands: string[], run: (command: string) => void, anchor: HTMLElement): void {
		const entries = commands.map(
			(command): DropdownEntry => ({
				id: command,
				vyx: command,
				type: 'comboboxentry',
				text: _VYX(command, 'spreadsheet', true),
				img: command.slice('.vyx:'.length),
				class: command.replace(/[^a-z0-9]/gi, ''),
				separatorAfter: endOfGroup.test(command),
			}),
		);
		const onEvent = (_type: string, event: string, _object: unknown, _data: unknown, entry: unknown) => {
			if (event !== 'selected') return false;
			run((entry as DropdownEntry).vyx!);
			return true;
		};
		app.definitions.OpenDropdown(this._headerMenuID, anchor, entries, onEvent, '', false, true, true);
		// Only the menu is called so.
		anchor.ariaLabel = null;
	},

	_titleOf(this: Header, index: number): string {
		return (this._isColumn ? _('Column {name}') : _('Row {name}')).replace('{name}', this.nameOf(index));
	},

	/** Goes with the menu. */
	_createMenuPositionElement(this: Header, index: number, { x, y }: { x: number; y: number }): HTMLElement {
		const container = document.getElementById('canvas-container')!;
		const { left, top } = container.getBoundingClientRect();
		const anchor: WidgetElement = document.createElement('div');
		anchor.id = `${this._headerMenuID}-pos`;
		anchor.style.cssText = `position: absolute; z-index: 1500; left: ${x - left}px; top: ${y - top}px`;
		anchor.ariaLabel = this._titleOf(index);
		anchor._onDropDown = (isOpen) => {
			if (isOpen) return;
			this._isMenuOpen = false;
			anchor.remove();
		};
		container.append(anchor);
		return anchor;
	},

	/** Others may have put in a column before the one that it is for, or taken it out. */
	_closeMenu(this: Header): void {
		if (!this._isMenuOpen) return;
		this._isMenuOpen = false;
		this._map.jsdialog?.closeAllDropdowns();
		if (this._map.uiManager.mobileWizard?.hasWindow('mobile-menu')) this._map.fire('closemobilewizard');
	},

	/** States of commands tell of what is selected. What isn't will be, before the command. */
	_isHeaderCommandUsable(this: Header, command: string, index: number): boolean {
		const { stateChangeHandler, _docLayer: layer } = this._map;
		const { isEnabled } = stateChangeHandler.statusOf(command);
		if (!isEnabled && this._isRowColumnInSelectedRange(index)) return false;
		const part = layer._selectedPart;
		if (!app.tavlo.isPartProtected(part)) return true;
		const edit = allowedOnProtected.get(command);
		return edit === true || (edit !== undefined && app.tavlo.isProtectedSheetEditAllowed(part, edit));
	},

	// --- Fingers: not all browsers have an event for it.

	_awaitLongPress(this: Header, point: SimplePoint, { clientX: x, clientY: y }: Touch): void {
		this._longPress = setTimeout(() => {
			this._openMenuAt(point, { x, y });
			this._hover();
			// The finger that is lifted then would press what the menu has there, such as "Delete Rows".
			const options = { capture: true, once: true, passive: false, signal: this.signal };
			document.addEventListener('touchend', (event) => event.preventDefault(), options);
		}, QFUtil.longPressTime);
	},

	_endLongPress(this: Header): void {
		if (this._longPress === undefined) return;
		clearTimeout(this._longPress);
		this._longPress = undefined;
		this._hover();
	},
};

function phoneMenu(title: string, commands: string[], run: (command: string) => void): MenuJSON {
	const entry = { enabled: true, executionType: 'callback', children: [] } as const;
	const children = commands.map(
		(command): MenuJSON => ({
			...entry,
			type: 'menuitem',
			text: _VYX(command, 'spreadsheet', true),
			command,
			iconCommand: command,
			children: [],
			callback: () => run(command),
		}),
	);
	return { type: 'mainmenu', text: title, enabled: true, executionType: 'menu', children };
}
