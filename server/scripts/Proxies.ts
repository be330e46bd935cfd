/**
 * How scripts reach the page of the view for which they run: by proxies, which the page has named. What runs ends with the
 * view. When the page comes back after a cut, it is asked again, and who listens goes on.
 */

import { proxyCall } from '../../src/protocol/extensions';
import type { View } from '../View';
import { Turns } from './Turns';

/** What extensions can listen to. */
export const documentEvents = ['selectionChanged', 'modified'] as const;
type DocumentEvent = (typeof documentEvents)[number];

/** More than a page has under way when its connection is cut. */
const MOST_RESULTS = 50;

let lastCallId = 0;

export class Proxies {
	private readonly listeners = new Map<string, DocumentEvent>();
	private readonly waiting = new Map<string, { question: string; resolve: (value: unknown) => void }>();
	/** By the ids of the calls, the oldest first; empty while they run. */
	readonly results = new Map<string, string>();
	private connection = new AbortController();
	private place?: string;
	/** By the ids of the extensions: none can keep another one waiting. */
	private readonly turns = new Map<string, Turns>();

	constructor(private readonly view: View) {}

	get signal(): AbortSignal {
		return this.connection.signal;
	}

	tell(proxyId: string, method: string, args: unknown[]): void {
		this.view.client.send(proxyCall.write({ proxyId, method, args }));
	}

	ask(proxyId: string, method: string, args: unknown[]): Promise<unknown> {
		const callId = String(++lastCallId);
		const question = proxyCall.write({ proxyId, method, args, callId });
		this.view.client.send(question);
		return new Promise((resolve) => {
			this.waiting.set(callId, { question, resolve });
		});
	}

	/** The question or its answer may have been lost with the connection. The page asks nobody twice. */
	askAgain(): void {
		for (const { question } of this.waiting.values()) this.view.client.send(question);
	}

	answer(callId: string, value: unknown): void {
		this.waiting.get(callId)?.resolve(value);
		this.waiting.delete(callId);
	}

	listen(proxyId: string, event: DocumentEvent): void {
		this.listeners.set(proxyId, event);
		this.place = this.placeNow;
	}

	unlisten(proxyId: string): void {
		this.listeners.delete(proxyId);
	}

	/** The view has just been told how things stand. */
	tellListeners(isModified: boolean): void {
		if (!this.listeners.size) return;
		const { place, placeNow } = this;
		this.place = placeNow;
		const happened = { modified: isModified, selectionChanged: place !== placeNow };
		for (const [proxyId, event] of this.listeners) if (happened[event]) this.tell(proxyId, event, []);
	}

	/** Where the person is, and what is selected there. */
	private get placeNow(): string {
		const { part, selection, caret, caretInText = caret, objects, cells } = this.view.told;
		return [part, selection, caretInText, objects, cells].join('|');
	}

	keepResult(callId: string, line: string): void {
		this.results.set(callId, line);
		if (this.results.size <= MOST_RESULTS) return;
		// What still runs must not run twice.
		const [oldest] = [...this.results].find(([, known]) => known)!;
		this.results.delete(oldest);
	}

	turnsOf(extensionId: string): Turns {
		const turns = this.turns.get(extensionId) ?? new Turns();
		this.turns.set(extensionId, turns);
		return turns;
	}

	endRuns(): void {
		this.connection.abort();
		this.connection = new AbortController();
		this.waiting.clear();
	}
}
