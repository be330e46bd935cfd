/**
 * The tooltip of the page's buttons; `map.tooltip`. There is one for the whole page. It shows the text in the
 * attribute "data-vexatip" of the element on which the pointer rests, or which the keyboard has reached.
 */

import type { Tooltip as TooltipControl } from '../../map/controls';
import type { DocumentView } from '../../map/DocumentView';
import './Tooltip.css';

/** Milliseconds on an element before its text shows, and until it goes. */
const REST = 500;
const LINGER = 100;

/** A menu that the mouse opens gives the focus to an entry too, and its text would cover the next ones. */
let isByKeyboard = false;

export class Tooltip implements TooltipControl {
	/** Whose text is on the screen. */
	_current?: HTMLElement;
	private readonly _element = document.createElement('div');
	private _timer?: number;
	/** What is said for a while needs no pointer, and people may type meanwhile. */
	private _isTimed = false;

	constructor() {
		this._element.className = 'vexa-tooltip';
		this._element.popover = 'manual';
		// What it says is in the name of its element already.
		this._element.ariaHidden = 'true';
		document.body.append(this._element);
		for (const type of ['keydown', 'pointerdown']) {
			const note = () => {
				isByKeyboard = type === 'keydown';
			};
			document.addEventListener(type, note, { capture: true, passive: true });
		}
		// Whoever types has left the button, though the pointer still rests there.
		const hide = () => !this._isTimed && this.hide();
		document.addEventListener('keydown', hide, { capture: true, passive: true });
	}

	show(element: HTMLElement, text: string): void {
		window.clearTimeout(this._timer);
		this._current?.style.removeProperty('anchor-name');
		if (!text || !element.isConnected) return;
		this._current = element;
		element.style.setProperty('anchor-name', '--vexa-tooltip');
		this._element.textContent = text;
		// Again on top of whatever has opened since.
		this._element.hidePopover();
		this._element.showPopover();
	}

	hide(): void {
		window.clearTimeout(this._timer);
		this._current?.style.removeProperty('anchor-name');
		this._current = undefined;
		this._isTimed = false;
		this._element.hidePopover();
	}

	/** For so many milliseconds, or until something is pressed. */
	showFor(element: HTMLElement, text: string, time: number): void {
		this.show(element, text);
		this._isTimed = true;
		this._timer = window.setTimeout(() => this.hide(), time);
		const hide = () => this._current === element && this.hide();
		document.addEventListener('pointerdown', hide, { capture: true, once: true });
	}

	renew(element: HTMLElement, text: string): void {
		if (this._current === element) this._element.textContent = text;
	}

	beginShow(element: HTMLElement): void {
		// What explains another element would stay beside it, or lose its place when that scrolls away.
		if (this._current !== element) this.hide();
		window.clearTimeout(this._timer);
		this._timer = window.setTimeout(() => this.show(element, element.dataset.vexatip ?? ''), REST);
	}

	beginHide(): void {
		window.clearTimeout(this._timer);
		this._timer = window.setTimeout(() => this.hide(), LINGER);
	}

	mouseLeave(): void {
		this.beginHide();
	}

	dismiss(): void {
		this.hide();
	}

	static attachEventListener(element: HTMLElement, map: DocumentView): void {
		element.addEventListener('pointerenter', ({ pointerType }) => {
			if (pointerType === 'mouse') map.tooltip?.beginShow(element);
		});
		element.addEventListener('pointerleave', () => map.tooltip?.beginHide());
		element.addEventListener('focusin', () => {
			if (isByKeyboard && (element.querySelector(':focus-visible') || element.matches(':focus-visible'))) {
				map.tooltip?.beginShow(element);
			}
		});
		element.addEventListener('focusout', () => map.tooltip?.beginHide());
		element.addEventListener('click', () => map.tooltip?.dismiss());
	}

	/** For a container of so many elements that it listens for them. The focus may be on what is around one. */
	static attachToContents(container: HTMLElement, map: DocumentView): void {
		const texts = '[data-vexatip]';
		container.addEventListener('pointerover', ({ target, pointerType }) => {
			const element = (target as Element).closest<HTMLElement>(texts);
			if (element && pointerType === 'mouse') map.tooltip?.beginShow(element);
		});
		container.addEventListener('pointerout', () => map.tooltip?.beginHide());
		container.addEventListener('focusin', ({ target }) => {
			const focused = target as HTMLElement;
			const element = focused.matches(texts) ? focused : focused.querySelector<HTMLElement>(texts);
			if (element && isByKeyboard && (target as Element).matches(':focus-visible'))
				map.tooltip?.beginShow(element);
		});
		container.addEventListener('focusout', () => map.tooltip?.beginHide());
		container.addEventListener('click', () => map.tooltip?.dismiss());
	}
}
