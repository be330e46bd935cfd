/**
 * The page's one connection to the document server; `app.socket`. The document view makes it, and
 * `loadDocument` of the view hands it the connection that the bootstrap opened early. Each session begins
 * with a load request; the first "status:" brings the document layer into being, which gets nearly every
 * message from then on.
 *
 * When the connection drops, what the user does waits for the next one (`Outbox.ts`). The page takes no more input
 * only when it stays away. What is shown is asked for anew in each session.
 */

import { app } from '../../core/app';
import { Class } from '../../core/Class';
import { addTopics, joinTopics } from '../../core/joinTopics';
import type { DocumentView } from '../../map/DocumentView';
import type { MapEvents } from '../../map/events';
import { writeSocketAddress } from '../../protocol/address';
import { importanceOf } from '../../protocol/delivery';
import { KEPT_PICTURES } from '../../protocol/dialogs/paintedWindows';
import { hasSecret, leadingWord } from '../../protocol/forms';
import { userActive, userInactive } from '../../protocol/input';
import { accessToken, PAGE_LEFT, type ServerIdentity } from '../../protocol/session';
import { RenderManager } from '../tiles/RenderManager';
import { accessTokens } from './accessToken';
import { documentLayer } from './documentLayer';
import { Handover } from './Handover';
import { HeldMessages } from './HeldMessages';
import { Inbox, type MessageRecord } from './Inbox';
import { MessageDelay } from './messageDelay';
import { rowOf } from './messageTable';
import { Outbox } from './Outbox';
import { Reconnection } from './Reconnection';
import { SilenceWatch } from './SilenceWatch';
import { sendWaitingInput } from './sendInput';
import { GIVEN_UP, sessions } from './sessions';
import { taskWorkers, type WorkerMessageHandler } from './taskWorkers';
import { tracing } from './tracing';

const topics = joinTopics(sessions, documentLayer, taskWorkers, accessTokens, tracing);
type Topics = typeof topics;

export interface Socket extends Topics {}

export class Socket extends Class {
	/** Milliseconds that a handover of the document to another server may take: more than servers give themselves. */
	static readonly MigrationTimeoutMs = 240_000;

	/** Who the server says it is. */
	RUZServer: ServerIdentity = { Version: '', Hash: '', Options: '' };
	/** Pictures of painted dialogs that are kept for later, by their hash. */
	readonly TunnelledDialogImageCacheSize = KEPT_PICTURES;
	/** The about dialog has the server log more. */
	threadLocalLoggingLevelToggle = false;
	/** The client's own work is being measured (tracing.ts). */
	traceEventRecordingToggle = false;
	/** Set in the console, it writes every message to the log. */
	protocolLogging = false;

	_connection?: WebSocket;
	/** From the load request to the end of the first status, everything is sent, whether the user is here or not. */
	_opening = false;

	/** The session replaces one that was lost. */
	_reconnecting = false;
	/** By this the server knows the page's view again. */
	readonly _pageId = randomWord();
	readonly outbox = new Outbox((message) => this._transmit(message));
	/** How many messages about windows have been handled in the server's view: it tells again what is missing. */
	_windowNews = 0;
	/** When the user last did anything that the server has heard of. */
	_lastDoing = 0;
	/** The number of the click that puts the caret back, until the server has answered it. */
	_caretClick?: number;

	readonly inbox = new Inbox(this);
	readonly reconnection: Reconnection;
	readonly silenceWatch = new SilenceWatch(this);
	readonly handover: Handover;
	/** The run of the server in which the session is, where that has a name. */
	_serverRun?: string;
	/** The view has come from a run before this one, if it was kept at all. */
	_isServerNew = false;
	/** The new view stands where the person was, with what was selected there. */
	_isPlaceKept = false;
	private readonly held = new HeldMessages(this);

	// --- Decode workers
	workers: Worker[] = [];
	workerMessageHandlers = new Map<string, WorkerMessageHandler>();
	workerErrorHandlers: ((error: unknown) => void)[] = [];

	private readonly _delay = new MessageDelay();
	_accessTokenExpireTimeout?: number;
	/** The page is going away: the end of the connection is no accident. */
	_unloading = false;

	static {
		addTopics(Socket, topics);
	}

	constructor(readonly _map: DocumentView) {
		super();
		this._takeOverWorkers(window.taskWorkers ?? []);
		this.reconnection = new Reconnection(this);
		this.handover = new Handover(this, Socket.MigrationTimeoutMs);
		const onStatus = ({ statusType }: MapEvents['statusindicator']) => {
			if (statusType === 'reconnected') this.held.sendAll();
		};
		_map.on('statusindicator', onStatus, _map.signal);
	}

	/** Begins a session on this connection; without one, or with one that has closed, on a new one. */
	connect(connection?: WebSocket): void {
		this.reconnection.stopWaiting();
		const shellConnection = window.socket instanceof WebSocket ? undefined : window.socket;
		this._letGo(GIVEN_UP, shellConnection);
		this._unloading = false;
		const usable = connection && connection.readyState <= WebSocket.OPEN;
		const current = usable ? connection : (shellConnection ?? new WebSocket(this._address()));
		this._connection = current;
		window.socket = current;
		current.binaryType = 'arraybuffer';
		current.onopen = () => this._beginSession();
		current.onmessage = ({ data }) =>
			this._delay.pass(() => {
				// Delayed beyond its session, an old answer would be taken for a new one.
				if (this._connection !== current) return;
				if (this.outbox.isAnswerDue) this.silenceWatch.begin();
				this.inbox.take(data);
			});
		current.onclose = () => this._onClose();
		if (current.readyState === WebSocket.OPEN) this._beginSession();
		this.resetTokenExpiryTimer();
	}

	/** For the debug panel: milliseconds that each message waits, in both directions. */
	enableMessageDelay(delay: number): void {
		this._delay.set(delay);
	}
	setMessageDelay(delay: number): void {
		this._delay.set(delay);
	}
	disableMessageDelay(): void {
		this._delay.set(undefined);
	}

	/** The page is going away; a close that follows is the orderly end. */
	setUnloading(): void {
		this._unloading = true;
	}

	connected(): boolean {
		return this._connection?.readyState === WebSocket.OPEN;
	}

	/** Whether anything gets lost if the page closes now. On a line that holds, what has left arrives all the same. */
	wouldLoseWork(): boolean {
		const isInterrupted = !this.connected() || this.outbox.isHeld;
		return !this.held.isEmpty || (isInterrupted && this.outbox.hasWork);
	}

	/** Ends the session for good; `connect` begins another. */
	close(): void {
		this.reconnection.stopWaiting();
		this._letGo(PAGE_LEFT);
	}

	/** As far as the browser knows. */
	get unsentBytes(): number {
		return this._connection?.bufferedAmount ?? 0;
	}

	/** A text becomes a text frame, a blob a binary one, in the order of the calls. */
	sendMessage(message: string | Blob): void {
		const importance = typeof message === 'string' ? importanceOf(message) : 'work';
		if (importance !== 'request') {
			sendWaitingInput();
			if (importance !== 'receipt') this._lastDoing = performance.now();
		}
		if (!app.idleHandler._active && !this._opening && !leavesAtRest(message)) return;
		this._logSocket('OUTGOING', message);
		const wasAnswerDue = this.outbox.isAnswerDue;
		this.outbox.send(RenderManager.asEngineHears(message));
		if (!wasAnswerDue && this.outbox.isAnswerDue) this.silenceWatch.begin();
		if (message === userActive) this.held.sendAll();
		RenderManager.inputSent(message);
	}

	/** For what comes at a moment of its own: it waits for the connection, and for the user to be there. */
	sendWhenHeard(message: string): void {
		this.held.send(message);
	}

	/** Handles one message now, before it returns. One about the document waits for the document's layer. */
	_onMessage(record: MessageRecord): void {
		const { textMsg, imgBytes, imgIndex, callback } = record;
		const payload = imgBytes?.subarray(imgIndex);
		const layer = this._map._docLayer;
		const row = rowOf(textMsg);
		if (row && !row.needsLayer) row.handle(layer, textMsg, payload, callback);
		else if (layer) layer._onMessage(textMsg, payload);
		else this.inbox.keepForLayer(record);
	}

	/** Tells whether there is a line. */
	_transmit(message: string | Blob): boolean {
		const { _connection: connection } = this;
		if (!this.connected()) return false;
		this._delay.pass(() => connection!.send(message));
		return true;
	}

	_logSocket(direction: 'INCOMING' | 'OUTGOING', message: string | Blob): void {
		if (!this.protocolLogging) return;
		// Without the debug panel, which has a switch for each direction, it means both.
		const { panel, logIncomingMessages, logOutgoingMessages } = this._map._debug;
		if (panel && !(direction === 'INCOMING' ? logIncomingMessages : logOutgoingMessages)) return;
		const isSecret = typeof message === 'string' && (hasSecret(message) || mayHavePassword(message));
		app.console.log(direction, isSecret ? `${leadingWord(message)} …` : message);
	}

	/**
	 * Nothing that the old connection still says is heard. By the code the server knows whether to keep the view. A native app
	 * has one connection for the page's whole life, which is taken again as it is.
	 */
	_letGo(code: number, lasting?: WebSocket): void {
		const old = this._connection;
		if (!old) return;
		old.onopen = old.onmessage = old.onclose = null;
		if (old !== lasting) old.close(code);
		this._connection = undefined;
		this.inbox.forget();
		this.silenceWatch.end();
	}

	_address(): string {
		const { server, doc: document, docParams: parameters } = this._map.options;
		const route = window.indirectSocket ? window.routeToken : undefined;
		return writeSocketAddress({ server: server + window.serviceRoot, document, parameters, route });
	}
}

/**
 * Also while nobody is at the page. What it takes in meanwhile is what they see when they come back, and press; and with
 * the host's token the server saves what others write.
 */
function leavesAtRest(message: string | Blob): boolean {
	if (typeof message !== 'string') return false;
	const isAboutActivity = message === userActive || message === userInactive;
	return isAboutActivity || importanceOf(message) === 'receipt' || message.startsWith(accessToken.prefix);
}

/** Only the server knows what the fields are for that it paints. Other windows show it. */
function mayHavePassword(message: string): boolean {
	if (/^(windowkey|textinput id=(?!0\b))/.test(message)) return true;
	if (!/^(dialogevent|jsdialog:)/.test(message)) return false;
	return message.includes('"password":true') || document.querySelector('input[type=password]') !== null;
}

function randomWord(): string {
	return Array.from(crypto.getRandomValues(new Uint32Array(4)), (part) => part.toString(36)).join('-');
}
