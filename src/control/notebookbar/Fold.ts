/** What all groups of the bar do when they fold into a button: the focus goes to it, and comes back. */

import { app } from '../../core/app';
import { FindFocusableWithin } from '../jsdialog/focus/focusables';
import type { ToolButton } from '../toolButtons/toolButton';

/** Of a group that stands open, with its caption. */
const OPEN = 'ui-overflow-group-container-with-label';

export abstract class Fold {
	isFolded = false;
	/** Had the focus when the group folded, and gets it back. */
	private _left?: HTMLElement;

	constructor(
		protected readonly _group: HTMLElement,
		protected readonly _content: HTMLElement,
		protected readonly _bottom: HTMLElement,
		/** Stands in the group's place. */
		protected readonly _button: ToolButton,
	) {
		_group.classList.add(OPEN);
		_button.container.classList.add('hidden');
		_button.button.ariaExpanded = 'false';
	}

	/** Takes the controls and the caption out of sight. */
	protected abstract _stow(): void;
	/** Puts them back. Somebody is at work in them, or on the button, when the group `isFocused`. */
	protected abstract _bringBack(isFocused: boolean): void;

	fold(): void {
		if (this.isFolded) return;
		app.console.debug(`overflow manager: fold group: ${this._group.id}`);
		const focused = this._focused();
		this._stow();
		this._show(true);
		this._left = focused;
		if (focused) this._button.button.focus({ preventScroll: true });
	}

	unfold(): void {
		if (!this.isFolded) return;
		app.console.debug(`overflow manager: unfold group: ${this._group.id}`);
		const focused = this._focused();
		this._bringBack(focused !== undefined);
		this._show(false);
		if (!focused) return;
		const target = [focused, this._left].find((element) => element && this._content.contains(element));
		(target ?? FindFocusableWithin(this._content, 'next'))?.focus({ preventScroll: true });
	}

	/** The button's popup has opened or closed. */
	protected _showOpened(isOpen: boolean): void {
		const { container, button } = this._button;
		container.classList.toggle('overflow-dropdown-active', isOpen);
		button.ariaExpanded = String(isOpen);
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
}
