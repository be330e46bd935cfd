/** Fields with a list, for numbers and for longer texts. */

import type { WidgetJSON } from '../../../src/protocol/dialogs/widgets';

/** One below the other, each with its label before it. */
function rows(id: string, fields: [label: string, field: WidgetJSON][]): WidgetJSON {
	// Each pair becomes two cells of the same row, label first: the pair for 'width' at index 0
	// gives a text 'width-label' at left 0 and the field at left 1, both at top 0. The field is
	// copied, so the object that was passed in stays as it is.
	return {
		type: 'grid',
		id,
		children: fields.flatMap(([text, field], top) => {
			// Made from the field's id, by which the two then refer to each other. So each field
			// that is passed here needs an id that is its own.
			const label = `${field.id}-label`;
			return [
				{
					type: 'fixedtext',
					id: label,
					text,
					labelFor: field.id,
					labelForType: field.type,
					left: 0,
					top,
				},
				{ ...field, labelledBy: label, left: 1, top },
			];
		}),
	};
}

/**
 * The order counts: the font box selects entry 3, which is Georgia when counted from 0, and its
 * text says the same.
 */
const fonts = ['Arial', 'Arial Black', 'Courier', 'Georgia', 'Times', 'Verdana'];
/**
 * Here too the selected entry is given by its place: 1 is Arrow, as in the text of that box.
 */
const lineEnds = ['None', 'Arrow', 'Circle', 'Square', 'Diamond'];

/**
 * Two grids of labelled fields come first; the fields below them that have a label bring it in
 * aria. The font box is long on purpose of its data: 6 names and 200 numbered typefaces make 206
 * entries. Read-only is spelled readOnly for a spin field but readonly for a text of several
 * lines. Formatted content stands in html, while the tags in the last sample stand in text.
 */
export const fieldSamples: WidgetJSON[] = [
	rows('boxes', [
		[
			'~Font:',
			{
				type: 'combobox',
				id: 'font',
				text: 'Georgia',
				entries: [...fonts, ...Array.from({ length: 200 }, (_, at) => `Typeface ${at + 1}`)],
				selectedCount: 1,
				selectedEntries: [3],
				separators: [5],
			},
		],
		['Disabled:', { type: 'combobox', id: 'font-off', text: 'Arial', entries: fonts, enabled: false }],
		[
			'~Line end:',
			{
				type: 'combobox',
				id: 'line-end',
				text: 'Arrow',
				entries: lineEnds,
				selectedCount: 1,
				selectedEntries: [1],
				customEntryRenderer: true,
				renderSelectedEntry: true,
			},
		],
	]),
	rows('number-fields', [
		['~Width:', { type: 'metricfield', id: 'width', value: 2.5, unit: 'cm', min: 0, max: 10, step: 0.1 }],
		['~Angle:', { type: 'formattedfield', id: 'angle', value: -45, text: '-45°', min: -180, max: 180 }],
		[
			'~Line width:',
			{ type: 'linewidthfield', id: 'line-width-field', unit: 'pt', min: 0, max: 50, step: 0.5 },
		],
		['Copies:', { type: 'spinfield', id: 'copies', text: '1', min: 1 }],
		['Disabled:', { type: 'spinfield', id: 'copies-off', text: '1 cm', enabled: false }],
		['Fixed:', { type: 'spinfield', id: 'copies-fixed', text: '50%', readOnly: true }],
	]),
	{
		type: 'multilineedit',
		id: 'remarks',
		text: 'First line\nSecond line',
		rows: 3,
		aria: { label: 'Remarks' },
	},
	{ type: 'multilineedit', id: 'remarks-empty', placeholder: 'Say more', aria: { label: 'More remarks' } },
	{
		type: 'multilineedit',
		id: 'remarks-fixed',
		text: 'Only to copy from',
		readonly: true,
		rows: 2,
		aria: { label: 'Fixed remarks' },
	},
	{
		type: 'multilineedit',
		id: 'rich',
		contenteditable: true,
		html: 'With <b>bold</b> words',
		aria: { label: 'Rich text' },
	},
	{ type: 'emojipicker', id: 'mood', aria: { label: 'Mood' } },
	{ type: 'calendar', id: 'date', year: 2024, month: 2, day: 29 },
	{ type: 'multilineedit', id: 'paragraph', cursor: false, text: 'To read:\n<b>no markup</b>' },
];
