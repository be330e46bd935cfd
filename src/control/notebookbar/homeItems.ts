/** What stands in the bar for each type of document. */

import { _VYX } from '../../app/commandTexts/commandLabel';
import { _ } from '../../core/translate';
import type { WidgetJSON } from '../../protocol/dialogs/widgets';
import type { DocumentType } from '../../protocol/session';
import { describeTableStyles } from '../gallery/tableStyles/description';
import type { OverflowGroupJSON } from './overflowGroup';

export function homeItems(docType: DocumentType): WidgetJSON[] {
	const button = (id: string, command: string): WidgetJSON => ({
		id: `home-${id}`,
		type: 'toolitem',
		command: `.vyx:${command}`,
		text: _VYX(`.vyx:${command}`, docType),
	});
	const splitButton = (id: string, command: string, menu: string): WidgetJSON => ({
		...button(id, command),
		id: `home-${id}:${menu}`,
		type: 'menubutton',
		applyCallback: `.vyx:${command}`,
	});
	const break_ = (id: string): WidgetJSON => ({
		id: `home-${id}-break`,
		type: 'separator',
		orientation: 'vertical',
	});
	const group = (id: string, name: string, icon: string, children: WidgetJSON[]): OverflowGroupJSON => ({
		id: `home-${id}`,
		type: 'overflowgroup',
		name,
		icon,
		children: [{ id: `home-${id}-tools`, type: 'toolbox', children }],
	});
	const gallery = (id: string, label: string): WidgetJSON => ({
		id: `${id}-iconview-list`,
		type: 'iconviewlist',
		children: [{ id, type: 'iconview', allowNoSelection: true, aria: { label } }],
	});
	const items: WidgetJSON[] = [
		group('do', _('History'), 'lc_undo.svg', [button('undo', 'Undo'), button('redo', 'Redo')]),
		break_('undoredo'),
		group('clipboard', _('Clipboard'), 'lc_paste.svg', [
			button('cut', 'Cut'),
			splitButton('copy', 'Copy', 'CopyMenu'),
			splitButton('paste', 'Paste', 'PasteMenu'),
		]),
	];
	const menu = (id: string, text: string): WidgetJSON => ({ id, type: 'menubutton', text });
	if (docType === 'spreadsheet') {
		const functions = (id: string, text: string) =>
			menu(`formulas-${id.toLowerCase()}:${id}FunctionsMenu`, text);
		const tableSwitch = (command: string, text: string): WidgetJSON => ({
			id: `home-${command}`,
			type: 'toolitem',
			command,
			text,
			stateValue: 'true',
		});
		items.push(
			break_('clipboard'),
			group('cells', _('Cells'), 'lc_borderstylemenu.svg', [
				menu('home-borders:BorderStyleMenu', _('Borders')),
				{ ...button('text-to-columns', 'TextToColumns'), text: _('Text to Columns') },
			]),
			break_('cells'),
			describeTableStyles(),
			group('table', _('Table Options'), 'lc_tableheaderrow.svg', [
				tableSwitch('tableheaderrow', _('Header Row')),
				tableSwitch('tablebandedrows', _('Banded Rows')),
			]),
			break_('table'),
			group('functions', _('Functions'), 'lc_morefunctionsmenu.svg', [
				functions('Financial', _('Financial')),
				functions('Logical', _('Logical')),
				functions('Text', _('Text')),
				functions('DateAndTime', _('Date & Time')),
				functions('LookupAndRef', _('Lookup & Ref')),
				functions('MathAndTrig', _('Math & Trig')),
				functions('More', _('More')),
			]),
		);
		return items;
	}
	items.push(break_('resetattributes'), {
		...group('font', _('Font'), 'lc_fontdialog.svg', [
			button('bold', 'Bold'),
			button('italic', 'Italic'),
			button('underline', 'Underline'),
			{ ...button('color', 'Color'), id: 'home-color:ColorPickerMenu' },
		]),
		more: docType === 'text' ? { command: '.vyx:FontDialog' } : undefined,
	});
	if (docType === 'text') {
		items.push(
			break_('font'),
			{
				id: 'home-stylesview-group',
				type: 'overflowgroup',
				name: _('Styles'),
				icon: 'lc_styleapply.svg',
				// The server knows the styles.
				children: [gallery('stylesview', _('Styles'))],
			},
			break_('styles'),
			group('page', _('Page Setup'), 'lc_pagesize.svg', [
				menu('Layout-MarginMenu:MenuMargins', _('Margin')),
				menu('Layout-SizeMenu:MenuPageSizesPennar', _('Size')),
				menu('Layout-OrientationMenu:MenuOrientation', _VYX('.vyx:Orientation', docType)),
			]),
			break_('page'),
			group('insert', _('Insert'), 'lc_insertemoji.svg', [
				{
					id: 'home-emoji',
					type: 'customtoolitem',
					command: 'insertemoji',
					text: _('Emoji'),
					readOnlyDisabled: true,
				},
				button('insert-symbol', 'InsertSymbol'),
			]),
			break_('insert'),
			group('find', _('Find'), 'lc_searchdialog.svg', [button('search-dialog', 'SearchDialog')]),
			break_('search-dialog'),
			group('review', _('Review'), 'lc_wordcountdialog.svg', [
				button('spelling', 'SpellingAndGrammarDialog'),
				button('word-count', 'WordCountDialog'),
			]),
		);
	}
	return items;
}
