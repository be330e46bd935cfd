/**
 * Moves the controls of a group between the bar, a hidden place while the group is folded, and its popup while that
 * is open. They are the same elements everywhere, so that updates find them. What moves is what stands there at the
 * time: updates replace controls.
 */

import { app } from '../../core/app';
import { isTextField } from '../../dom/textFields';
import type { WidgetElement } from '../jsdialog/builder/widgetTypes';
import { CloseDropdown, GetDropdown, GetDropdownsOf, MoveDropdown } from '../jsdialog/dropdown/openDropdowns';
import { GetTabStops } from '../jsdialog/focus/focusables';
import { FindNextElementInContainer } from '../jsdialog/focus/spatialNavigation';
import { part } from '../jsdialog/layout/frames';
import type { ToolButton } from '../toolButtons/toolButton';
import { Fold } from './Fold';

export class GroupFold extends Fold {
	private readonly _hidden: HTMLElement;
	/** The controls of the folded group, above its caption. */
	private readonly _topRow = document.createElement('div');
	/** Holds the controls while the popup is open. */
	private _popup?: HTMLElement;
	private _popupLife = new AbortController();

	constructor(group: HTMLElement, content: HTMLElement, bottom: HTMLElement, button: ToolButton) {
		super(group, content, bottom, button);
		this._topRow.className = 'top-row-overflow-group';
		this._topRow.classList.toggle('vertical', content.classList.contains('vertical'));
		this._hidden = part('div', 'hidden-overflow-container', group);
		(button.container as WidgetElement)._onDropDown = (opened) => this._onDropDown(opened);
	}

	private get _id(): string {
		return this._button.container.id;
	}

	protected override _stow(): void {
		// A menu can't stay beside a button that goes.
		for (const id of GetDropdownsOf(this._content)) CloseDropdown(id);
		this._topRow.append(...this._content.childNodes);
		this._hidden.append(this._topRow, this._bottom);
	}

	protected override _bringBack(isFocused: boolean): void {
		CloseDropdown(this._id, isFocused);
		this._content.append(...this._topRow.childNodes);
		this._topRow.remove();
		this._group.append(this._bottom);
	}

	// --- The popup

	private _onDropDown(opened: boolean): void {
		this._showOpened(opened);
		const { layoutingService } = app;
		// The window isn't there yet. It gets the focus in a task that is queued behind this one.
		if (opened) {
			layoutingService.appendLayoutingTask(() =>
				layoutingService.appendLayoutingTask(() => this._fillPopup()),
			);
		} else if (this._popup) {
			this._popupLife.abort();
			this._hidden.append(...this._popup.childNodes);
			this._popup = undefined;
		}
	}

	private _fillPopup(): void {
		const dropdown = GetDropdown(this._id);
		if (!dropdown) {
			app.console.error(`overflow manager: menu missing: "${this._id}"`);
			return;
		}
		if (!this._hidden.childElementCount) {
			app.console.debug(`overflow manager: no items to migrate for "${this._id}"`);
			return;
		}
		// Inside the bar, whose updates and orders look for the controls there.
		MoveDropdown(this._id, this._group);
		dropdown.classList.add('ui-toolbar', 'ui-overflow-group-popup');
		dropdown.ariaLabel = this._button.button.ariaLabel || this._button.button.textContent;
		dropdown.addEventListener('keydown', (event) => this._onKeyDown(event, dropdown), { capture: true });
		this._popupLife = new AbortController();
		const { signal } = this._popupLife;
		document.addEventListener('keydown', (event) => this._onKeyInDocument(event), { signal, capture: true });
		this._popup = dropdown.querySelector('form')!;
		this._popup.replaceChildren(...this._hidden.childNodes);
	}

	/** Whoever has pressed a button in the popup writes there again, and has it over the text until Escape. */
	private _onKeyInDocument(event: KeyboardEvent): void {
		if (event.key !== 'Escape' || !app.map.hasFocus()) return;
		event.preventDefault();
		event.stopPropagation();
		CloseDropdown(this._id);
	}

	/** Ahead of the controls and of the bar around them. */
	private _onKeyDown(event: KeyboardEvent, dropdown: HTMLElement): void {
		const { key, shiftKey } = event;
		const target = event.target as HTMLElement;
		if (event.ctrlKey || event.altKey || event.metaKey) return;
		if (key === 'Escape') CloseDropdown(this._id);
		else if (key === 'Tab') moveFocus(dropdown, target, shiftKey ? 'ArrowLeft' : 'ArrowRight');
		else if (key.startsWith('Arrow') && !isTextField(target)) moveFocus(dropdown, target, key);
		else return;
		event.preventDefault();
		event.stopPropagation();
	}
}

/** To the next control on that side, else on or back through all of them, round and round. */
function moveFocus(dropdown: HTMLElement, from: HTMLElement, key: string): void {
	const onScreen = FindNextElementInContainer(dropdown, from, key);
	if (onScreen) {
		onScreen.focus();
		return;
	}
	const stops = GetTabStops(dropdown);
	const step = key === 'ArrowRight' || key === 'ArrowDown' ? 1 : -1;
	const at = stops.indexOf(from);
	stops.at(at < 0 && step < 0 ? -1 : (at + step) % stops.length)?.focus();
}
