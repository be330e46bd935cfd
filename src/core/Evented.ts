/** Base of the framework objects that fire events: the document view, layers, drags. */

import { Class } from './Class';
import {
	Emitter,
	type EventName,
	type EventOf,
	type EventParent,
	type ListenerTable,
	type Names,
	type SpacedNames,
} from './Emitter';

type FireArguments<Members> = object extends Members
	? [data?: Members, propagate?: boolean]
	: [data: Members, propagate?: boolean];

export class Evented<Events extends object = object> extends Class {
	private readonly _inner = new Emitter<Events>(this);

	/**
	 * Listens to one event, to several ("zoomend resize"), or to a table of them, until the signal ends it. The
	 * signal may also stand in the place of the context: `map.on('zoomend', () => …, signal)`.
	 */
	on<Text extends string>(
		types: Names<Events, Text>,
		listener: (event: EventOf<Events, SpacedNames<Text> & EventName<Events>>) => void,
		context?: unknown,
		signal?: AbortSignal,
	): this;
	on(table: ListenerTable<Events>, context?: unknown, signal?: AbortSignal): this;
	on(types: string | object, ...rest: unknown[]): this {
		this._inner.add(types, rest);
		return this;
	}

	/** Removes what `on` registered with the same arguments; without a listener, all of the type. */
	off<Text extends string>(
		types: Names<Events, Text>,
		listener?: (event: never) => void,
		context?: unknown,
	): this;
	off(table: ListenerTable<Events>, context?: unknown): this;
	off(types: string | object, ...rest: unknown[]): this {
		this._inner.remove(types, rest);
		return this;
	}

	/** As `on`, for the next time only. */
	once<Text extends string>(
		types: Names<Events, Text>,
		listener: (event: EventOf<Events, SpacedNames<Text> & EventName<Events>>) => void,
		context?: unknown,
		signal?: AbortSignal,
	): this;
	once(table: ListenerTable<Events>, context?: unknown, signal?: AbortSignal): this;
	once(types: string | object, ...rest: unknown[]): this {
		this._inner.add(types, rest, true);
		return this;
	}

	fire<Name extends EventName<Events>>(type: Name, ...[data, propagate]: FireArguments<Events[Name]>): this {
		this._inner.fire(type, data as object | undefined, propagate);
		return this;
	}

	listens(type: EventName<Events>, propagate = false): boolean {
		return this._inner.listens(type, propagate);
	}

	addEventParent(parent: EventParent | EmitterHolder): this {
		this._inner.addParent(emitterOf(parent));
		return this;
	}

	removeEventParent(parent: EventParent | EmitterHolder): this {
		this._inner.removeParent(emitterOf(parent));
		return this;
	}

	_getTypedInner(): Emitter<Events> {
		return this._inner;
	}
}

interface EmitterHolder {
	_getTypedInner(): EventParent;
}

function emitterOf(parent: EventParent | EmitterHolder): EventParent {
	return '_getTypedInner' in parent ? parent._getTypedInner() : parent;
}

const { on, off, once, fire, listens } = Evented.prototype;

/** Names that extensions and host pages know the operations by. */
Evented.include({
	addEventListener: on,
	removeEventListener: off,
	clearAllEventListeners: off,
	addOneTimeEventListener: once,
	fireEvent: fire,
	hasEventListeners: listens,
});
