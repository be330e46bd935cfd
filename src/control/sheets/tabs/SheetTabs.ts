/**
 * The tabs of the sheets; `map.tabsControl`. Each stays the same element as long as there is its sheet: others may
 * change what they like while somebody writes a name or drags a tab.
 */

import { app } from '../../../core/app';
import { _ } from '../../../core/translate';
import type { DocumentView } from '../../../map/DocumentView';
import type { SheetPart } from '../../../protocol/session';
import { part } from '../../jsdialog/layout/frames';
import { dragTabs } from './dragging';
import { isRenaming, renameInPlace } from './renaming';
import { sheetsOf } from './sheetList';
import { moveSheet, orderForSheet } from './sheetOrders';
import { openTabMenu } from './tabMenu';

export class SheetTabs {
	/** The hash of the sheet whose menu was opened last. */
	private _sheetOfMenu = '';
	/** With the next list of sheets: somebody has added one there. */
	scrollToEnd = false;
	readonly strip: HTMLElement;
	/** By the hashes of their sheets. */
	private readonly _tabs = new Map<string, HTMLElement>();

	constructor(
		readonly _map: DocumentView,
		bar: HTMLElement,
	) {
		const { signal } = _map;
		this.strip = part('div', '', bar);
		this.strip.id = 'spreadsheet-tab-scroll';
		this.strip.role = 'tablist';
		this.strip.ariaLabel = _('Sheets');
		const on = <Type extends keyof HTMLElementEventMap>(
			type: Type,
			handle: (tab: HTMLElement, event: HTMLElementEventMap[Type]) => void,
		) =>
			this.strip.addEventListener(type, (event) => {
				const tab = (event.target as HTMLElement).closest<HTMLElement>('.spreadsheet-tab');
				if (tab && !isRenaming(tab)) handle(tab, event);
			});
		on('click', (tab) => this._onClick(tab));
		on('dblclick', (tab) => this.rename(hashOf(tab)));
		on('keydown', (tab, event) => this._onKeyDown(tab, event));
		on('contextmenu', (tab, event) => {
			event.preventDefault();
			this._openMenu(tab);
		});
		dragTabs(this.strip, (tab, position) => moveSheet(hashOf(tab), position));
		_map.on('updateparts', this._update, this, signal);
		app.events.on('updatepermission', () => this._update(), signal);
		this._update();
	}

	/** The index of the sheet whose menu was opened last, wherever others have moved it since; -1 once it is gone. */
	get _tabForContextMenu(): number {
		return this._indexOf(this._sheetOfMenu);
	}

	/** Shows a sheet, also one that was hidden. */
	choose(hash: string): void {
		const index = this._indexOf(hash);
		if (index < 0) return;
		if (app.tavlo.isPartHidden(index)) orderForSheet('show', hash);
		this._map.setPart(index);
	}

	openContextMenuForFocusedTab(): void {
		const tab = document.activeElement as HTMLElement;
		if (this.strip.contains(tab)) this._openMenu(tab);
	}

	/** The name is written in the tab itself. */
	rename(hash: string): void {
		const tab = this._tabs.get(hash);
		// Who writes a formula may only have looked for cells there.
		const { _docLayer: layer } = this._map;
		const isInFormula = layer.isTavlo() && layer._isWritingFormula();
		if (!tab || !this._map.isEditMode() || isInFormula) return;
		const others = () => sheetsOf(this._map).filter((sheet) => sheet.hash !== hash);
		renameInPlace(
			tab,
			() => others().map(({ name }) => name),
			(name) => {
				if (name !== undefined) orderForSheet('rename', hash, { Name: { type: 'string', value: name } });
				else this._update();
			},
		);
	}

	/** Asks first. Whatever happens meanwhile, it is that sheet or none. */
	_deleteSheet(): void {
		const index = this._tabForContextMenu;
		const hash = sheetsOf(this._map)[index]?.hash;
		if (!hash || app.tavlo.getVisiblePartCount() < 2) return;
		const name = document.getElementById(`spreadsheet-tab${index}`)!.textContent;
		const id = 'delete-sheet-modal';
		this._map.uiManager.showInfoModal(
			id,
			'',
			_('Are you sure you want to delete sheet, {sheet}?').replace('{sheet}', () => name),
			'',
			_('OK'),
			() => {
				const now = this._indexOf(hash);
				if (now >= 0) this._map.deletePage(now);
			},
			true,
			`${id}-response`,
		);
	}

	private _indexOf(hash: string): number {
		return sheetsOf(this._map).findIndex((sheet) => sheet.hash === hash);
	}

	// --- What the server says

	private _update(): void {
		const sheets = sheetsOf(this._map);
		const selected = this._map.getCurrentPartNumber();
		const tabs = sheets.map((sheet, index) => this._updateTab(sheet, index, index === selected));
		const hadFocus = this.strip.contains(document.activeElement);
		for (const [hash, tab] of this._tabs) {
			if (tabs.includes(tab)) continue;
			tab.remove();
			this._tabs.delete(hash);
		}
		this._arrange(tabs, tabs[selected]);
		if (hadFocus && !this.strip.contains(document.activeElement)) tabs[selected]?.focus();
		if (this.scrollToEnd) this.strip.scrollLeft = this.strip.scrollWidth;
		this.scrollToEnd = false;
	}

	private _updateTab(sheet: SheetPart, index: number, isSelected: boolean): HTMLElement {
		const hash = sheet.hash ?? String(index);
		const tab = this._tabs.get(hash) ?? createTab(hash);
		this._tabs.set(hash, tab);
		tab.id = `spreadsheet-tab${index}`;
		if (!isRenaming(tab) && tab.textContent !== sheet.name) tab.textContent = sheet.name;
		tab.hidden = sheet.visible === 0;
		const isNew = isSelected && tab.ariaSelected !== 'true';
		tab.ariaSelected = String(isSelected);
		tab.tabIndex = isSelected ? 0 : -1;
		tab.classList.toggle('spreadsheet-tab-selected', isSelected);
		tab.classList.toggle('protected', sheet.protected === 1);
		tab.ariaDescription = sheet.protected === 1 ? _('Protected') : null;
		const colour = /^#?([\da-f]{6})$/i.exec(sheet.color ?? '')?.[1];
		tab.style.setProperty('--sheet-colour', colour ? `#${colour}` : '');
		if (isNew) app.layoutingService.appendLayoutingTask(() => tab.scrollIntoView({ inline: 'nearest' }));
		return tab;
	}

	/** A tab that is moved loses the focus and the pointer: the one in use stays, and the others go around it. */
	private _arrange(tabs: HTMLElement[], selected: HTMLElement | undefined): void {
		if (tabs.every((tab, index) => tab === this.strip.children[index])) return;
		const inUse = this.strip.querySelector<HTMLElement>('.dragged, :focus') ?? selected;
		if (!inUse) return;
		if (!inUse.isConnected) this.strip.append(inUse);
		const at = tabs.indexOf(inUse);
		inUse.before(...tabs.slice(0, at));
		inUse.after(...tabs.slice(at + 1));
	}

	// --- What people do

	private _onClick(tab: HTMLElement): void {
		// A finger has no other way to it.
		if (window.mode.isSmallScreenDevice() && tab.ariaSelected === 'true') this._openMenu(tab);
		else this.choose(hashOf(tab));
	}

	private _openMenu(tab: HTMLElement): void {
		if (!this._map.isEditMode()) return;
		this._sheetOfMenu = hashOf(tab);
		openTabMenu(this, tab, hashOf(tab));
	}

	private _onKeyDown(tab: HTMLElement, event: KeyboardEvent): void {
		const keys: Record<string, () => void> = {
			Enter: () => this.choose(hashOf(tab)),
			' ': () => this.choose(hashOf(tab)),
			ArrowLeft: () => this._go(tab, -1, event),
			ArrowRight: () => this._go(tab, 1, event),
			Home: () => this._shown()[0].focus(),
			End: () => this._shown().at(-1)!.focus(),
			F2: () => this.rename(hashOf(tab)),
			Delete: () => {
				this._sheetOfMenu = hashOf(tab);
				if (this._map.isEditMode()) this._deleteSheet();
			},
			Escape: () => this._map.focus(),
		};
		const act = Object.hasOwn(keys, event.key) ? keys[event.key] : undefined;
		if (!act) return;
		event.preventDefault();
		event.stopPropagation();
		act();
	}

	private _shown(): HTMLElement[] {
		return [...this.strip.querySelectorAll<HTMLElement>('.spreadsheet-tab:not([hidden])')];
	}

	/** To the tab beside it; with Ctrl and Shift, the sheet itself goes. */
	private _go(tab: HTMLElement, step: 1 | -1, { ctrlKey, metaKey, shiftKey }: KeyboardEvent): void {
		const next = this._shown()[this._shown().indexOf(tab) + step];
		if (!next) return;
		if (shiftKey && (ctrlKey || metaKey)) moveSheet(hashOf(tab), this._indexOf(hashOf(next)));
		else next.focus();
	}
}

function createTab(hash: string): HTMLElement {
	const tab = document.createElement('div');
	tab.className = 'spreadsheet-tab';
	tab.role = 'tab';
	tab.dataset.hash = hash;
	return tab;
}

function hashOf({ dataset }: HTMLElement): string {
	return dataset.hash!;
}
