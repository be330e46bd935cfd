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
		this._getTypedInner().add(types, rest);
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
		this._getTypedInner().remove(types, rest);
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
		this._getTypedInner().add(types, rest, true);
		return this;
	}

	fire<Name extends EventName<Events>>(type: Name, ...[data, propagate]: FireArguments<Events[Name]>): this {
		this._getTypedInner().fire(type, data as object | undefined, propagate);
		return this;
	}

	listens(type: EventName<Events>, propagate = false): boolean {
		return this._getTypedInner().listens(type, propagate);
	}

	addEventParent(parent: EventParent | EmitterHolder): this {
		this._getTypedInner().addParent(emitterOf(parent));
		return this;
	}

	removeEventParent(parent: EventParent | EmitterHolder): this {
		this._getTypedInner().removeParent(emitterOf(parent));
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

const { on, off, once, fire, listens, addEventParent, removeEventParent } = Evented.prototype;

/** Names that extensions and host pages know the operations by. */
const aliases = {
	addEventListener: on,
	removeEventListener: off,
	clearAllEventListeners: off,
	addOneTimeEventListener: once,
	fireEvent: fire,
	hasEventListeners: listens,
};
Evented.include(aliases);

const emitters = new WeakMap<object, Emitter<object>>();

/** The operations for classes that have another base, as `Other.include(eventOperations)`; `K.Mixin.Events`. */
export const eventOperations = {
	on,
	off,
	once,
	fire,
	listens,
	addEventParent,
	removeEventParent,
	...aliases,
	/** No constructor makes the emitter of such a class, so the first use does. */
	_getTypedInner(this: object): Emitter<object> {
		const emitter = emitters.get(this) ?? new Emitter(this);
		emitters.set(this, emitter);
		return emitter;
	},
};
