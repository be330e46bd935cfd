/** Decorated functions that stay the same, so that a listener added with one can be removed with it. */

import { stamp } from '../core/stamp';

type AnyFunction = (...values: never[]) => unknown;

export const memo = {
	_decoratorMemo: new Map<string, unknown>(),

	/** An identity for each object, and one for none. */
	_getId(object: object | null | undefined): number {
		return object ? stamp(object) : 0;
	},

	/** The decorator in a form that gives the same result each time it gets the same function. */
	decorator<Decorated extends AnyFunction, Result extends AnyFunction>(
		decorator: (fn: Decorated) => Result,
		context?: object,
	): (fn: Decorated) => Result {
		return function (this: unknown, fn) {
			const key = [decorator, context, fn].map(memo._getId).join(' ');
			if (!memo._decoratorMemo.has(key)) {
				const decorated = decorator.call(this, fn);
				memo._decoratorMemo.set(key, context ? decorated.bind(context) : decorated);
			}
			return memo._decoratorMemo.get(key) as Result;
		};
	},
};
