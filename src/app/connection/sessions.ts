/**
 * The sessions of a page: opening the document, and taking it up again after the connection was lost. A
 * document that is open stays on the screen meanwhile. What is typed waits for it. After some seconds the page takes no input.
 */

import { app } from '../../core/app';
import { RequestTracker } from '../../core/RequestTracker';
import { _ } from '../../core/translate';
import { isAboutWindow } from '../../protocol/dialogs/windows';
import { userInactive } from '../../protocol/input';
import { type DocumentStatus, load } from '../../protocol/session';
import { browserSettingUpdate } from '../../protocol/settings';
import { errorMessages } from '../errorMessages';
import { showLastingNotice } from '../lastingNotice';
import { RenderManager } from '../tiles/RenderManager';
import type { MessageRecord } from './Inbox';
import { placeable } from './placeable';
import type { Socket } from './Socket';

/** Closes a connection that the client gives up: the page isn't left, and will be back. */
export const GIVEN_UP = 4000;

export const sessions = {
	/** The connection is open. The server says nothing before it knows the document. */
	_beginSession(this: Socket): void {
		this.reconnection.stopWaiting();
		this._map._fatal = false;
		this._opening = true;
		// What was asked for while there was no connection went nowhere.
		RequestTracker.forgetEverywhere();
		this.inbox.forget();
		const layer = this._map._docLayer;
		this.outbox.begin(layer !== undefined);
		if (layer) {
			this._reconnecting = true;
			// The server may have forgotten this view, and deal the views' ids anew.
			layer.removeAllViews();
			layer._resetClientVisArea();
			layer._resetCanonicalIdStatus();
			layer._resetViewId();
			layer._resetDocumentInfo();
			layer._forgetToolbarCommandsRequests();
		} else {
			// Nothing is kept of a session that ended before the document was open.
			this._map.fire('viewreplaced');
		}
		const { prefs } = window;
		const { options: mapOptions, uiManager } = this._map;
		const { doc: url, timestamp } = mapOptions;
		const options: Record<string, string> = { pageid: this._pageId };
		if (layer && this._windowNews) options.windows = String(this._windowNews);
		// The server translates what it says to the user.
		if (window.langParam) options.lang = window.langParam;
		if (timestamp) options.timestamp = timestamp;
		const [darkTheme, darkBackground] = [prefs.getBoolean('darkTheme'), uiManager.isBackgroundDark()];
		if (darkTheme) options.theme = 'dark';
		if (darkBackground) options.background = 'dark';
		uiManager.rememberThemeSentWithLoad(darkTheme, darkBackground);
		this.sendMessage(load.write({ url, options }));
		prefs.startSending((update) => this._connection?.send(browserSettingUpdate.write(update)));
		this.silenceWatch.begin();
	},

	/** The document is open, or its state has changed. */
	_onStatus(this: Socket, status: DocumentStatus, textMsg: string): void {
		const map = this._map;
		if (!map._docLayer && !this._makeLayer(status, textMsg)) return;
		// Later ones only tell of changes.
		if (this._opening) {
			app.idleHandler._serverRecycling = false;
			this._takeUpInput(status);
		}
		try {
			map._docLayer._onStatusMsg(status, textMsg);
			map.fire('docloaded', { status: true });
			if (this._reconnecting) this._resume(status);
		} finally {
			this._opening = false;
			this.reconnection.end();
		}
	},

	_takeUpInput(this: Socket, { type, reattached, received, run }: DocumentStatus): void {
		if (!reattached) this._windowNews = 0;
		this._isServerNew = run !== this._serverRun;
		this._serverRun = run;
		this._isPlaceKept = reattached === true;
		this.outbox.expectStoring(run !== undefined);
		const canPlace = this._isServerNew ? placeable(type === 'spreadsheet') : undefined;
		const isMissing = reattached ? this.outbox.takeUp(received, canPlace) : this._beginAnew(received);
		if (isMissing) this._warnOfMissingInput();
	},

	/** Who has come back to a resting page began to write without a connection; nobody else goes on in a new view. */
	_beginAnew(this: Socket, received?: number): boolean {
		return this.outbox.beginAnew(this.reconnection.isResumed, received);
	},

	_onServerMessage(this: Socket, record: MessageRecord): void {
		if (isAboutWindow(record.textMsg)) {
			this._windowNews++;
			// A server that asks something before it opens the document has no view of this page any more.
			if (this.outbox.isHeld && this._beginAnew()) this._warnOfMissingInput();
		}
		this._onMessage(record);
	},

	/** The new session stands: the view is brought back to where it was. */
	_resume(this: Socket, { viewid, reattached }: DocumentStatus): void {
		const map = this._map;
		RenderManager.refreshTilesInBackground();
		RenderManager.update();
		// What hasn't left yet goes out again, with other numbers.
		if (!reattached) RenderManager.inputDropped();
		if (!reattached || this._isServerNew) {
			if (map._textInput.hasAccessibilitySupport()) map.screenReading.tellServer(true);
			app.setFollowingUser(viewid);
			map.fire('viewreplaced');
		}
		if (!reattached) this._restoreCaret();
		this._reconnecting = false;
		// The server takes a page that connects for one that is used.
		if (!app.idleHandler._active) this.sendMessage(userInactive);
		map.fire('statusindicator', { statusType: 'reconnected' });
	},

	/** The server's new view has nothing selected and its caret at the document's start. */
	_restoreCaret(this: Socket): void {
		const layer = this._map._docLayer;
		layer._clearSelections();
		if (!layer._returnToCaret(this.reconnection.isResumed)) {
			if (this.outbox.forgetUnsent()) this._warnOfMissingInput();
			return;
		}
		// Until the answer the view follows nobody, or it would jump to the start and back.
		app.setFollowingOff();
		this._caretClick = app.file.inputSequence;
		this.outbox.sendUnsent((message) => this.sendMessage(message));
	},

	/** A caret report has been handled; `newest` is the newest input that the server has applied. */
	_onInputAnswered(this: Socket, newest: number): void {
		this.outbox.applied(newest);
		this._map.fire('inputanswered', { inputSequence: newest });
		if (newest >= (this._caretClick ?? Infinity)) {
			this._caretClick = undefined;
			app.setFollowingUser(this._map._docLayer._viewId as number);
		}
	},

	_onClose(this: Socket): void {
		// What the server said last counts: it may name the last input.
		this.inbox.handleAll();
		this._connection = undefined;
		const isWanted = !this._map._fatal && !this._unloading && !app.idleHandler._documentIdle;
		if (isWanted) this.reconnect();
	},

	/** The connection is gone, or of no more use. */
	reconnect(this: Socket): void {
		RequestTracker.forgetEverywhere();
		this.reconnection.begin();
	},

	/** The way to the document has changed. */
	comeBackAnew(this: Socket): void {
		this._letGo(GIVEN_UP);
		this.reconnect();
	},

	/** The user is back at a page that has lost its connection. */
	resumeSession(this: Socket): void {
		if (this._map._fatal) return;
		this._map._docLayer?._noteReturn();
		this.reconnection.resume();
	},

	_warnOfMissingInput(this: Socket): void {
		RenderManager.inputDropped();
		showLastingNotice(
			_('The connection was lost while you were typing. Please check whether your last input is there.'),
		);
	},

	/** The server doesn't give the document. Asking again wouldn't change that, so this is the end. */
	_onLoadError(this: Socket, kind: string): void {
		// Who closes it takes in what is on its way.
		if (this.outbox.forget() && kind !== 'closedbyadmin') this._warnOfMissingInput();
		this._endForGood(loadErrors.get(kind) ?? _('The document could not be opened.'));
		this._map.fire('docloaded', { status: false });
	},

	_endForGood(this: Socket, message: string): void {
		const map = this._map;
		map._fatal = true;
		// Or it would soon say that the page is on its way back.
		this.reconnection.end();
		map.hideBusy();
		map.fire('blockUI', { message });
	},
};

const loadErrors = new Map<string, string>([
	['unauthorized', _('Your access to this document is missing or has expired. Please open it again.')],
	['storageunavailable', errorMessages.storageunavailable],
	['accessdenied', errorMessages.accessdenied],
	[
		'closedbyadmin',
		_('Your administrator has closed this document. Everything that you have written in it is kept.'),
	],
]);
