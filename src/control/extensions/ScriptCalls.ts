/**
 * Runs scripts of extensions on the server, each call with one result. All of the page's calls go through here, so that none
 * gets another one's answer.
 */

import { app } from '../../core/app';
import { _ } from '../../core/translate';
import type { DocumentView } from '../../map/DocumentView';
import type { MapEvents } from '../../map/events';
import { type ExtensionCall, extensionCall, type ScriptError } from '../../protocol/extensions';

/** What a script has thrown, as it came. */
export class ScriptFailure extends Error {
	constructor(readonly error: ScriptError) {
		super(typeof error === 'string' ? error : error.message);
	}
}

export class ScriptCalls {
	private lastId = 0;
	private readonly open = new Map<string, PromiseWithResolvers<unknown> & { line: string }>();

	constructor(map: DocumentView) {
		map.on('executescriptresult', this.onResult, this, map.signal);
		map.on('docloaded', ({ status }) => status || this.failAll(), map.signal);
		// What was under way went with the view. Whoever listens begins anew right after this.
		map.on('viewreplaced', this.failAll, this, map.signal);
		map.on(
			'statusindicator',
			({ statusType }) => statusType === 'reconnected' && this.askAgain(),
			map.signal,
		);
	}

	/** Fails with a `ScriptFailure`. */
	run(call: Omit<ExtensionCall, 'callId'>, signal?: AbortSignal): Promise<unknown> {
		const callId = this.makeId('call');
		const line = extensionCall.write({ ...call, callId });
		const result = { ...Promise.withResolvers<unknown>(), line };
		this.open.set(callId, result);
		signal?.addEventListener('abort', () => this.settle(callId, { err: 'Given up' }));
		app.socket.sendMessage(line);
		return result.promise;
	}

	/** One that no other call or proxy of the page has. */
	makeId(kind: string): string {
		return `${kind}-${++this.lastId}`;
	}

	private onResult({ id, ok, err }: MapEvents['executescriptresult']): void {
		this.settle(id, { ok, err });
	}

	private settle(id: string, { ok, err }: { ok?: unknown; err?: ScriptError }): void {
		const result = this.open.get(id);
		this.open.delete(id);
		if (err === undefined) result?.resolve(valueIn(ok));
		else result?.reject(new ScriptFailure(err));
	}

	/** The call or its result may have been lost on the way. The server runs none twice. */
	private askAgain(): void {
		for (const { line } of this.open.values()) app.socket.sendMessage(line);
	}

	private failAll(): void {
		for (const id of [...this.open.keys()])
			this.settle(id, { err: _('The connection to the document was lost') });
	}
}

/** Functions of add-ons give theirs in an envelope. */
function valueIn(result: unknown): unknown {
	const envelope = result as { __vexaGas?: boolean; value?: unknown } | null | undefined;
	return envelope?.__vexaGas === true ? envelope.value : result;
}
