/*
 * Checks what `h` and `Fragment` make of markup, both called directly and through the JSX that
 * compiles into them. Most tests compare the finished elements, which needs no page because `h`
 * returns real nodes at once. The last one is for the type checker, as its slips do no harm when
 * they run.
 */
import { expect, test } from 'vitest';
import { Fragment, h } from './markup';
import type { Child } from './markupTypes';

test('markup makes real elements, with text, lists and what is left out', () => {
	// Lists are flattened at any depth, and 0 becomes text, unlike false and null.
	const list = ['b', ['c', 0]];
	const element = (
		<p class="greeting" tabindex={0} hidden title={null} data-state="on" inert={false}>
			a{list}
			{false}
			{null}
			<b>d</b>
		</p>
	);
	expect(element.outerHTML).toBe(
		'<p class="greeting" tabindex="0" hidden="" data-state="on">abc0<b>d</b></p>',
	);
});

test('SVG names make SVG elements, and no others do', () => {
	// The lookup minds case. The last element, made without `h`, shows that a lower-case name
	// gives no SVG element.
	const made = [h('path'), h('clipPath'), h('div'), document.createElement('clippath')];
	expect(made.map((element) => element instanceof SVGElement)).toEqual([true, true, false, false]);
	const path = h('path', { d: 'M0 0', 'stroke-width': 2 });
	expect([path.getAttribute('d'), path.getAttribute('stroke-width')]).toEqual(['M0 0', '2']);
});

test('props can be listeners, styles, sanitised markup and a look at the bare element', () => {
	const log: string[] = [];
	const button = h(
		'button',
		{
			// Props are applied in the order given and children come last, so `ref` sees neither
			// the type nor the text.
			ref: (made) => log.push(`made ${made.outerHTML}`),
			type: 'button',
			style: { color: 'red' },
			onKeyDown: ({ key, currentTarget }) => log.push(`${key} on ${currentTarget.type}`),
		},
		'Press',
	);
	button.dispatchEvent(new KeyboardEvent('keydown', { key: 'a' }));
	expect(log).toEqual(['made <button></button>', 'a on button']);
	expect(button.style.color).toBe('red');
	// A style given as text is set as the attribute, unchanged.
	expect(h('i', { style: 'color: red' }).getAttribute('style')).toBe('color: red');
	expect(h('i', { dangerouslySetInnerHTML: { __html: '<b>x</b>' } }).innerHTML).toBe('<b>x</b>');
});

test('a component gets its props and the children as they were given', () => {
	const given: unknown[] = [];
	function Row(props: { label: string; children?: Child }) {
		given.push(props);
		return (
			<>
				{props.label}
				{props.children}
			</>
		);
	}
	const row = (
		<div>
			<Row label="Size">
				{['1', '2']}
				{3}
			</Row>
		</div>
	);
	// The inner list arrives unflattened; only `Fragment` flattens it, when it appends the
	// children.
	expect(given).toEqual([{ label: 'Size', children: [['1', '2'], 3] }]);
	expect(row.innerHTML).toBe('Size123');
});

// An expected error that doesn't occur is an error itself, so loosened prop types fail the type
// check.
test('the compiler finds slips', () => {
	// @ts-expect-error: no such attribute
	const misspelt = <p titel="x" />;
	// @ts-expect-error: no such event
	const deaf = <p onClik={() => {}} />;
	// @ts-expect-error: "false" is a text there
	const silent = <button type="button" aria-expanded={false} />;
	expect([misspelt, deaf, silent].every((element) => element instanceof HTMLElement)).toBe(true);
});
