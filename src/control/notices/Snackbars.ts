/**
 * Short notices at the bottom of the page. They wait for each other, and one with the same text is the same. None
 * takes the keyboard from who works: F6 leads to its buttons.
 */

import { QFUtil } from '../../app/QFUtil';
import { app } from '../../core/app';
import { _ } from '../../core/translate';
import './Snackbars.css';

export interface Snackbar {
	label: string;
	/** The text of a button that runs `callback`. */
	action?: string;
	callback?: () => void;
	/** Milliseconds on the screen; -1 for until it is closed. */
	timeout?: number;
	hasProgress?: boolean;
	/** The progress bar only shows that something goes on. */
	infinite?: boolean;
	withDismiss?: boolean;
	onDismiss?: () => void;
	/** Whose picture stands before the text. */
	avatarViewId?: number;
}

const USUAL_TIMEOUT = 6000;

export class Snackbars {
	/** The first one shows. */
	private _queue: Snackbar[] = [];
	/** Screen readers say what changes in it, so it is there from the start. */
	private readonly _region = document.createElement('div');
	private _timer?: number;

	constructor() {
		this._region.role = 'status';
		this._region.className = 'vexa-snackbars';
		// A click here leaves the keyboard to the document.
		this._region.addEventListener('mousedown', (event) => event.preventDefault());
		// Nobody has to hurry who reads it, or is about to press something in it.
		for (const type of ['pointerenter', 'focusin']) {
			this._region.addEventListener(type, () => app.timerRegistry.clearTimeout(this._timer));
		}
		for (const type of ['pointerleave', 'focusout']) {
			this._region.addEventListener(type, () => this._startTimer());
		}
		this._region.addEventListener('keydown', ({ key }) => key === 'Escape' && app.map.focus());
		document.body.append(this._region);
	}

	show(snackbar: Snackbar): void {
		if (this.has(snackbar.label)) return;
		this._queue.push(snackbar);
		if (this._queue.length === 1) this._showFirst();
	}

	has(label: string): boolean {
		return this._queue.some((snackbar) => snackbar.label === label);
	}

	/** Closes the one with this text, which may still wait; without a text, the one on the screen. */
	close(label = this._queue[0]?.label): void {
		const at = this._queue.findIndex((snackbar) => snackbar.label === label);
		if (at < 0) return;
		this._queue.splice(at, 1);
		if (at === 0) this._showFirst();
	}

	/** Per cent, of the one on the screen. */
	setProgress(value: number, infinite = false): void {
		const bar = this._region.querySelector('progress');
		if (!bar) return;
		if (infinite) bar.removeAttribute('value');
		else bar.value = value;
	}

	private _showFirst(): void {
		const hadFocus = this._region.contains(document.activeElement);
		const [snackbar] = this._queue;
		this._region.replaceChildren(...(snackbar ? [this._createElement(snackbar)] : []));
		if (hadFocus) app.map.focus();
		this._startTimer();
	}

	private _startTimer(): void {
		app.timerRegistry.clearTimeout(this._timer);
		const [snackbar] = this._queue;
		const time = snackbar?.timeout ?? USUAL_TIMEOUT;
		if (!snackbar || time < 0) return;
		this._timer = app.timerRegistry.setTimeout('snackbar', () => this.close(snackbar.label), time);
	}

	private _createElement(snackbar: Snackbar): HTMLElement {
		const { label, action, callback, withDismiss, onDismiss, avatarViewId } = snackbar;
		const element = document.createElement('div');
		element.className = 'vexa-snackbar';
		if (avatarViewId !== undefined) {
			const image = document.createElement('img');
			image.alt = '';
			QFUtil.setUserImage(image, app.map, avatarViewId);
			element.append(image);
		}
		const text = document.createElement('span');
		text.textContent = label;
		element.append(text);
		if (snackbar.hasProgress) {
			const bar = document.createElement('progress');
			bar.max = 100;
			bar.ariaLabel = label;
			if (!snackbar.infinite) bar.value = 0;
			element.append(bar);
		}
		const addButton = (text: string, run?: () => void) => {
			const button = document.createElement('button');
			button.type = 'button';
			button.textContent = text;
			button.addEventListener('click', () => {
				this.close(label);
				run?.();
			});
			element.append(button);
		};
		if (action) addButton(action, callback);
		if (withDismiss) addButton(_('Dismiss'), onDismiss);
		return element;
	}
}
