/** `vexa.document`: what happens in the document, for pages that ask. */

import { console } from '../../core/console';
import type { ProxyCall } from '../../protocol/extensions';
import type { Host } from './Host';

type Handler = (detail: unknown) => void;

/** By the properties that hold their handlers. Scripts on the server tell of these. */
const events = { onSelectionChanged: 'selectionChanged', onModified: 'modified' };

export class DocumentEvents {
	/** Comments change without anybody's asking. */
	onCommentAdded: Handler | null = null;
	onCommentChanged: Handler | null = null;
	onCommentRemoved: Handler | null = null;
}

interface Listener {
	event: string;
	handler: Handler;
}

/**
 * Assigning a handler to a property subscribes through `host.call`. What happens then comes back
 * either as a proxy call into `take` or as a named event into `tell`.
 */
export class Listeners {
	readonly document = new DocumentEvents();
	/** By the ids under which the editor knows them. */
	private readonly attached = new Map<string, Listener>();

	constructor(private readonly host: Host) {
		for (const [property, event] of Object.entries(events)) {
			// There is at most one entry per event, since the setter swaps the handler of a known
			// one, so the first match is the only one.
			const find = () => [...this.attached].find(([, listener]) => listener.event === event);
			Object.defineProperty(this.document, property, {
				enumerable: true,
				get: () => find()?.[1].handler ?? null,
				set: (handler: unknown) => {
					const [id, known] = find() ?? [];
					// Anything but a function unsubscribes. With nothing attached the id is
					// undefined, and `detach` sends nothing.
					if (typeof handler !== 'function') this.detach(id);
					else if (known) known.handler = handler as Handler;
					else this.attach(event, handler as Handler);
				},
			});
		}
	}

	private attach(event: string, handler: Handler): void {
		// The id is both the key here and the argument of the call; `take` finds the listener by
		// it as `proxyId`.
		const id = this.host.makeId('listener');
		this.attached.set(id, { event, handler });
		this.ask('listen', event, id);
	}

	private detach(id?: string): void {
		const listener = id !== undefined && this.attached.get(id);
		if (!listener) return;
		this.attached.delete(id!);
		this.ask('unlisten', listener.event, id!);
	}

	private ask(kind: string, name: string, id: string): void {
		const call = this.host.call({ msgId: 'Extension_Call', kind, name, args: [id] });
		call.catch((error) => console.warn(`vexa.document: ${name} isn't heard:`, error));
	}

	detachAll(): void {
		// The ids are copied first, as `detach` deletes from the map. A second run, as on
		// `pagehide` after a teardown, finds none and sends nothing.
		for (const id of [...this.attached.keys()]) this.detach(id);
	}

	/** Scripts that wait get nothing, as handlers give nothing. */
	async take({ proxyId, method, args = [], callId }: ProxyCall): Promise<void> {
		// A call that arrives after `detach` runs no handler, yet is still answered if it has a
		// `callId`.
		const listener = this.attached.get(proxyId);
		if (listener?.event === method) runHandler('proxy handler', listener.handler, args[0]);
		if (callId === undefined || callId === null) return;
		// Lets microtasks that the handler has queued run before the answer is posted.
		await Promise.resolve();
		this.host.post({ msgId: 'Extension_ProxyReturn', callId, value: null });
	}

	tell(name: unknown, detail: unknown): void {
		if (typeof name !== 'string' || !name) return;
		// 'commentAdded' becomes 'onCommentAdded'. A name without a handler gives undefined or
		// null and is passed over.
		const property = `on${name[0].toUpperCase()}${name.slice(1)}`;
		const handler = (this.document as unknown as Record<string, unknown>)[property];
		if (typeof handler === 'function') runHandler(`vexa.document.${property}`, handler as Handler, detail);
	}
}

/** Handlers are the extension's: one that throws stops nothing else. */
export function runHandler(name: string, handler: Handler, detail: unknown): void {
	try {
		handler(detail);
	} catch (error) {
		console.warn(`${name} threw:`, error);
	}
}
