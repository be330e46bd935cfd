/** The way back to the server after the connection was lost: when it is tried, and when the page says that it is. */

import { app } from '../../core/app';
import { _ } from '../../core/translate';
import { RenderManager } from '../tiles/RenderManager';
import type { Socket } from './Socket';

/** Milliseconds before the first attempt to connect again. The next waits are half as long again: most drops are short. */
const FIRST_WAIT = 100;
const LONGEST_WAIT = 5000;
const LONGEST_ATTEMPT = 10_000;
/** Milliseconds for which people may type without a connection before the page says so. */
const LONGEST_UNSAID = 2000;
/** Milliseconds until the page says so where nothing gets lost, and letters show: a new server is back by then. */
const LONGEST_AHEAD = 10_000;

export class Reconnection {
	/** Somebody is back at a page that had lost its connection while it rested. */
	isResumed = false;
	private timer?: number;
	/** Runs out when it takes so long that the page says it. */
	private lossTimer?: number;
	/** The wait before the latest attempt; 0 while all is well. */
	private wait = 0;

	constructor(private readonly socket: Socket) {
		const { signal } = socket._map;
		window.addEventListener('online', () => this.tryNow(), { signal });
		// Timers of a page in the background may be a minute late.
		document.addEventListener('visibilitychange', () => !document.hidden && this.tryNow(), { signal });
	}

	/** Tries again and again until the server is back. */
	begin(): void {
		if (app.idleHandler._active) this.sayIfItLasts();
		this.wait = Math.min(LONGEST_WAIT, this.wait * 1.5 || FIRST_WAIT);
		this.stopWaiting();
		this.timer = app.timerRegistry.setTimeout('reconnect', () => this.tryNow(), this.wait);
	}

	/** The user is back. What they type waits for the next connection. */
	resume(): void {
		this.wait ||= FIRST_WAIT;
		this.isResumed = true;
		// One attempt at a time.
		if (!this.socket._connection) this.attempt();
		this.sayIfItLasts();
	}

	/** Ends the wait for the next attempt. Nothing happens while all is well. */
	private tryNow(): void {
		if (this.timer !== undefined) this.attempt();
	}

	private attempt(): void {
		this.stopWaiting();
		if (window.indirectSocket && !window.migrating) {
			void this.socket.handover
				.findRoute()
				.then(() => this.wait && !this.socket._connection && this.connect());
		} else this.connect();
	}

	private connect(): void {
		this.socket.connect();
		// A native app's connection was open, and its session has begun.
		if (this.socket.connected()) return;
		// A server that is out of reach may leave the attempt hanging for minutes.
		this.timer = app.timerRegistry.setTimeout('reconnect', () => this.socket.reconnect(), LONGEST_ATTEMPT);
	}

	stopWaiting(): void {
		app.timerRegistry.clearTimeout(this.timer);
		this.timer = undefined;
	}

	/** The page goes on as before. */
	end(): void {
		if (!this.wait) return;
		this.wait = 0;
		this.isResumed = false;
		app.timerRegistry.clearTimeout(this.lossTimer);
		this.lossTimer = undefined;
		this.socket._map.fire('unblockUI');
	}

	/** Most drops heal before anybody notices them. */
	private sayIfItLasts(): void {
		if (this.lossTimer !== undefined) return;
		const isKept = this.socket._serverRun !== undefined && RenderManager.drawsFromPrimitives();
		const delay = isKept ? LONGEST_AHEAD : LONGEST_UNSAID;
		const onDelay = () => {
			this.lossTimer = undefined;
			if (!this.wait) return;
			const message = _('The server has been disconnected. Reconnecting...');
			this.socket._map.fire('blockUI', { message });
		};
		this.lossTimer = app.timerRegistry.setTimeout('connectionlost', onDelay, delay);
	}
}
