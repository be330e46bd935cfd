/**
 * An event emitter whose events are typed by one table: event name to the members of its event
 * object. The document view and every layer hold one (see `Evented`).
 */

import { console } from './console';

export type EventName<Events> = keyof Events & string;

/** What a listener gets: the members the event was fired with, its name and who fired it. */
export type EventOf<Events, Name extends EventName<Events>> = Name extends unknown
	? Events[Name] & { type: Name; target: unknown }
	: never;

/** The names in a text such as "zoomend resize". */
export type SpacedNames<Text extends string> = Text extends `${infer First} ${infer Rest}`
	? First | SpacedNames<Rest>
	: Text;

/** One name of the table, or several with single spaces between them; a misspelt one doesn't compile. */
export type Names<Events, Text extends string> = Text &
	(SpacedNames<Text> extends EventName<Events> ? unknown : never);

/** A table from event name to listener. */
export type ListenerTable<Events> = {
	[Name in EventName<Events>]?: (event: EventOf<Events, Name>) => void;
};

/** Where events go on to. Any emitter will do, whatever events it knows. */
export type EventParent = Pick<Emitter<object>, 'fire' | 'listens'>;

type AnyListener = (event: never) => void;

interface Registration {
	listener: AnyListener;
	context: unknown;
	/** Ends the registration. */
	signal?: AbortSignal;
	once: boolean;
	/** A listener that goes while its event is being fired isn't called any more. */
	removed: boolean;
}

export class Emitter<Events extends object> {
	private readonly _registrations = new Map<string, Registration[]>();
	private readonly _parents: EventParent[] = [];
	/** The signals that listeners hang on, each of which is listened to once. */
	private readonly _signals = new WeakSet<AbortSignal>();

	/** Listeners without a context of their own are called on `outer`, which is also the event's target. */
	constructor(private readonly outer?: unknown) {}

	/** The arguments are those of `Evented.on`. */
	add(types: string | object, rest: readonly unknown[], once = false): void {
		const { listeners, context, signal } = readArguments(types, rest);
		if (signal?.aborted) return;
		for (const [type, listener] of listeners) {
			if (!listener) continue;
			// A new list: one that is being fired is not changed under the loop.
			const list = this._registrations.get(type) ?? [];
			this._registrations.set(type, [...list, { listener, context, signal, once, removed: false }]);
		}
		if (!signal || this._signals.has(signal)) return;
		this._signals.add(signal);
		const end = () => {
			for (const type of [...this._registrations.keys()]) this._drop(type, (r) => r.signal === signal);
		};
		signal.addEventListener('abort', end, { once: true });
	}

	/** Without a listener, every listener of the type goes. */
	remove(types: string | object, rest: readonly unknown[]): void {
		const { listeners, context } = readArguments(types, rest);
		for (const [type, listener] of listeners) {
			this._drop(type, (r) => !listener || (r.listener === listener && r.context === context));
		}
	}

	private _drop(type: string, goes: (registration: Registration) => boolean): void {
		const kept = this._registrations.get(type)?.filter((registration) => {
			registration.removed = goes(registration);
			return !registration.removed;
		});
		if (kept?.length) this._registrations.set(type, kept);
		else this._registrations.delete(type);
	}

	/** A listener that throws stops neither the others nor who fires. */
	fire(type: string, data?: object, propagate = false): void {
		const registrations = this._registrations.get(type);
		if (registrations) {
			const event = { ...data, type, target: this.outer ?? this };
			for (const registration of registrations) {
				if (registration.removed) continue;
				if (registration.once) this._drop(type, (r) => r === registration);
				try {
					registration.listener.call(registration.context ?? this.outer ?? this, event as never);
				} catch (error) {
					console.error(`A listener of "${type}" failed:`, error);
				}
			}
		}
		if (propagate) for (const parent of this._parents) parent.fire(type, data, true);
	}

	listens(type: string, propagate = false): boolean {
		if (this._registrations.has(type)) return true;
		return propagate && this._parents.some((parent) => parent.listens(type, true));
	}

	addParent(parent: EventParent): void {
		if (!this._parents.includes(parent)) this._parents.push(parent);
	}

	removeParent(parent: EventParent): void {
		const at = this._parents.indexOf(parent);
		if (at >= 0) this._parents.splice(at, 1);
	}

	on<Text extends string>(
		types: Names<Events, Text>,
		listener: (event: EventOf<Events, SpacedNames<Text> & EventName<Events>>) => void,
		context?: unknown,
		signal?: AbortSignal,
	): this {
		this.add(types, [listener, context, signal]);
		return this;
	}

	once<Text extends string>(
		types: Names<Events, Text>,
		listener: (event: EventOf<Events, SpacedNames<Text> & EventName<Events>>) => void,
		context?: unknown,
		signal?: AbortSignal,
	): this {
		this.add(types, [listener, context, signal], true);
		return this;
	}

	off<Text extends string>(types: Names<Events, Text>, listener?: AnyListener, context?: unknown): this {
		this.remove(types, [listener, context]);
		return this;
	}
}

/**
 * What a call means that names an event, several or a table of them. The listener comes next unless the table
 * has it, then the receiver and the signal; either may be left out.
 */
function readArguments(types: string | object, rest: readonly unknown[]) {
	const isTable = typeof types !== 'string';
	const listeners = isTable ? Object.entries(types) : types.split(' ').map((type) => [type, rest[0]]);
	const [context, signal] = isTable ? rest : rest.slice(1);
	const hasReceiver = !(context instanceof AbortSignal);
	return {
		listeners: listeners as [string, AnyListener | undefined][],
		context: hasReceiver ? context : undefined,
		signal: (hasReceiver ? signal : context) as AbortSignal | undefined,
	};
}
