/** What stands on the Home tab of sheets, slides and drawings. */

import { _ } from '../../core/translate';
import type { WidgetJSON } from '../../protocol/dialogs/widgets';
import type { DocumentType } from '../../protocol/session';
import { describeTableStyles } from '../gallery/tableStyles/description';
import { commandItems, group, separator, stacked } from './ribbonItems';
import { keyTip } from './ribbonTab';

/**
 * Describes the Home page as plain widget data; nothing is built here. Undo, redo and the
 * clipboard come first whatever the document type. A spreadsheet then gets cells, table styles,
 * table options and functions, while any other type gets a single font group. The document type
 * also goes to `commandItems`, which picks the labels by it.
 */
export function homeItems(docType: DocumentType): WidgetJSON[] {
	// The separator's id becomes `home-clipboard-break`, so it doesn't clash with the group
	// `home-clipboard`.
	const items = [...historyAndClipboard(docType), separator('home-clipboard')];
	return [...items, ...(docType === 'spreadsheet' ? cellItems() : [fontGroup(docType)])];
}

function historyAndClipboard(docType: DocumentType): WidgetJSON[] {
	const { small, menu } = commandItems(docType);
	return [
		{
			...stacked(small('home-undo', 'Undo', keyTip('ZZ')), small('home-redo', 'Redo', keyTip('O', 'W'))),
			id: 'home-do',
		},
		separator('home-undoredo'),
		group('home-clipboard', _('Clipboard'), keyTip('V'), [
			menu('home-paste:PasteMenu', 'Paste', keyTip('V'), { applyCallback: '.vyx:Paste' }),
			stacked(
				small('home-cut', 'Cut', keyTip('X')),
				menu('home-copy:CopyMenu', 'Copy', keyTip('C'), { noLabel: true, applyCallback: '.vyx:Copy' }),
			),
		]),
	];
}

function fontGroup(docType: DocumentType): WidgetJSON {
	const { small } = commandItems(docType);
	// Each array is one row: bold and italic above, underline and color below.
	const buttons = stacked(
		[small('home-bold', 'Bold', keyTip('1')), small('home-italic', 'Italic', keyTip('2'))],
		[
			small('home-underline', 'Underline', keyTip('3')),
			small('home-color:ColorPickerMenu', 'Color', keyTip('FC')),
		],
	);
	// Without this icon the button of the folded group would show that of its first tool, Bold.
	return group('home-font', _('Font'), keyTip('FF'), [buttons], { icon: 'lc_fontdialog.svg' });
}

function cellItems(): WidgetJSON[] {
	// These have no `command`. The Cells group has no icon either, so its folded button gets one
	// from what stands behind the ":" of its first item, `BorderStyleMenu`.
	const menu = (id: string, text: string, letters: string): WidgetJSON => ({
		id,
		type: 'menubutton',
		text,
		accessibility: keyTip(letters),
	});
	// `DateAndTime` gives `formulas-dateandtime:DateAndTimeFunctionsMenu`: only the part before
	// the ":" is put in lower case.
	const functions = (kind: string, text: string, letters: string) =>
		menu(`formulas-${kind.toLowerCase()}:${kind}FunctionsMenu`, text, letters);
	const tableSwitch = (command: string, text: string, letters: string): WidgetJSON => ({
		id: `home-${command}`,
		type: 'toolitem',
		command,
		text,
		inlineLabel: true,
		stateValue: 'true',
		accessibility: keyTip(letters),
	});
	// The `text` passed for `TextToColumns` replaces the label of the command, because further
	// properties are spread last.
	return [
		group('home-cells', _('Cells'), keyTip('BO'), [
			menu('home-borders:BorderStyleMenu', _('Borders'), 'BO'),
			commandItems().big('home-text-to-columns', 'TextToColumns', keyTip('TC'), {
				text: _('Text to Columns'),
			}),
		]),
		separator('home-cells'),
		describeTableStyles(),
		group('home-table', _('Table Options'), keyTip('HR'), [
			{
				type: 'container',
				vertical: 'true',
				// In toolboxes they would have no labels.
				children: [
					tableSwitch('tableheaderrow', _('Header Row'), 'HR'),
					tableSwitch('tablebandedrows', _('Banded Rows'), 'BR'),
				],
			},
		]),
		separator('home-table'),
		group(
			'home-functions',
			_('Functions'),
			keyTip('FI'),
			[
				functions('Financial', _('Financial'), 'FI'),
				functions('Logical', _('Logical'), 'FL'),
				functions('Text', _('Text'), 'FT'),
				functions('DateAndTime', _('Date & Time'), 'FD'),
				functions('LookupAndRef', _('Lookup & Ref'), 'FR'),
				functions('MathAndTrig', _('Math & Trig'), 'FM'),
				functions('More', _('More'), 'FO'),
			],
			{ icon: 'lc_morefunctionsmenu.svg' },
		),
	];
}
