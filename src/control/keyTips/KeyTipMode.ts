/**
 * Alt, pressed and released alone, shows letters beside the buttons; typing them presses one. Meanwhile a hidden
 * element has the focus, so that the document never sees these keys. The ribbon and the classic toolbar have one each.
 */

import { app } from '../../core/app';
import { _ } from '../../core/translate';
import type { KeyTips } from '../../map/controls';
import { FindFocusableWithin } from '../jsdialog/focus/focusables';
import { KeyTipBoxes, type Tip } from './KeyTipBoxes';

export abstract class KeyTipMode implements KeyTips {
	readonly accessibilityInputElement: HTMLElement;
	protected readonly _boxes = new KeyTipBoxes();
	/** The letters since the boxes came. */
	private _typed = '';
	/** Alt went down, and nothing else since. */
	private _isArmed = false;

	constructor(inputId: string) {
		const input = createInput(inputId);
		this.accessibilityInputElement = input;
		input.addEventListener('focus', () => document.body.classList.add('activate-info-boxes'));
		input.addEventListener('blur', () => {
			document.body.classList.remove('activate-info-boxes');
			this.reset();
		});
		input.addEventListener('keydown', (event) => this._onInputKeyDown(event));
		input.addEventListener('keyup', (event) => this._onInputKeyUp(event));
		// Fields keep some keys to themselves. Pressed with Alt, these say too that it isn't pressed alone.
		const { signal } = app.map;
		window.addEventListener('keydown', (event) => this.onDocumentKeyDown(event), { capture: true, signal });
	}

	/** Whether its bar is the one on the page. */
	protected abstract isInUse(): boolean;
	/** What can be reached first. */
	protected abstract getTips(): Tip[];
	/** A key that moves on from here. */
	protected abstract move(key: string): void;

	// --- Before the letters show

	onDocumentKeyDown({ key }: KeyboardEvent): void {
		if (key === 'Alt') this._isArmed = true;
		else if (key !== 'Shift') this._isArmed = false;
	}

	onDocumentMouseDown(): void {
		this._isArmed = false;
	}

	onDocumentKeyUp(event: KeyboardEvent): void {
		if (event.key !== 'Alt' || !this._isArmed) return;
		this._isArmed = false;
		const { backstageView, jsdialog } = app.map;
		if (!this.isInUse() || backstageView?.isOpen() || jsdialog?.hasDialogOpened()) return;
		// Else the browser opens its own menu.
		event.preventDefault();
		this.show();
		this.accessibilityInputElement.focus();
	}

	// --- While they show

	protected show(): void {
		this._boxes.show(this.getTips(), this._typed);
	}

	protected reset(): void {
		this._boxes.remove();
		this._typed = '';
		this.describe('');
	}

	/** For screen readers: what is reached now. */
	protected describe(text: string): void {
		this.accessibilityInputElement.setAttribute('aria-description', text);
	}

	private _onInputKeyDown(event: KeyboardEvent): void {
		if (event.ctrlKey || event.metaKey) this.reset();
		else if (event.key.length === 1 || event.key === 'Alt' || event.key === 'Escape') event.preventDefault();
		else if (event.key === 'Tab' && !event.shiftKey) {
			event.preventDefault();
			this.move('ArrowDown');
		}
	}

	private _onInputKeyUp(event: KeyboardEvent): void {
		event.preventDefault();
		event.stopPropagation();
		const { key } = event;
		if (key === 'Escape' || key === 'Alt') {
			if (this._typed) this.reset();
			else app.map.focus();
		} else if (key.startsWith('Arrow')) this.move(key);
		else if (key.length === 1) this._type(key.toUpperCase());
	}

	private _type(letter: string): void {
		this._typed += letter;
		const tip = this._boxes.find(this._typed);
		if (tip) this.choose(tip);
		else if (!this._boxes.filter(this._typed)) app.map.focus();
	}

	/** Presses it. What takes a value, or lies deeper, gets the focus in place of that. */
	protected choose({ id, focusBack, focusOnly }: Tip): void {
		const element = document.getElementById(id)!;
		// Screen readers would read the tabs again as the focus leaves.
		this.accessibilityInputElement.blur();
		const list = element.matches('select') ? element : element.querySelector('select');
		if (list) {
			list.focus();
			(list as HTMLSelectElement).showPicker();
		} else if (focusOnly) (FindFocusableWithin(element, 'next') ?? element).focus();
		else {
			const holder = element.closest('.vyxtoolbutton') ?? element;
			const target = holder.querySelector<HTMLElement>('.arrowbackground, :scope > a') ?? element;
			target.focus();
			target.click();
			if (focusBack) app.map.focus();
		}
	}
}

/** Nothing can be typed into it, and screen readers say so little of it that the letters can be typed at once. */
function createInput(id: string): HTMLElement {
	const input = document.createElement('div');
	input.id = id;
	input.className = 'accessibility-input';
	input.role = 'group';
	input.ariaLabel = _('Key Tips');
	input.tabIndex = -1;
	document.getElementById('toolbar-wrapper')!.prepend(input);
	return input;
}
