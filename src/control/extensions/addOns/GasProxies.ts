/**
 * What add-ons ask of the page while their functions run on the server: to keep something, to ask people, to fetch. Each run
 * has a proxy of its own. Whoever waits for an answer gets exactly one.
 */

import { app } from '../../../core/app';
import type { DocumentView } from '../../../map/DocumentView';
import type { MapEvents } from '../../../map/events';
import { proxyReturn } from '../../../protocol/extensions';
import { askInAlert } from './alerts';
import { failedFetch, fetchForAddOn } from './fetching';
import { cacheOf, userPropertiesOf } from './storage';

export interface GasRun {
	extensionId: string;
	/** The page of the add-on that has begun it. */
	frame?: Window;
	/** Nobody has: no question is shown, and nothing is fetched. */
	isUnasked?: boolean;
	/** Hears of each call. */
	onCall?(): void;
}

export type GasHandlers = Record<string, (...args: never[]) => unknown>;

export class GasProxies {
	private readonly runs = new Map<
		string,
		GasRun & {
			handlers: GasHandlers;
			/** By the ids of its questions; empty until there is one. */
			answers: Map<string, string>;
		}
	>();

	constructor(map: DocumentView) {
		map.on('proxycall', this.answer, this, map.signal);
	}

	/** `more` is what the run can ask for besides. */
	register(proxyId: string, run: GasRun, more: GasHandlers = {}): void {
		this.runs.set(proxyId, { ...run, handlers: { ...handlersFor(run), ...more }, answers: new Map() });
	}

	forget(proxyId: string): void {
		this.runs.delete(proxyId);
	}

	/** What isn't asked of an add-on's run concerns somebody else. */
	private async answer({ proxyId, method, args = [], callId }: MapEvents['proxycall']): Promise<void> {
		const run = this.runs.get(proxyId);
		if (!run) return;
		run.onCall?.();
		if (callId && run.answers.has(callId)) {
			// The server asks again after a cut.
			const known = run.answers.get(callId);
			if (known) app.socket.sendMessage(known);
			return;
		}
		if (callId) run.answers.set(callId, '');
		let value: unknown;
		try {
			const handler = Object.hasOwn(run.handlers, method) ? run.handlers[method] : undefined;
			value = await handler?.(...(args as never[]));
		} catch (error) {
			app.console.warn(`extension ${run.extensionId}: proxy method ${method} threw:`, error);
		}
		if (!callId) return;
		const line = proxyReturn.write({ callId, value });
		run.answers.set(callId, line);
		app.socket.sendMessage(line);
	}
}

function handlersFor({ extensionId, frame, isUnasked }: GasRun): GasHandlers {
	return {
		...userPropertiesOf(extensionId),
		...cacheOf(extensionId),
		translate() {
			throw new Error('LanguageApp.translate is not supported in the VEXA Apps Script wrapper');
		},
		alert: (title: unknown, prompt: unknown, buttons: unknown) =>
			isUnasked ? 'CLOSE' : askInAlert(String(title), String(prompt), String(buttons)),
		urlFetch: (...args: unknown[]) =>
			isUnasked ? failedFetch('Nobody has asked for it yet') : fetchForAddOn(args, frame),
	};
}
