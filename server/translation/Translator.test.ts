import { beforeAll, expect, test } from 'vitest';
import { stateChanged } from '../../src/protocol/commands';
import { jsDialog } from '../../src/protocol/dialogs/windows';
import { Translator } from './Translator';

let german: Translator;
beforeAll(() => {
	process.env.VITE_BEGUN_LANGUAGES = 'true';
	german = Translator.for('de-AT')!;
});

test.each([
	['Page 3 of 12', 'Seite 3 von 12'],
	['1 word, 4,471 characters', '1 Wort, 4.471 Zeichen'],
	['Sum: -12.5', 'Summe: -12,5'],
	['Replace ~All', 'Alle ersetzen'],
	['Nobody has translated this 3', 'Nobody has translated this 3'],
])('"%s" is said as "%s"', (english, said) => expect(german.say(english)).toBe(said));

test('windows are translated, but not what people have written in them', () => {
	const window = {
		...{ id: 1, jsontype: 'dialog', type: 'dialog', title: 'Find and Replace' },
		children: [
			{ type: 'edit', id: 'term', text: 'Properties', aria: { label: 'Properties' } },
			{ type: 'treelistbox', id: 'headings', entries: [{ row: 0, columns: [{ text: 'Properties' }] }] },
			{ type: 'listbox', id: 'kind', entries: ['Subtitle'] },
		],
	};
	const said = jsDialog.read(german.translate(jsDialog.write(window)));
	const [term, headings, kind] = window.children;
	expect(said).toEqual({
		...window,
		title: 'Suchen und Ersetzen',
		children: [{ ...term, aria: { label: 'Eigenschaften' } }, headings, { ...kind, entries: ['Untertitel'] }],
	});
	const font = stateChanged.write({ commandName: '.vyx:CharFontName', state: 'Properties' });
	expect(german.translate(font)).toBe(font);
});

test('a page in a language without a table gets English', () => {
	for (const language of ['', 'xx', '../begun/de', 'en-US']) expect(Translator.for(language)).toBeUndefined();
});
