/** What stands in the Home tab of each type of document. */

import { _ } from '../../core/translate';
import type { WidgetJSON } from '../../protocol/dialogs/widgets';
import type { DocumentType } from '../../protocol/session';
import { describeTableStyles } from '../gallery/tableStyles/description';
import { group, rows, separator, tool, toolbox } from './ribbonItems';
import { keyTip } from './ribbonTab';

export function homeItems(docType: DocumentType): WidgetJSON[] {
	const items = [...historyAndClipboard(docType), separator('home-clipboard')];
	if (docType === 'spreadsheet') return [...items, ...cellItems()];
	items.push(fontGroup(docType));
	return docType === 'text' ? [...items, ...textItems()] : items;
}

function historyAndClipboard(docType: DocumentType): WidgetJSON[] {
	const undo = tool('home-undo', '.vyx:Undo', docType, keyTip('ZZ'));
	const redo = tool('home-redo', '.vyx:Redo', docType, keyTip('O', 'W'));
	const cut = tool('home-cut', '.vyx:Cut', docType, keyTip('X'));
	const splitButton = (id: string, command: string, letters: string) =>
		tool(id, command, docType, keyTip(letters), { type: 'menubutton', applyCallback: command });
	return [
		{ id: 'home-do', ...rows(toolbox(undo), toolbox(redo)) },
		separator('home-undoredo'),
		group('home-clipboard', _('Clipboard'), keyTip('V'), [
			splitButton('home-paste:PasteMenu', '.vyx:Paste', 'V'),
			rows(toolbox(cut), toolbox(splitButton('home-copy:CopyMenu', '.vyx:Copy', 'C'))),
		]),
	];
}

function fontGroup(docType: DocumentType): WidgetJSON {
	const button = (id: string, command: string, letters: string) =>
		tool(id, command, docType, keyTip(letters));
	const buttons = rows(
		toolbox(button('home-bold', '.vyx:Bold', '1'), button('home-italic', '.vyx:Italic', '2')),
		toolbox(
			button('home-underline', '.vyx:Underline', '3'),
			button('home-color:ColorPickerMenu', '.vyx:Color', 'FC'),
		),
	);
	const more = docType === 'text' ? { command: '.vyx:FontDialog', accessibility: keyTip('MF') } : undefined;
	return group('home-font', _('Font'), keyTip('FF'), [buttons], { icon: 'lc_fontdialog.svg', more });
}

function cellItems(): WidgetJSON[] {
	const menu = (id: string, text: string, letters: string): WidgetJSON => ({
		id,
		type: 'menubutton',
		text,
		accessibility: keyTip(letters),
	});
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
	return [
		group('home-cells', _('Cells'), keyTip('BO'), [
			menu('home-borders:BorderStyleMenu', _('Borders'), 'BO'),
			tool('home-text-to-columns', '.vyx:TextToColumns', 'spreadsheet', keyTip('TC'), {
				type: 'bigtoolitem',
				text: _('Text to Columns'),
			}),
		]),
		separator('home-cells'),
		describeTableStyles(),
		group('home-table', _('Table Options'), keyTip('HR'), [
			rows(
				tableSwitch('tableheaderrow', _('Header Row'), 'HR'),
				tableSwitch('tablebandedrows', _('Banded Rows'), 'BR'),
			),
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

function textItems(): WidgetJSON[] {
	const styles = { id: 'stylesview', type: 'iconview', allowNoSelection: true, aria: { label: _('Styles') } };
	const menu = (id: string, text: string, letters: string): WidgetJSON => ({
		id,
		type: 'menubutton',
		text,
		accessibility: keyTip(letters),
	});
	const dialog = (id: string, command: string, letters: string) =>
		tool(id, command, 'text', keyTip(letters, null, false), { type: 'bigtoolitem' });
	return [
		separator('home-font'),
		{
			id: 'home-stylesview-group',
			type: 'overflowgroup',
			name: _('Styles'),
			icon: 'lc_styleapply.svg',
			// The server knows the styles.
			children: [
				{
					id: 'stylesview-iconview-list',
					type: 'iconviewlist',
					accessibility: keyTip('SD', null, false),
					children: [styles],
				},
			],
		},
		separator('home-styles'),
		group('home-page', _('Page Setup'), keyTip('PM'), [
			menu('Layout-MarginMenu:MenuMargins', _('Margin'), 'PM'),
			menu('Layout-SizeMenu:MenuPageSizesPennar', _('Size'), 'PS'),
			menu('Layout-OrientationMenu:MenuOrientation', _('Orientation'), 'PO'),
		]),
		separator('home-page'),
		{
			id: 'home-emoji',
			type: 'bigcustomtoolitem',
			command: 'insertemoji',
			text: _('Emoji'),
			readOnlyDisabled: true,
			accessibility: keyTip('IE', null, false),
		},
		dialog('home-search-dialog', '.vyx:SearchDialog', 'FD'),
		dialog('home-spelling', '.vyx:SpellingAndGrammarDialog', 'SP'),
		dialog('home-word-count', '.vyx:WordCountDialog', 'WC'),
	];
}
