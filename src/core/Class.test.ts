/*
 * Checks how options, hooks and members pass from a class to those derived from it, and how `bind`
 * fixes arguments. The tests share `Base`, so its default options and a hook added to it last
 * beyond a single test.
 */
import { expect, test } from 'vitest';
import { bind, Class, setOptions } from './Class';

class Base extends Class {
	/**
	 * `declare` makes no field; a real one could cover the prototype's option table with
	 * `undefined`.
	 */
	declare options: { pane: string; zoom?: number };
	log: string[] = [];

	note(text: string): void {
		this.log.push(text);
	}
}
Base.mergeOptions({ pane: 'overlay', zoom: 10 });

test('options come down from the base class and go up to nobody', () => {
	class Derived extends Base {}
	// Copies the table of `Base` and lays zoom 5 over it, so `Base` keeps its 10.
	Derived.mergeOptions({ zoom: 5 });
	const one = new Derived();
	setOptions(one, { pane: 'own' });

	expect(one.options).toEqual({ pane: 'own', zoom: 5 });
	expect(new Derived().options).toEqual({ pane: 'overlay', zoom: 5 });
	expect(new Base().options).toEqual({ pane: 'overlay', zoom: 10 });
});

test('hooks run once an instance, those of the base class first, and by name with arguments', () => {
	class Derived extends Base {}
	Derived.addInitHook('note', 'derived');
	// Added after the hook of `Derived`, yet it runs first, because the hooks are taken class by
	// class from the root down.
	Base.addInitHook(function (this: Base) {
		this.note('base');
	});
	const one = new Derived();
	one.callInitHooks();
	one.callInitHooks();
	expect(one.log).toEqual(['base', 'derived']);

	const base = new Base();
	base.callInitHooks();
	expect(base.log).toEqual(['base']);
});

test('a class can be made from a table of members', () => {
	const Made = Base.extend({
		statics: { KIND: 'made' },
		options: { zoom: 3 },
		// Runs after the constructor of `Base`, so `log` exists by the time `note` pushes to it.
		initialize(this: Base, text: string) {
			this.note(text);
		},
		shout(this: Base) {
			this.note('!');
		},
	}) as unknown as { KIND: string; new (text: string): Base & { shout(): void } };
	const one = new Made('hello');
	one.shout();
	expect(one.log).toEqual(['hello', '!']);
	expect(one.options).toEqual({ pane: 'overlay', zoom: 3 });
	expect(Made.KIND).toBe('made');
});

test('bind sets the receiver and the leading arguments', () => {
	const join = bind(
		function (this: unknown, a: number, b: string) {
			return `${this}${a}${b}`;
		},
		'x',
		1,
	);
	// "x" is the receiver, 1 the leading argument, and "y" comes with the call.
	expect(join('y')).toBe('x1y');
});
