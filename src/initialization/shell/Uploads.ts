/**
 * Brings what the engine saves into a local copy to the integrator's storage: one upload after another, and
 * again after a while when one has failed for a reason that passes.
 */

import { app } from '../../core/app';
import { _ } from '../../core/translate';
import type { DocumentView } from '../../map/DocumentView';
import type { MapEvents } from '../../map/events';
import type { CollabClient, CollabFailure } from '../nativeShell';
import { _druvReadLocalDocument, messageOf } from './bridge';
import { _druvNextRetryDelay, CollabConnection } from './CollabConnection';

/** The storage has a version that this page has not seen. */
const CONFLICT = 409;
/** A new access token may help, waiting doesn't. */
const FORBIDDEN = 403;
/** Answers to a wrong request that may be another one the next time. */
const passingStatuses = [401, FORBIDDEN, 408, 410, 423, 429];

/** A save's upload has failed; `wasSwitching`: the document was to move to the server's editor after it. */
interface SaveFailure extends CollabFailure {
	wasSwitching?: boolean;
}

export class Uploads {
	private readonly _connection: CollabConnection;
	/** One has failed, and none has reached the storage since. */
	private _druvHasUploadToRetry = false;
	private _druvUploadRetryDelay = 0;
	private _druvUploadRetryTimer?: number;
	/** Those that run, or wait for the one before them. */
	private _druvUnfinishedUploads = 0;
	/** Saves whose bytes are on their way from the shell. */
	private _druvSavesBeingRead = 0;
	/** Never fails. */
	private _druvLatestUploadEnded: Promise<unknown> = Promise.resolve();
	/** The document is to close, once the storage has everything. */
	private _onStored?: () => void;

	constructor(
		private readonly _map: DocumentView,
		private readonly _collab: CollabClient,
	) {
		this._connection = new CollabConnection(_map, _collab, () => this._druvRetryUploadAtOnce());
		_collab.addNotificationListener(({ type, accepted }) => {
			if (type === 'access_token' && accepted) this._druvRetryUploadAtOnce();
		});
		_map.signal.addEventListener('abort', () => this._stopWaiting());
	}

	/** Closing the page now would lose work. */
	get isPending(): boolean {
		return this._druvHasUploadToRetry || this._druvUnfinishedUploads > 0 || this._druvSavesBeingRead > 0;
	}

	/** A save that fails leaves the document open: the app's copy goes with it. */
	saveAndClose(onStored: () => void): void {
		if (app.isReadOnly() && !this.isPending) {
			onStored();
			return;
		}
		this._onStored = onStored;
		this._map.save(false, true);
	}

	private _closeIfStored(): void {
		const onStored = this._onStored;
		if (!onStored || this.isPending) return;
		// This was the result of an earlier save.
		if (app.file.modified) {
			this._map.save(false, true);
			return;
		}
		this._onStored = undefined;
		onStored();
	}

	/** Starts when the one before it has ended: each names the version that the last one made. */
	_druvUpload(bytes: Uint8Array, force = false): Promise<unknown> {
		this._druvUnfinishedUploads++;
		const upload = this._druvLatestUploadEnded.then(() => this._run(bytes, force));
		this._druvLatestUploadEnded = upload.catch(() => {});
		return upload;
	}

	private async _run(bytes: Uint8Array, force: boolean): Promise<unknown> {
		let result: unknown;
		try {
			this._connection._druvReconnect();
			await this._connection._druvSigningIn;
			result = await this._collab.uploadFile(bytes, force);
		} catch (failure) {
			this._druvUnfinishedUploads--;
			if (force || isRefused(failure as CollabFailure)) this._forgetUploadToRetry();
			else this._planRetry(failure as CollabFailure);
			throw failure;
		}
		this._druvUnfinishedUploads--;
		this._forgetUploadToRetry();
		this._map._closeUploadFailedPrompt();
		return result;
	}

	private _planRetry({ status }: CollabFailure): void {
		this._druvHasUploadToRetry = true;
		this._stopWaiting();
		if (status === FORBIDDEN) return;
		this._druvUploadRetryDelay = _druvNextRetryDelay(this._druvUploadRetryDelay);
		this._druvUploadRetryTimer = app.timerRegistry.setTimeout(
			'collab-upload-retry',
			() => this._druvRetryUpload(),
			this._druvUploadRetryDelay,
		);
	}

	private _forgetUploadToRetry(): void {
		this._druvHasUploadToRetry = false;
		this._druvUploadRetryDelay = 0;
		this._stopWaiting();
	}

	private _stopWaiting(): void {
		app.timerRegistry.clearTimeout(this._druvUploadRetryTimer);
		this._druvUploadRetryTimer = undefined;
	}

	/** Never forced: about a version that this page has not seen the user decides. */
	async _druvRetryUpload(): Promise<void> {
		this._stopWaiting();
		if (!this._druvHasUploadToRetry || this._druvUnfinishedUploads) return;
		const { left, switchedToServer } = this._collab;
		if (!window._druvRemoteInfo || left || switchedToServer || !window.bridge) {
			this._forgetUploadToRetry();
			return;
		}
		try {
			const bytes = await _druvReadLocalDocument();
			if (this._druvUnfinishedUploads) return;
			if (bytes) await this._druvUpload(bytes);
			else this._forgetUploadToRetry();
		} catch (failure) {
			app.console.log(`DRUV: upload retry failed: ${messageOf(failure)}`);
			if ((failure as CollabFailure).status === CONFLICT) {
				this._map._showConflictOfUploadRetry(messageOf(failure));
			}
		}
	}

	_druvRetryUploadAtOnce(): void {
		this._druvUploadRetryDelay = 0;
		void this._druvRetryUpload();
	}

	/** `tag` says in the log whose save it is: "DRUV" the shell's, "WASM" that of the engine inside the page. */
	async _druvUploadOnSave(bytes: Uint8Array, tag: 'DRUV' | 'WASM', force = false): Promise<void> {
		app.console.log(`${tag}: uploading ${bytes.length} bytes`);
		this._map.fire('showbusy', { label: _('Saving...') });
		try {
			await this._druvUpload(bytes, force);
			app.console.log(`${tag}: upload completed`);
		} catch (failure) {
			app.console.error(`${tag}: upload failed: ${messageOf(failure)}`);
			// The page stays with the local copy, which alone has the changes.
			const wasSwitching = Boolean(window._switchToServerAfterSave);
			window._switchToServerAfterSave = false;
			throw Object.assign(failure as SaveFailure, { wasSwitching });
		} finally {
			this._map.fire('hidebusy');
		}
		if (!window._switchToServerAfterSave) return;
		window._switchToServerAfterSave = false;
		app.console.log(`${tag}: switching to server mode after save`);
		this._collab.sendMessage({ type: 'saved_and_switching' });
		window.switchToServerMode?.();
	}

	/** The engine has saved into the local copy, or failed to. The user reads "saved" when the storage has it. */
	async _onSaveResult(event: MapEvents['commandresult']): Promise<void> {
		const { commandName, success, result, isAutosave = false } = event;
		if (commandName !== '.vyx:Save') return;
		const { value } = (result ?? {}) as { value?: unknown };
		const isUnmodified = value === 'unmodified';
		if (!success && !isUnmodified) {
			this._tellOfFailure(isAutosave, String(value ?? ''));
			return;
		}
		// What the engine has saved before may still be missing in the storage.
		const isStored = isUnmodified && !this._druvHasUploadToRetry && !window._druvForceNextUpload;
		if (isStored || !window.bridge || !this._collab.isLocalEdit()) {
			this._tellOfSuccess(isAutosave);
			return;
		}
		const bytes = await this._readSavedDocument();
		if (!bytes) {
			const reason = _('The saved document could not be read.');
			this._tellOfFailure(isAutosave, reason, undefined, true);
			return;
		}
		const force = Boolean(window._druvForceNextUpload);
		window._druvForceNextUpload = false;
		try {
			await this._druvUploadOnSave(bytes, 'DRUV', force);
		} catch (failure) {
			this._tellOfFailedUpload(failure as SaveFailure, isAutosave);
			return;
		}
		this._tellOfSuccess(isAutosave);
	}

	private _tellOfSuccess(isAutosave: boolean): void {
		this._map._nativeSaveSucceeded(isAutosave);
		this._closeIfStored();
	}

	/** It will not close then, not even when the next save succeeds. Of autosaves the user knows nothing. */
	private _tellOfFailure(...[isAutosave, ...report]: Parameters<DocumentView['_nativeSaveFailed']>): void {
		if (!isAutosave) this._onStored = undefined;
		this._map._nativeSaveFailed(isAutosave, ...report);
	}

	private async _readSavedDocument(): Promise<Uint8Array | undefined> {
		this._druvSavesBeingRead++;
		try {
			return await _druvReadLocalDocument();
		} catch (failure) {
			app.console.error(`DRUV: reading the saved document failed: ${messageOf(failure)}`);
		} finally {
			this._druvSavesBeingRead--;
		}
	}

	/** Who wanted to go on in the server's editor waits for it, so an autosave that was to lead there tells too. */
	_tellOfFailedUpload(failure: SaveFailure, isAutosave: boolean): void {
		const wasSwitching = Boolean(failure.wasSwitching);
		const conflict = failure.status === CONFLICT ? { wasSwitching } : undefined;
		this._tellOfFailure(isAutosave && !wasSwitching, messageOf(failure), conflict, true);
	}
}

/** The server will not take this upload, however often it is tried. */
function isRefused({ status = 0, permanent }: CollabFailure): boolean {
	return permanent || (status >= 400 && status < 500 && !passingStatuses.includes(status));
}
