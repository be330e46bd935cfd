/** Lists, tables and trees. The window answers what people do in them (`ListAnswers.ts`). */

import type { TreeViewEntry, TreeViewJSON } from '../../../src/protocol/dialogs/trees';

/**
 * Describes lists, tables and trees through three helpers: one for an entry, one for an entry with
 * a tick in its last column, and one for the list around them. An entry repeats its first text as
 * its own text and makes a column of each text. Samples spread such an entry and then add or
 * replace properties, so what comes later in the object wins.
 */
const entry = (row: number, ...texts: string[]): TreeViewEntry => ({
	row,
	text: texts[0],
	columns: texts.map((text) => ({ text })),
});

/**
 * Not in the order of the names; the sample that shows them sorts a copy.
 */
const rivers: [name: string, km: string, sea: string][] = [
	['Danube', '2850', 'Black Sea'],
	['Elbe', '1094', 'North Sea'],
	['Rhine', '1233', 'North Sea'],
	['Vistula', '1047', 'Baltic Sea'],
	['Loire', '1006', 'Atlantic'],
];

/**
 * The further properties come last and so could also replace the type or the label.
 */
const list = (id: string, label: string, more: Partial<TreeViewJSON>): TreeViewJSON => ({
	type: 'treelistbox',
	id,
	aria: { label },
	...more,
});

/**
 * Replaces the two columns of the plain entry by three. Rows above 1 are ticked, so of the four
 * folders the first two are not. The togglecolumn counts from 0, so 2 is the third column, under
 * "Shared".
 */
const folder = (row: number, name: string, size: string): TreeViewEntry => ({
	...entry(row, name, size),
	columns: [{ text: name }, { text: size }, { toggle: row > 1, togglecolumn: 2 }],
});

/**
 * Rows count through a whole tree, children before the next sibling and collapsed ones included:
 * Europe is 0, France 1, Paris 2, Lyon 3 and Iceland 4. Rivers get theirs after sorting, so Loire
 * is row 2; toSorted() compares each river as joined text, in which the name comes first. In the
 * fruits, enabled is false for one entry and undefined for the others. The page headings among the
 * search results have a text but an empty column. Two lists have no entries at all, and the last
 * has 5000.
 */
export const treeSamples: TreeViewJSON[] = [
	list('fruits', 'Fruits', {
		entries: ['Apple', 'Avocado', 'Banana', 'Cherry'].map((name, row) => ({
			...entry(row, name),
			selected: row === 1,
			enabled: row === 3 ? false : undefined,
		})),
	}),
	list('fruits-to-buy', 'Fruits to buy', { entries: [entry(10, 'Drag a fruit here')] }),
	list('options', 'Options', {
		entries: ['Spelling', 'Grammar', 'Hyphenation'].map((name, row) => ({
			...entry(row, name),
			state: row === 0,
			enabled: row !== 2,
		})),
	}),
	list('sides-of-page', 'Side of the page', {
		checkboxtype: 'radio',
		entries: ['Left', 'Right'].map((name, row) => ({ ...entry(row, name), state: row === 0 })),
	}),
	list('rivers', 'Rivers', {
		headers: [{ text: 'River', arrow: 'down' }, { text: 'km' }, { text: 'Mouth', sortable: false }],
		entries: rivers.toSorted().map((texts, row) => entry(row, ...texts)),
	}),
	list('checks', 'Checks', {
		sortLocally: true,
		headers: [{ text: 'Check' }, { text: 'On' }],
		entries: ['Fonts', 'Links', 'Pictures'].map((name, row) => ({
			row,
			text: name,
			columns: [{ text: name }, { toggle: row === 1, togglecolumn: 1 }],
		})),
	}),
	list('places', 'Places', {
		entries: [
			{
				...entry(0, 'Europe'),
				children: [
					{ ...entry(1, 'France'), children: [entry(2, 'Paris'), entry(3, 'Lyon')], collapsed: true },
					entry(4, 'Iceland'),
				],
			},
			{
				...entry(5, 'More, on demand'),
				ondemand: true,
				children: [{ row: 6, text: '<dummy>', columns: [{}] }],
			},
		],
	}),
	list('folders', 'Folders', {
		headers: [{ text: 'Name' }, { text: 'Size' }, { text: 'Shared' }],
		entries: [
			{
				...folder(0, 'Letters', '12 kB'),
				children: [folder(1, 'To Anna', '3 kB'), folder(2, 'To Ben', '9 kB')],
			},
			folder(3, 'Pictures', '4 MB'),
		],
	}),
	list('hits', 'Search results', {
		highlightTerm: 'sea',
		entries: [
			{ row: 0, text: '-$#~Page 1~#$-', columns: [{ text: '' }] },
			entry(1, 'They went to [sea] in a sieve'),
			{ row: 2, text: '-$#~Page 2~#$-', columns: [{ text: '' }] },
			entry(3, 'The [Sea] was calm, and the other sea too'),
		],
	}),
	list('pages', 'Web pages', {
		entries: [{ row: 0, text: 'Example', columns: [{ text: 'Example', link: 'https://example.com/' }] }],
	}),
	list('styles', 'Styles', {
		customEntryRenderer: true,
		entries: ['Heading', 'Quotation', 'Text'].map((name, row) => entry(row, name)),
	}),
	list('nothing', 'Nothing', { entries: [] }),
	list('contenttree', 'Contents', { entries: [] }),
	list('numbers', 'Numbers', {
		heightRows: 5,
		entries: Array.from({ length: 5000 }, (_, row) => entry(row, `Number ${row}`)),
	}),
];
