/*
 * Checks a German translator on single texts and on whole messages that are written, translated
 * and read back, and that some languages get none.
 */
import { beforeAll, expect, test } from 'vitest';
import { stateChanged } from '../../src/protocol/commands';
import { jsDialog } from '../../src/protocol/dialogs/windows';
import { Translator } from './Translator';

let german: Translator;
beforeAll(() => {
	// Has to come first: the table is looked for under `begun/` only while this is set.
	process.env.VITE_BEGUN_LANGUAGES = 'true';
	german = Translator.for('de-AT')!;
});

// The second text isn't found whole, so it is split at ", " and each part said alone; "4,471" has
// no blank and stays together.
test.each([
	['Page 3 of 12', 'Seite 3 von 12'],
	['1 word, 4,471 characters', '1 Wort, 4.471 Zeichen'],
	['Sum: -12.5', 'Summe: -12,5'],
	['Replace ~All', 'Alle ersetzen'],
	['Title Page', 'Titelseite'],
	['Nobody has translated this 3', 'Nobody has translated this 3'],
])('"%s" is said as "%s"', (english, said) => expect(german.say(english)).toBe(said));

test('windows are translated, but not what people have written in them', () => {
	const window = {
		...{ id: 1, jsontype: 'dialog', type: 'dialog', title: 'Find and Replace' },
		children: [
			{ type: 'edit', id: 'term', text: 'Properties', aria: { label: 'Properties' } },
			{ type: 'treelistbox', id: 'headings', entries: [{ row: 0, columns: [{ text: 'Properties' }] }] },
			{ type: 'listbox', id: 'kind', entries: ['Subtitle'] },
			{ type: 'customwidget', name: 'csvgrid', data: { rows: [{ cells: [{ text: 'Properties' }] }] } },
		],
	};
	const said = jsDialog.read(german.translate(jsDialog.write(window)));
	const [term, headings, kind, preview] = window.children;
	// The label shows that "Properties" has a translation, so wherever it stays English it was
	// passed over.
	expect(said).toEqual({
		...window,
		title: 'Suchen und Ersetzen',
		children: [
			{ ...term, aria: { label: 'Eigenschaften' } },
			headings,
			{ ...kind, entries: ['Untertitel'] },
			preview,
		],
	});
	// People correct it there, and what they make of it goes back into the document.
	const sentence = {
		type: 'customwidget',
		name: 'spellsentence',
		data: { text: 'In 3 days, Properties', runs: [] },
	};
	// Without `runs` beside it, this text would be split at its comma and "Properties" translated.
	const dialog = { id: 2, jsontype: 'dialog', action: 'update', control: sentence } as const;
	expect(jsDialog.read(german.translate(jsDialog.write(dialog)))).toEqual(dialog);
	// This command isn't among the states that are translated, so even a known word stays.
	const font = stateChanged.write({ commandName: '.vyx:CharFontName', state: 'Properties' });
	expect(german.translate(font)).toBe(font);
});

test('a page in a language without a table gets English', () => {
	// The variable set above still holds, so these get nothing even with `begun/` searched.
	for (const language of ['', 'xx', '../begun/de', 'en-US']) expect(Translator.for(language)).toBeUndefined();
});
