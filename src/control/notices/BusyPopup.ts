/** The text that says what takes so long. It never flashes: short waits show nothing. */

import { app } from '../../core/app';

const DELAY = 700;
const LEAST_TIME = 500;

export class BusyPopup {
	private _element?: HTMLElement;
	private _shownAt = 0;
	private _openTimer?: number;
	private _closeTimer?: number;

	/**
	 * With the popup open, a new label replaces the old one at once and a pending close is called
	 * off. Before that, each call starts the delay again: calls at 0 and 600 ms open it at 1300.
	 */
	show(label: string): void {
		this._clearTimers();
		if (this._element) this._element.textContent = label;
		else this._openTimer = app.timerRegistry.setTimeout('busypopup-open', () => this._open(label), DELAY);
	}

	hide(): void {
		this._clearTimers();
		if (!this._element) return;
		// Shown at 1000 and hidden at 1200, it stays for another 300 ms. After the least time the
		// rest is zero or negative.
		const rest = this._shownAt + LEAST_TIME - performance.now();
		this._closeTimer = app.timerRegistry.setTimeout('busypopup-minimum', () => this._close(), rest);
	}

	private _open(label: string): void {
		this._element = document.createElement('div');
		this._element.id = 'busypopup';
		this._element.role = 'status';
		this._element.textContent = label;
		this._shownAt = performance.now();
		document.body.append(this._element);
	}

	private _close(): void {
		this._element?.remove();
		this._element = undefined;
	}

	private _clearTimers(): void {
		app.timerRegistry.clearTimeout(this._openTimer);
		app.timerRegistry.clearTimeout(this._closeTimer);
	}
}
