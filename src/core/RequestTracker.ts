/**
 * The requests that were sent to the server and have no answer yet, so that nothing is asked for twice. Each
 * asks for one thing or several, named by keys. Limited ones wait for their turn; what is out for too long is
 * given up and can be asked for again.
 */

import { app } from './app';

export interface TrackerOptions<Key, Data> {
	/** How many limited requests may be out at once. */
	limit?: number;
	/** Milliseconds after which a request is late; without it none ever is. */
	timeout?: number;
	/** Hears of the requests that were given up because they were late. */
	expired?(requests: TrackedRequest<Key, Data>[]): void;
}

export interface TrackedRequest<Key, Data> {
	readonly id: number;
	/** What hasn't been answered yet. */
	readonly keys: Set<Key>;
	readonly data?: Data;
	/** By the page's monotonic clock, in milliseconds. */
	readonly sent: number;
	readonly limited: boolean;
}

export interface RequestOptions<Data> {
	/** Counts against the tracker's limit, and waits while that is reached. */
	limited?: boolean;
	/** Asked right before sending: what waited may have gone out of sight. */
	needed?(): boolean;
	data?: Data;
}

interface Waiting<Data> {
	send(): void;
	options: RequestOptions<Data>;
}

/** The trackers that have a request out. */
const busy = new Set<{ forgetAll(): void }>();

export class RequestTracker<Key = string, Data = unknown> {
	private _nextId = 1;
	/** By id, oldest first. */
	private readonly _requests = new Map<number, TrackedRequest<Key, Data>>();
	/** The one request that each key that is out belongs to: the latest that asked for it. */
	private readonly _owners = new Map<Key, TrackedRequest<Key, Data>>();
	/** Limited requests over the limit, oldest first. */
	private readonly _waiting = new Map<Key, Waiting<Data>>();
	private _limitedCount = 0;
	private _timer?: number;

	constructor(private readonly _options: TrackerOptions<Key, Data> = {}) {}

	static anyOut(): boolean {
		return busy.size > 0;
	}

	/** The connection is gone, and all answers with it. */
	static forgetEverywhere(): void {
		for (const tracker of [...busy]) tracker.forgetAll();
	}

	/** Asks for one key, unless it is out already. */
	request(key: Key, send: () => void, options: RequestOptions<Data> = {}): void {
		if (this.isOut(key)) return;
		if (!options.limited) this._waiting.delete(key);
		else if (this._waiting.has(key)) return;
		else if (!this._hasRoom()) {
			this._waiting.set(key, { send, options });
			return;
		}
		this._send(key, send, options);
	}

	/** Asks for all the keys in one request, also for those that are out. `send` gets its id. */
	requestKeys(keys: Iterable<Key>, data: Data | undefined, send: (id: number) => void): number {
		const { id } = this._record(keys, data, false);
		send(id);
		// It may have taken the last key from a limited request.
		this._sendWaiting();
		return id;
	}

	answered(key: Key): void {
		if (!this.isOut(key)) return;
		this._release(key);
		this._sendWaiting();
	}

	/** Closes a request whose answer names its id. */
	takeRequest(id: number): TrackedRequest<Key, Data> | undefined {
		const request = this._requests.get(id);
		if (request) this._close([request]);
		return request;
	}

	/** The key is no longer wanted, whether it is out or waits. */
	forget(key: Key): void {
		this._waiting.delete(key);
		this.answered(key);
	}

	forgetWhere(accepts: (request: TrackedRequest<Key, Data>) => boolean): void {
		this._close(this.requests().filter(accepts));
	}

	/** Sends nothing that waited. */
	forgetAll(): void {
		this._waiting.clear();
		for (const request of this.requests()) this._remove(request);
	}

	/** Gives up what is late, without a word to the owner; tells whether there was any. */
	dropLate(): boolean {
		return this._takeLate().length > 0;
	}

	/** Gives up what is late and tells the owner. */
	expire(): void {
		const late = this._takeLate();
		if (late.length > 0) this._options.expired?.(late);
	}

	isOut(key: Key): boolean {
		return this._owners.has(key);
	}
	get requestCount(): number {
		return this._requests.size;
	}
	/** Every request that is out has a smaller id. */
	get nextRequestId(): number {
		return this._nextId;
	}
	/** Oldest first. */
	requests(): TrackedRequest<Key, Data>[] {
		return [...this._requests.values()];
	}
	outKeys(): Key[] {
		return [...this._owners.keys()];
	}

	private _hasRoom(): boolean {
		return this._limitedCount < (this._options.limit ?? Infinity);
	}

	private _send(key: Key, send: () => void, { needed, data, limited }: RequestOptions<Data>): void {
		if (needed && !needed()) return;
		// First: the answer may come while the message is being sent.
		this._record([key], data, limited === true);
		send();
	}

	private _sendWaiting(): void {
		while (this._hasRoom()) {
			const [oldest] = this._waiting;
			if (!oldest) return;
			const [key, { send, options }] = oldest;
			this._waiting.delete(key);
			this._send(key, send, options);
		}
	}

	private _record(keys: Iterable<Key>, data: Data | undefined, limited: boolean): TrackedRequest<Key, Data> {
		const request = { id: this._nextId++, keys: new Set(keys), data, sent: performance.now(), limited };
		this._requests.set(request.id, request);
		if (limited) this._limitedCount++;
		for (const key of request.keys) {
			this._release(key);
			this._owners.set(key, request);
		}
		busy.add(this);
		this._startTimer();
		return request;
	}

	/** Takes the key from its request, which ends with its last one. */
	private _release(key: Key): void {
		const owner = this._owners.get(key);
		if (!owner) return;
		this._owners.delete(key);
		owner.keys.delete(key);
		if (owner.keys.size === 0) this._remove(owner);
	}

	private _remove(request: TrackedRequest<Key, Data>): void {
		if (!this._requests.delete(request.id)) return;
		for (const key of request.keys) this._owners.delete(key);
		if (request.limited) this._limitedCount--;
		if (this._requests.size > 0) return;
		busy.delete(this);
		app.timerRegistry.clearTimeout(this._timer);
		this._timer = undefined;
	}

	private _close(requests: TrackedRequest<Key, Data>[]): void {
		for (const request of requests) this._remove(request);
		this._sendWaiting();
	}

	private _takeLate(): TrackedRequest<Key, Data>[] {
		const { timeout = Infinity } = this._options;
		const now = performance.now();
		const late = this.requests().filter(({ sent }) => now - sent >= timeout);
		this._close(late);
		return late;
	}

	private _startTimer(): void {
		const { timeout } = this._options;
		const [oldest] = this._requests.values();
		if (timeout === undefined || this._timer !== undefined || !oldest) return;
		const wait = Math.max(0, oldest.sent + timeout - performance.now()) + 1;
		this._timer = app.timerRegistry.setTimeout(
			'late requests',
			() => {
				this._timer = undefined;
				this.expire();
				this._startTimer();
			},
			wait,
		);
	}
}
