/*
 * Feeds small pieces of markup and a hand-built ribbon to the validator, and compares what it
 * prints with what is expected. Console errors are caught in `printed`, which is emptied before
 * each test, so a test sees its own reports in order, with the summary last. A row of the table is
 * markup followed by one fragment per expected report; a row without fragments must pass. The
 * tests after the table cover words for places on the screen, and the shortcuts of the selected
 * ribbon tab, which need both page elements and a JSON tree.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { app } from '../../core/app';
import type { WidgetJSON } from '../../protocol/dialogs/widgets';
import type { NotebookbarBase } from '../notebookbar/NotebookbarBase';
import { A11yValidator } from './A11yValidator';

/**
 * One instance serves all the tests: the set of elements it keeps for a walk is dropped at the end
 * of each walk.
 */
const validator = new A11yValidator();
let printed: string[];

beforeEach(() => {
	printed = [];
	vi.spyOn(app.console, 'error').mockImplementation((text) => {
		// Reports arrive as errors and summaries as plain strings. Only the message is kept, so
		// the expected texts don't carry the exception's name.
		printed.push(text instanceof Error ? text.message : String(text));
	});
});

// Ids such as "a" and "b" recur from row to row and are looked up in the whole document, so no
// markup may stay behind.
afterEach(() => {
	document.body.replaceChildren();
	vi.restoreAllMocks();
});

/**
 * The blanks around "Page" show that titles are trimmed. The content element has no id, so it is
 * judged as the validator's extra element.
 */
function place(markup: string): HTMLElement {
	document.body.innerHTML = `<div class="ui-dialog" id="dialog"><h2 class="ui-dialog-title"> Page </h2><div class="ui-dialog-content">${markup}</div></div>`;
	return document.getElementById('dialog')!;
}

/**
 * The fixed size gives the image a box on the page; an image without one counts as invisible and
 * is passed over.
 */
const image = (attributes: string) => `<img src="data:," width="9" height="9" ${attributes}>`;

/** A part of each report that is expected. */
test.each<[markup: string, ...reports: string[]]>([
	['<div id="a"><div role="button"></div></div>', `widget of type 'a' has DIV element with role="button"`],
	['<button id="a" role="button">A</button>'],
	[`<div id="a"><p id="b">${image('')}</p></div>`, `image in widget of type 'b' is missing alt attribute`],
	[`<div id="a" hidden>${image('')}</div>`],
	[`<p id="a" aria-label="A">${image('alt="" tabindex="0"')}</p>`, `focusable image in widget of type 'a'`],
	[`<p id="a">${image('alt=""')}</p>`, 'parent element lacks label'],
	[`<p id="a">${image('alt="" class="ui-decorative-image"')}</p>`],
	[`<p id="a" aria-label="A">${image('alt="A"')}</p>`, 'should not duplicate'],
	[`<p id="a" aria-label="A">${image('alt="A" tabindex="0"')}</p>`],
	['<label id="a" for="b">B</label><div id="b"></div>', 'references non-labelable element <div>'],
	['<label id="a" for="b">B</label>', "non-existing element with id 'b'"],
	['<label id="a" for="b">B</label><input id="b" aria-label="B">', 'Should not duplicate labelling'],
	['<label id="a" for="b" hidden>B</label><input id="b" aria-label="B">'],
	['<label id="a">B</label>', 'is not associated with any element'],
	['<div id="a"><label><input></label></div>', "element in widget of type 'a' is missing label"],
	['<div id="a" aria-labelledby=" "></div>', "non-existing element with id: ''"],
	['<div id="a" aria-controls="b"></div>', 'has aria-control attribute'],
	[
		`<div id="a" class="ui-frame-container ui-fieldset"><div class="ui-expander-content">${image('alt="" class="ui-decorative-image"')}</div></div>`,
		"frame 'a' contains only decorative images",
	],
	['<p id="a" aria-describedby="b"></p><p id="b">See below.</p>', `in aria-describedby="b" ('See below.')`],
	// What nobody marked with an id is the content's matter.
	['<div role="button"></div>', `In 'Page' at '(no ids in path)': widget of type 'dialog-content'`],
	[
		'<span id="n">N</span><button id="a" aria-labelledby="n"></button><button aria-labelledby="n"></button>',
		`buttons [a, (no id)] share the same aria-labelledby="n"`,
	],
	['<input id="a" role="spinbutton" aria-label="A">', "spinbutton 'a' is missing a visible label"],
	['<fieldset><legend>G</legend><input id="a" role="spinbutton" aria-label="A"></fieldset>'],
])('%s', (markup, ...reports) => {
	validator.validateDialog(place(markup));
	// The summary is printed last. Taking it off leaves just the reports.
	const summary = printed.pop();
	// Compares number and order too, so one report too many fails the row.
	expect(printed).toEqual(reports.map((report) => expect.stringContaining(report)));
	expect(summary).toBe(
		`A11yValidator: dialog ${reports.length ? `has ${reports.length} accessibility issues` : 'passed all checks'}`,
	);
});

test('places on the screen are found, and those in the document are not', () => {
	// "to the left ofx" falls back to the shorter phrase, as "of" doesn't end a word there. In the
	// last text "above" is skipped because "Rows" stands before it, and "below" is found instead.
	const found = [
		'Delete the entry above',
		'above the cells',
		'ABOVE',
		'to the left ofx',
		'Rows above, text below',
	];
	// The method is passed without its object, which works because it doesn't use `this`.
	expect(found.map(validator.findSpatialMatch)).toEqual(['above', 'above', 'ABOVE', 'to the left', 'below']);
	const fine = [
		'Insert Rows Above',
		'Insert Column to the Left',
		'Shift cells to the right',
		'abovementioned',
	];
	expect(fine.map(validator.findSpatialMatch)).toEqual([null, null, null, null]);
});

test('letters that lead nowhere in the open tab are told', () => {
	// `more` is spread last, so it can replace the type and add children.
	const key = (id: string, combination: string, de: string | null = null, more: object = {}): WidgetJSON => ({
		id,
		type: 'toolitem',
		accessibility: { combination, de },
		...more,
	});
	// The group's own "V" isn't collected, so it doesn't clash with the "V" of its child. The
	// child "g" repeats the group's id on purpose.
	const group = key('g', 'V', null, { type: 'overflowgroup', children: [key('v', 'V'), key('g', 'W')] });
	const container = {
		id: 'Home-container',
		type: 'x',
		children: [key('y', 'AB'), key('x', 'A', 'Z'), group],
	};
	// The search follows first children down to "ContextContainer" and then takes the first child
	// of each page, so the tree needs exactly these levels.
	const pages = [{ type: 'tabpage', children: [container] }];
	const bar = document.createElement('div');
	bar.innerHTML = '<div id="Home-container"></div>';
	document.body.innerHTML = '<button id="Home-tab-label" class="ui-tab notebookbar selected"></button>';
	const notebookbar = {
		container: bar,
		getTabs: () => [{ id: 'Home-tab-label', name: 'Start' }],
		getFullJSON: () => ({ type: 'x', children: [{ id: 'ContextContainer', type: 'x', children: pages }] }),
	} as unknown as NotebookbarBase;
	app.map = { uiManager: { notebookbar } } as unknown as typeof app.map;
	app.UI = { language: { fromURL: '' } };
	validator.validateNotebookbar();
	expect(printed).toEqual([
		expect.stringContaining("has name 'Start' which does not match its id prefix 'Home'"),
		expect.stringContaining("shortcut 'A' on 'x' is a prefix of 'AB' on 'y', making 'y' unreachable"),
		expect.stringContaining("Overflow group 'g' contains a child with the same id"),
		'A11yValidator: notebookbar has 3 accessibility issues',
	]);
	printed = [];
	// With "de", "x" has "Z" instead of "A" and no longer begins "AB"; "y" has null there and
	// keeps "AB".
	app.UI.language.fromURL = 'de';
	expect(validator.checkDuplicateShortcuts('Home-tab-label')).toBe(0);
});
