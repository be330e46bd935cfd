/**
 * Keeps the page signed in at the server while it edits a local copy of a remote document, so that the other
 * users see this one. After a drop it tries again with growing waits, and says that the page is offline.
 */

import { app } from '../../core/app';
import { _ } from '../../core/translate';
import type { DocumentView } from '../../map/DocumentView';
import type { CollabClient } from '../nativeShell';
import { messageOf, serverOf } from './bridge';

const FIRST_DELAY = 2000;
const LONGEST_DELAY = 60_000;
const SLEEP_CHECK_PERIOD = 10_000;

/** Milliseconds to the next try; `last` is 0 when all was well. */
export function _druvNextRetryDelay(last: number): number {
	return Math.min(LONGEST_DELAY, last * 2 || FIRST_DELAY);
}

export class CollabConnection {
	/** The sign-in that runs. */
	_druvSigningIn?: Promise<unknown>;
	private _druvReconnectDelay = 0;
	private _druvReconnectTimer?: number;
	/** The user has closed the notice since the last sign-in. */
	private _druvOfflineNoticeDismissed = false;

	constructor(
		private readonly _map: DocumentView,
		private readonly _collab: CollabClient,
		private readonly _onSignedIn: () => void,
	) {
		_collab.onDisconnect = () => this._druvReconnect();
		const { signal } = _map;
		const onOffline = () => {
			if (window._druvRemoteInfo) _collab.dropSilentConnection();
		};
		window.addEventListener('offline', onOffline, { signal });
		window.addEventListener('online', () => this._druvReconnectNow(), { signal });
		const checkForSleep = () => _collab.checkForSleep();
		const check = app.timerRegistry.setInterval('collab-sleep-check', checkForSleep, SLEEP_CHECK_PERIOD);
		signal.addEventListener('abort', () => {
			app.timerRegistry.clearInterval(check);
			this._stopWaiting();
		});
	}

	/** Signs in, if there is a need. */
	_druvReconnect(): void {
		this._stopWaiting();
		const { _collab: collab } = this;
		const remote = window._druvRemoteInfo;
		if (!remote || collab.left || collab.switchedToServer) return;
		// A connection whose sign-in failed may still be closing, so only the sign-in counts.
		if (collab.signedIn || this._druvSigningIn) return;
		this._druvSigningIn = collab.connect(remote.wopiSrc, remote.accessToken, serverOf(remote));
		this._druvSigningIn.then(
			() => this._onSuccess(),
			(failure) => this._onFailure(failure),
		);
	}

	/** Ends the wait for the next try. Nothing happens while none waits. */
	_druvReconnectNow(): void {
		if (this._druvReconnectTimer === undefined) return;
		this._druvReconnectDelay = 0;
		this._druvReconnect();
	}

	private _onSuccess(): void {
		this._druvSigningIn = undefined;
		this._druvReconnectDelay = 0;
		this._druvOfflineNoticeDismissed = false;
		this._map.uiManager.closeSnackbarWithLabel(offlineText);
		if (this._map.isEditMode()) this._map.editingTogether.tellOfEditing();
		this._collab.resendRequests();
		this._onSignedIn();
	}

	private _onFailure(failure: unknown): void {
		this._druvSigningIn = undefined;
		app.console.log(`DRUV: collab reconnect failed: ${messageOf(failure)}`);
		this._druvReconnectDelay = _druvNextRetryDelay(this._druvReconnectDelay);
		this._druvReconnectTimer = app.timerRegistry.setTimeout(
			'collab-reconnect',
			() => this._druvReconnect(),
			this._druvReconnectDelay,
		);
		this._druvShowOfflineNotice();
	}

	private _stopWaiting(): void {
		app.timerRegistry.clearTimeout(this._druvReconnectTimer);
		this._druvReconnectTimer = undefined;
	}

	private _druvShowOfflineNotice(): void {
		const { uiManager } = this._map;
		if (this._druvOfflineNoticeDismissed || uiManager.hasSnackbar(offlineText)) return;
		const reconnect = () => this._druvReconnectNow();
		const onDismiss = () => {
			this._druvOfflineNoticeDismissed = true;
		};
		uiManager.showSnackbar(offlineText, _('Reconnect'), reconnect, -1, false, true, false, onDismiss);
	}
}

const offlineText = _('Not connected. Your changes are kept on this computer.');
