/**
 * Moves the controls of a group between the bar, a hidden place while the group is folded, and its popup while that
 * is open. They are the same elements everywhere, so that updates find them. What moves is what stands there at the
 * time: updates replace controls.
 */

import { app } from '../../core/app';
import { isTextField } from '../../dom/textFields';
import type { WidgetElement } from '../jsdialog/builder/widgetTypes';
import type { ToolButton } from '../jsdialog/buttons/toolButton';
import { CloseDropdown, GetDropdown, IsDropdownOpen } from '../jsdialog/dropdown/openDropdowns';
import { FindFocusableWithin, GetFocusableElements } from '../jsdialog/focus/focusables';
import { FindNextElementInContainer } from '../jsdialog/focus/spatialNavigation';
import { part } from '../jsdialog/layout/frames';

/** Of a group that stands open, with its caption. */
const OPEN = 'ui-overflow-group-container-with-label';

export class GroupFold {
	isFolded = false;
	private readonly _hidden: HTMLElement;
	/** The controls of the folded group, above its caption. */
	private readonly _topRow = document.createElement('div');
	/** Holds the controls while the popup is open. */
	private _popup?: HTMLElement;
	/** Had the focus when the group folded, and gets it back. */
	private _left?: HTMLElement;

	constructor(
		private readonly _group: HTMLElement,
		private readonly _content: HTMLElement,
		private readonly _bottom: HTMLElement,
		private readonly _button: ToolButton,
	) {
		this._topRow.className = 'top-row-overflow-group';
		this._hidden = part('div', 'hidden-overflow-container', _group);
		_group.classList.add(OPEN);
		_button.container.classList.add('hidden');
		_button.button.ariaExpanded = 'false';
		(_button.container as WidgetElement)._onDropDown = (opened) => this._onDropDown(opened);
	}

	private get _id(): string {
		return this._button.container.id;
	}

	fold(): void {
		if (this.isFolded) return;
		app.console.debug(`overflow manager: fold group: ${this._group.id}`);
		const focused = this._focused();
		// A menu can't stay beside a button that goes.
		for (const { id } of this._content.querySelectorAll('[id]')) if (IsDropdownOpen(id)) CloseDropdown(id);
		this._topRow.append(...this._content.childNodes);
		this._hidden.append(this._topRow, this._bottom);
		this._show(true);
		this._left = focused;
		if (focused) this._button.button.focus({ preventScroll: true });
	}

	unfold(): void {
		if (!this.isFolded) return;
		app.console.debug(`overflow manager: unfold group: ${this._group.id}`);
		const focused = this._focused();
		CloseDropdown(this._id, focused !== undefined);
		this._content.append(...this._topRow.childNodes);
		this._topRow.remove();
		this._group.append(this._bottom);
		this._show(false);
		if (!focused) return;
		const target = [focused, this._left].find((element) => element && this._content.contains(element));
		(target ?? FindFocusableWithin(this._content, 'next'))?.focus({ preventScroll: true });
	}

	private _show(isFolded: boolean): void {
		this.isFolded = isFolded;
		this._group.classList.toggle(OPEN, !isFolded);
		this._button.container.classList.toggle('hidden', !isFolded);
	}

	private _focused(): HTMLElement | undefined {
		const { activeElement } = document;
		return this._group.contains(activeElement) ? (activeElement as HTMLElement) : undefined;
	}

	// --- The popup

	private _onDropDown(opened: boolean): void {
		const { container, button } = this._button;
		container.classList.toggle('overflow-dropdown-active', opened);
		button.ariaExpanded = String(opened);
		const { layoutingService } = app;
		// The window isn't there yet. It gets the focus in a task that is queued behind this one.
		if (opened) {
			layoutingService.appendLayoutingTask(() =>
				layoutingService.appendLayoutingTask(() => this._fillPopup()),
			);
		} else if (this._popup) {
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
		const hadFocus = dropdown.contains(document.activeElement);
		// Inside the bar, whose updates and orders look for the controls there.
		this._group.append(dropdown.parentElement!);
		dropdown.classList.add('ui-toolbar', 'ui-overflow-group-popup');
		dropdown.ariaLabel = this._button.button.ariaLabel || this._button.button.textContent;
		dropdown.addEventListener('keydown', (event) => this._onKeyDown(event, dropdown), { capture: true });
		this._popup = dropdown.querySelector('form')!;
		this._popup.replaceChildren(...this._hidden.childNodes);
		// It is lost with the move.
		if (hadFocus) dropdown.focus({ preventScroll: true });
	}

	/** Ahead of the controls and of the bar around them. */
	private _onKeyDown(event: KeyboardEvent, dropdown: HTMLElement): void {
		const { key, shiftKey } = event;
		const target = event.target as HTMLElement;
		if (event.ctrlKey || event.altKey || event.metaKey) return;
		if (key === 'Escape') {
			CloseDropdown(this._id, true);
			this._button.button.focus();
		} else if (key === 'Tab') moveFocus(dropdown, target, shiftKey ? 'ArrowLeft' : 'ArrowRight');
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
	const stops = GetFocusableElements(dropdown).filter(({ tabIndex }) => tabIndex >= 0);
	const step = key === 'ArrowRight' || key === 'ArrowDown' ? 1 : -1;
	const at = stops.indexOf(from);
	stops.at(at < 0 && step < 0 ? -1 : (at + step) % stops.length)?.focus();
}
