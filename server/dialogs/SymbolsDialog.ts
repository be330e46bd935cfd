/** Every character that the documents' font has, to be put into the text. The window stays open for more of them. */

import type { IconViewEntry, IconViewJSON } from '../../src/protocol/dialogs/iconViews';
import type { WidgetEvent } from '../../src/protocol/dialogs/windows';
import { VYXKey } from '../../src/protocol/keys';
import { drawText } from '../layout/drawnText';
import { readPlain } from '../text/copying/html';
import type { TextView } from '../text/TextView';
import { type } from '../text/writing/editing';
import { close, type DialogContent, DialogWindow, dialogWith } from './DialogWindow';

/** Stretches of characters by their numbers. What can't stand alone in them is left out. */
const sets: [name: string, stretches: string][] = [
	[
		'Signs',
		'21-2f 3a-40 5b-60 7b-7e a1-bf d7 f7 2010 2013-2014 2018-201a 201c-201e 2020 2022 2026 2032-2033 ' +
			'2039-203a 2044 2113 2116 2122 2191 2193 2212 2215 25cc',
	],
	['Currencies', '20a0-20be'],
	['Latin letters', 'c0-d6 d8-f6 f8-24f 1e00-1eff 2c60-2c7f a720-a7ae a7b0-a7b7 a7f7-a7ff'],
	['Phonetic letters', '250-2cc 2ce-2d7 2da 2dc-2ff 1d00-1dbf'],
	['Greek letters', '370-3ff 1f00-1fff'],
	['Cyrillic letters', '400-52f 1c80-1c88 a640-a66e a67e-a69d'],
	['Hebrew letters', '5d0-5ea 5f0-5f4 fb1d-fb4f'],
];

/**
 * Width and height of an entry's picture alike.
 */
const SIZE = 34;

/**
 * Reads hexadecimal numbers and stretches with both ends included: '21-2f' gives 15 characters,
 * from '!' to '/'. A number alone, such as 'd7', is its own last one and gives one.
 */
function symbolsIn(stretches: string): string[] {
	return stretches.split(' ').flatMap((stretch) => {
		const [first, last = first] = stretch.split('-').map((number) => Number.parseInt(number, 16));
		const symbols = Array.from({ length: last - first + 1 }, (_, at) => String.fromCodePoint(first + at));
		// Drops combining marks, control, format and unassigned characters, and blanks. The soft
		// hyphen, ad, lies within 'a1-bf' and is left out this way.
		return symbols.filter((symbol) => !/[\p{M}\p{C}\p{Z}]/u.test(symbol));
	});
}

/** The page names entries by their places in this. */
const entries = sets
	.flatMap(([name, stretches]): IconViewEntry[] => [
		{ separator: true, text: name },
		...symbolsIn(stretches).map((text) => {
			// For 'é' the number is e9, which is shown as U+00E9. Longer numbers keep all their
			// digits.
			const tooltip = `${text}  U+${text.codePointAt(0)!.toString(16).toUpperCase().padStart(4, '0')}`;
			return { text, tooltip, ondemand: true, width: SIZE, height: SIZE };
		}),
	])
	.map((entry, row) => ({ ...entry, row }));

/**
 * Names of sets and characters share one list, and the chosen place in it is what gets inserted.
 * Pictures are drawn only for entries the page asks for.
 */
export class SymbolsDialog extends DialogWindow<TextView> {
	/**
	 * Row 0 is the name of the first set, so the first character is at 1.
	 */
	private chosen = 1;

	protected override describe(): DialogContent {
		return {
			...dialogWith(
				[close, { id: 'insert', text: '~Insert' }],
				'SpecialCharactersDialog',
				'Special Characters',
				[
					{
						type: 'container',
						id: 'choice-of-set',
						children: [
							{ type: 'fixedtext', id: 'set-label', text: '~Go to:', labelFor: 'set' },
							{
								type: 'listbox',
								id: 'set',
								labelledBy: 'set-label',
								entries: sets.map(([name]) => name),
								selectedEntries: [0],
							},
						],
					},
					this.symbols(),
				],
			),
			init_focus_id: 'symbols',
		};
	}

	override onEvent({ id, cmd, data }: WidgetEvent): void {
		if (id === 'insert' && cmd === 'click') this.insert();
		if (id === 'set' && cmd === 'selected') {
			const [name] = sets[Number.parseInt(data, 10)] ?? [];
			// The separator with the name of the set, and one further to its first character.
			this.chosen = entries.findIndex(({ separator, text }) => separator && text === name) + 1;
			// A new view begins with what is selected.
			this.update(this.symbols());
		}
		if (id !== 'symbols') return;
		// A row for most events, but for a key press the number of the key, which is why that one
		// is compared with RETURN below and not looked up.
		const position = Number.parseInt(data, 10);
		// A row outside the list is ignored, so the choice made before stays.
		if (cmd === 'select' && entries[position]) {
			this.chosen = position;
			this.order({ control_id: id, action_type: 'select', position });
		}
		if (cmd === 'activate' || (cmd === 'keypress' && position === VYXKey.RETURN)) this.insert();
		if (cmd === 'render_entry' && entries[position]?.text) {
			const { onDarkPage } = this.view;
			// The ink depends on the page at the time of the request. Where no picture can be
			// made, nothing is sent.
			const image = drawText(entries[position].text, { width: SIZE, height: SIZE, size: 22, onDarkPage });
			if (image) this.order({ control_id: id, action_type: 'entrypicture', position, image });
		}
	}

	private symbols(): IconViewJSON {
		// Entries are copied with their selection, since the list itself belongs to the module and
		// all windows of this kind share it.
		return {
			type: 'iconview',
			id: 'symbols',
			aria: { label: 'Characters' },
			entries: entries.map((entry) => ({ ...entry, selected: entry.row === this.chosen })),
		};
	}

	private insert(): void {
		// Relies on the chosen row having a text. Goes through the same typing as other plain
		// text, at the selection of the view.
		type(this.view, readPlain(entries[this.chosen].text!));
	}
}
