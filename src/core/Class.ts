/**
 * The root of the framework classes: option tables that subclasses inherit, members added to a
 * class after its declaration, and hooks that run on each new instance.
 */

type InitHook = (this: Class) => void;

/** Lays the sources' members over `dest`, later sources winning, and returns `dest`. */
export function extend<Dest extends object>(dest: Dest, ...sources: (object | undefined)[]): Dest {
	return Object.assign(dest, ...sources);
}

/** Gives `obj` an options table of its own: what it sees now, with `options` laid over it. */
export function setOptions<Target extends { options: object }>(
	obj: Target,
	options?: Partial<Target['options']>,
): Target['options'] {
	obj.options = { ...obj.options, ...options };
	return obj.options;
}

/** A function that calls `fn` with this receiver and these leading arguments. */
export function bind<Leading extends unknown[], Rest extends unknown[], Result>(
	fn: (...args: [...Leading, ...Rest]) => Result,
	context: unknown,
	...leading: Leading
): (...args: Rest) => Result {
	return (...rest) => fn.call(context, ...leading, ...rest);
}

export class Class {
	/** The class's default options, until `setOptions` gives the instance a table of its own. */
	declare options: object;

	private _initHooksCalled = false;

	/** Adds members to the class; instances made before and after see them. */
	static include(members: object): typeof Class {
		Object.assign(this.prototype, members);
		return this;
	}

	/** Lays entries over the class's default option table, which holds the base class's too. */
	static mergeOptions(options: object): typeof Class {
		// A new table, so that the base class keeps its own.
		this.prototype.options = { ...this.prototype.options, ...options };
		return this;
	}

	/** Adds a hook for every new instance: a function, or the name of a method and its arguments. */
	static addInitHook(hook: string | ((this: never) => void), ...args: unknown[]): typeof Class {
		const call: InitHook =
			typeof hook === 'string'
				? function () {
						(this as unknown as Record<string, (...args: unknown[]) => void>)[hook](...args);
					}
				: (hook as InitHook);
		if (!Object.hasOwn(this, '_initHooks')) this._initHooks = [];
		this._initHooks.push(call);
		return this;
	}

	private static _initHooks: InitHook[] = [];

	/**
	 * A subclass made from a table of members, for extensions and host pages that use no class
	 * syntax. Its `initialize` runs after the base's constructor, with the same arguments.
	 */
	static extend(members: Record<string, unknown>): typeof Class {
		const { statics, options, initialize, ...rest } = members;
		const Base = this as unknown as new (...args: unknown[]) => Class;
		const Derived = class extends Base {
			constructor(...args: unknown[]) {
				super(...args);
				if (typeof initialize === 'function') initialize.apply(this, args);
			}
		} as unknown as typeof Class;
		Object.assign(Derived, statics);
		if (options) Derived.mergeOptions(options);
		return Derived.include(rest);
	}

	/** Runs the hooks of the class and of its bases, in the order they were added; once an instance. */
	callInitHooks(): void {
		if (this._initHooksCalled) return;
		this._initHooksCalled = true;
		const classes: (typeof Class)[] = [];
		for (let c = this.constructor; c !== Function.prototype; c = Object.getPrototypeOf(c)) {
			classes.unshift(c as typeof Class);
		}
		for (const c of classes) {
			if (Object.hasOwn(c, '_initHooks')) for (const hook of c._initHooks) hook.call(this);
		}
	}
}

Class.prototype.options = {};
