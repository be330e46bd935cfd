/** Views of pictures, from which people pick. The window answers what they do in them (`GalleryAnswers.ts`). */

import type { IconViewEntry, IconViewJSON } from '../../../src/protocol/dialogs/iconViews';

/**
 * Describes views of pictures, from a very long one to one without entries. A helper fills in
 * type, id and label, and each view adds its own properties. Entries marked ondemand come without
 * their picture here.
 */
const view = (id: string, label: string, more: Partial<IconViewJSON>): IconViewJSON => ({
	type: 'iconview',
	id,
	aria: { label },
	...more,
});

/**
 * Both tool views share this array, so a change to an entry shows in the enabled and in the
 * disabled one.
 */
const commands = ['Bold', 'Italic', 'Underline', 'Undo', 'Redo'].map(
	(name, row): IconViewEntry => ({ row, text: name, command: `.vyx:${name}`, width: 24, height: 24 }),
);

/** From the arrows on, as Unicode has them. */
const FIRST_SYMBOL = 0x2190;

/**
 * A row is the entry's place in its array, with separators counted: Title is 1 after the first
 * separator, and Text is 4 after the second.
 */
export const gallerySamples: IconViewJSON[] = [
	view('symbols', 'Symbols', {
		notifytoprowscrolled: true,
		entries: Array.from({ length: 2000 }, (_, row) => {
			// Row 16 gives U+21A0, and the last one, 1999, gives U+295F.
			const text = String.fromCodePoint(FIRST_SYMBOL + row);
			return { row, text, tooltip: `Symbol ${row}`, ondemand: true, width: 32, height: 28 };
		}),
	}),
	view('styles-to-pick', 'Styles', {
		textWithIconEnabled: true,
		singleclickactivate: true,
		entries: [
			{ separator: true, text: 'Headings' },
			...['Title', 'Heading'].map((text, at) => ({ row: at + 1, text, ondemand: true })),
			{ separator: true },
			{ row: 4, text: 'Text', ondemand: true, selected: true },
		],
	}),
	view('tools', 'Tools', { selectionmode: 'multiple', allowNoSelection: true, entries: commands }),
	view('tools-without-use', 'Tools that are disabled', { enabled: false, entries: commands }),
	view('no-pictures', 'No pictures', {}),
];
