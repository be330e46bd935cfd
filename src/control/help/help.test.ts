/*
 * Opens the real help page in a dialog and checks what it leaves out, translates, finds and marks.
 * The setup pretends that a spreadsheet is open with the ribbon, and answers fetch with the page's
 * raw text; single tests change the mode, the translations or the first answer before calling
 * showHelp. Teardown closes the dialog and takes back translations and spies, but the help text
 * once loaded outlives a test, which makes the order matter.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import page from '../../../public/help/vexa-help.html?raw';
import { createTestMap } from '../../../test/testMap';
import { app } from '../../core/app';
import { vyxShortcutsMap } from '../../protocol/shortcuts';
import type { UIMode } from '../shell/modes';
import { showHelp } from './HelpDialog';

let mode: UIMode;

beforeEach(() => {
	const { map } = createTestMap();
	vi.spyOn(map, 'getDocType').mockReturnValue('spreadsheet');
	// Reads the variable at each call, so a test may still change the mode after this setup.
	Object.assign(map.uiManager, { getCurrentMode: () => mode });
	mode = 'notebookbar';
	app.definitions.dialogWidgets = async () => {};
	Object.assign(window, { brandProductName: 'Office', vyxShortcutsMap });
	// A new Response for each call, as a body can be read only once.
	vi.spyOn(window, 'fetch').mockImplementation(async () => new Response(page));
});

afterEach(() => {
	document.querySelector<HTMLDialogElement>('#help-dialog')?.close();
	window.LOCALIZATIONS_HELP = undefined;
	vi.restoreAllMocks();
});

const dialog = () => document.getElementById('help-dialog')!;

// Ahead of the others: what has come is kept.
test('a line that fails for a moment keeps nobody from the help', async () => {
	// Only the first call fails; the next gets the page again, so showHelp succeeds only by asking
	// anew.
	vi.mocked(window.fetch).mockRejectedValueOnce(new Error('The line is down'));
	await showHelp();
	expect(dialog().querySelector('h2')!.textContent).toBe('Office Help');
});

test('the help is for the open document, in its language, and finds words', async () => {
	window.LOCALIZATIONS_HELP = { 'Find Your Way': 'Überblick', Tab: 'Tabulator', constructor: 'wrong' };
	await showHelp();
	expect(dialog().querySelector('h2')!.textContent).toBe('Office Help');
	// "Calculate" has no translation above and stays as it is.
	expect([...dialog().querySelectorAll('h3')].map(({ textContent }) => textContent)).toEqual(
		expect.arrayContaining(['Überblick', 'Calculate']),
	);
	expect(dialog().textContent).not.toContain('Make Slides');
	expect(dialog().textContent).toContain('is the ribbon');
	const search = dialog().querySelector('input')!;
	search.value = 'FORMULA';
	// Setting the value by script fires no event, so the search has to be started by hand.
	search.dispatchEvent(new Event('input'));
	expect(dialog().querySelector('.help-found')!.textContent).toMatch(/^1 of \d+$/);
	search.value = 'xyzzy';
	search.dispatchEvent(new Event('input'));
	expect(dialog().querySelector('.help-found')!.textContent).toBe('Nothing found');
});

test('with the classic menus nobody is told of a ribbon', async () => {
	mode = 'classic';
	await showHelp();
	expect(dialog().textContent).not.toContain('is the ribbon');
});

test('what is found is marked where it stands, also behind letters that get longer in lower case', async () => {
	// The search sees "ii imleç", as long as the original, and marks 3 to 8. Plain toLowerCase
	// would put a combining dot behind each "i", and "imleç" wouldn't match.
	window.LOCALIZATIONS_HELP = { 'Find Your Way': 'İİ İmleç' };
	await showHelp();
	const search = dialog().querySelector('input')!;
	search.value = 'imleç';
	search.dispatchEvent(new Event('input'));
	// A Highlight is a set of ranges, and a range as a string is the text it covers.
	expect(new Set(Array.from(CSS.highlights.get('help-hits')!, String))).toEqual(new Set(['İmleç']));
});

test('the keys are those that hold here', async () => {
	await showHelp('keyboard-shortcuts-content');
	const rows = [...dialog().querySelectorAll('tr')].map((row) =>
		row.textContent.replaceAll(/\s+/g, ' ').trim(),
	);
	// Leaves open which modifier stands before the B.
	expect(rows.find((row) => row.startsWith('Bold'))).toMatch(/Bold.*B$/);
	expect(rows.some((row) => row.startsWith('Begin the show'))).toBe(false);
	expect(dialog().querySelectorAll('.shortcut:empty')).toHaveLength(0);
});
