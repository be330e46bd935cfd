/** Short notices at the bottom of the page. They wait for each other, and one with the same text is the same. */

import { app } from '../../core/app';
import { _ } from '../../core/translate';

export interface Snackbar {
	label: string;
	/** The text of a button that runs `callback`. */
	action?: string;
	callback?: () => void;
	/** Milliseconds on the screen; -1 for until it is closed. */
	timeout?: number;
	withDismiss?: boolean;
	onDismiss?: () => void;
}

const USUAL_TIMEOUT = 6000;

export class Snackbars {
	/** The first one shows. */
	private _queue: Snackbar[] = [];
	private _element?: HTMLElement;
	private _timer?: number;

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

	private _showFirst(): void {
		app.timerRegistry.clearTimeout(this._timer);
		this._element?.remove();
		this._element = undefined;
		const snackbar = this._queue[0];
		if (!snackbar) return;
		const { label, action, callback, timeout = USUAL_TIMEOUT, withDismiss, onDismiss } = snackbar;
		const element = document.createElement('div');
		element.className = 'vexa-snackbar';
		element.role = 'status';
		element.append(label);
		// A click here leaves the keyboard to the document.
		element.addEventListener('mousedown', (event) => event.preventDefault());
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
		document.body.append(element);
		this._element = element;
		if (timeout >= 0) {
			this._timer = app.timerRegistry.setTimeout('snackbar', () => this.close(label), timeout);
		}
	}
}
