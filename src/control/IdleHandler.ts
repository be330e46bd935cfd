/**
 * Notices that the user has left, dims the page, and spares the server then; `app.idleHandler`. Any key or move of the
 * pointer brings the page back as it was, and a letter is typed at once.
 */

import { RenderManager } from '../app/tiles/RenderManager';
import { app } from '../core/app';
import { RequestTracker } from '../core/RequestTracker';
import { _ } from '../core/translate';
import { closeBlockingModal, openBlockingModal } from '../dom/modal';
import { isTextField } from '../dom/textFields';
import type { DocumentView } from '../map/DocumentView';
import { commandValuesRequest, userActive, userInactive } from '../protocol/input';

export class IdleHandler {
	map?: DocumentView;
	/** While it is false, the connection sends only what begins a session, and what `leavesAtRest` in `Socket.ts` names. */
	_active = true;
	/** The server has put the document away until somebody comes back to it. */
	_documentIdle = false;
	/** The server is being renewed: until it is back, the page neither goes to rest nor wakes. */
	_serverRecycling = false;

	private _lastActivity = Date.now();
	private _inactivityTimer?: number;
	private _outOfFocusTimer?: number;
	private _dimming?: HTMLDialogElement;

	/** Whatever people do on the page keeps it awake. */
	watch(map: DocumentView): void {
		this.map = map;
		const options = { signal: map.signal, capture: true, passive: true };
		// Text that is dictated comes without a key, and what is dragged here from elsewhere without a press.
		for (const type of ['pointermove', 'pointerdown', 'wheel', 'beforeinput', 'drop']) {
			document.addEventListener(type, () => this.notifyActive(), options);
		}
		document.addEventListener('keydown', (event) => this._onKey(event), { ...options, passive: false });
	}

	/** Letters go on to the document. Other keys only wake the page: nobody means to delete something by that. */
	private _onKey(event: KeyboardEvent): void {
		const onlyWakes = this._dimming && !event.isComposing && !writes(event);
		this.notifyActive();
		if (!onlyWakes) return;
		event.preventDefault();
		event.stopPropagation();
	}

	/** The user did something. */
	notifyActive(): void {
		this._lastActivity = Date.now();
		this._stopOutOfFocusTimer();
		if (window.ThisIsTheAndroidApp) window.postMobileMessage?.('LIGHT_SCREEN');
		if (this._active) return;
		if (this._documentIdle && !this._serverRecycling) {
			this._documentIdle = false;
			this.map?.fire('postMessage', { msgId: 'User_Active' });
		}
		this._activate();
	}

	/** Seconds. */
	getElapsedFromActivity(): number {
		return (Date.now() - this._lastActivity) / 1000;
	}

	/** The page or the document is ready for work again. One that was put away waits for real input. */
	_activate(): void {
		app.console.debug('IdleHandler: _activate()');
		if (this._documentIdle || this._serverRecycling) return;
		this._startInactivityTimer();
		this._stopOutOfFocusTimer();
		if (this._active) return;
		this._active = true;
		this._brighten();
		// A session that still begins brings all of it.
		if (app.socket.connected() && !app.socket.outbox.isHeld) this._catchUp();
		else app.socket.resumeSession();
	}

	/** The page has lost the focus. */
	_deactivate(): void {
		app.console.debug('IdleHandler: _deactivate()');
		// It may be in a dialog that has a frame of its own.
		if (!this._active || this._serverRecycling || !this.map?._docLoaded || document.hasFocus()) return;
		this.map.acceptPendingCellEdit();
		this._stopOutOfFocusTimer();
		this._outOfFocusTimer = app.timerRegistry.setTimeout(
			'outOfFocus',
			() => this._dim(),
			this.map.options.outOfFocusTimeoutSecs * 1000,
		);
	}

	/** The server has put the document to rest. Nobody but the user opens it again. */
	onDocumentIdle(): void {
		this._documentIdle = !this._active;
	}

	// --- The way out

	private _startInactivityTimer(): void {
		app.timerRegistry.clearTimeout(this._inactivityTimer);
		if (!this.map?._docLoaded || this._serverRecycling) return;
		const rest = this.map.options.idleTimeoutSecs - this.getElapsedFromActivity();
		const onRest = () => {
			if (this.getElapsedFromActivity() >= this.map!.options.idleTimeoutSecs) this._dim();
			else this._startInactivityTimer();
		};
		this._inactivityTimer = app.timerRegistry.setTimeout('inactivity', onRest, rest * 1000);
	}

	private _stopOutOfFocusTimer(): void {
		app.timerRegistry.clearTimeout(this._outOfFocusTimer);
		this._outOfFocusTimer = undefined;
	}

	private _dim(): void {
		const map = this.map!;
		if (!this._active || map.options.alwaysActive) return;
		if (map.slideShow?.fullscreen || map.slideShowPresenter?._checkAlreadyPresenting()) {
			// Who watches a show touches nothing.
			this.notifyActive();
			this._startInactivityTimer();
			return;
		}
		app.console.debug('IdleHandler: _dim()');
		map.fire('closealldialogs');
		map.fire('postMessage', { msgId: 'User_Idle' });
		if (app.socket.connected()) app.socket.sendMessage(userInactive);
		this._active = false;
		RenderManager.clearPreFetch();
		if (map.wopi.DisableInactiveMessages) return;
		this._dimming = openBlockingModal(app.idleHandlerId);
		this._dimming.textContent = window.mode.isDesktop()
			? _('Idle document - please click to reload and resume editing')
			: _('Idle document - please tap to reload and resume editing');
	}

	// --- The way back

	private _brighten(): void {
		if (this._dimming) closeBlockingModal(this._dimming);
		this._dimming = undefined;
		if (document.hasFocus() && !isTextField(document.activeElement)) this.map?.focus();
	}

	/** What was asked for meanwhile went nowhere. */
	private _catchUp(): void {
		app.socket.sendMessage(userActive);
		RequestTracker.forgetEverywhere();
		RenderManager.askAgain();
		this.map?.uiManager.pushThemeToCore();
		app.socket.sendMessage(commandValuesRequest.write({ command: '.vyx:ViewAnnotations' }));
	}
}

/** Names of keys that write nothing have more than one letter. Under these three, input methods do their work. */
function writes({ key }: KeyboardEvent): boolean {
	return !/^\w{2,}$/.test(key) || ['Dead', 'Process', 'Unidentified'].includes(key);
}
