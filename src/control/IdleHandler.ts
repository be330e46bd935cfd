/**
 * Notices that the user has left, and spares the server then; `app.idleHandler`. For now everybody counts as
 * active all the time.
 */

import { app } from '../core/app';
import type { DocumentView } from '../map/DocumentView';
import { userActive } from '../protocol/input';

export class IdleHandler {
	map?: DocumentView;
	/** While it is false, the connection sends nothing but "useractive" and "userinactive". */
	_active = true;

	/** By the page's clock, in milliseconds. */
	private _lastActivity = performance.now();

	/** The user did something. */
	notifyActive(): void {
		this._lastActivity = performance.now();
		if (this._active || !app.socket.connected()) return;
		this._active = true;
		app.socket.sendMessage(userActive);
	}

	/** Seconds. */
	getElapsedFromActivity(): number {
		return (performance.now() - this._lastActivity) / 1000;
	}

	/** The page or the document is ready for work again. */
	_activate(): void {}

	/** The page has lost the focus. */
	_deactivate(): void {}
}
