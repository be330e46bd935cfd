/** What stands in the bar for each type of document. */

import { _VYX } from '../../app/commandTexts/commandLabel';
import { _ } from '../../core/translate';
import type { WidgetJSON } from '../../protocol/dialogs/widgets';
import type { DocumentType } from '../../protocol/session';

export function homeItems(docType: DocumentType): WidgetJSON[] {
	const button = (id: string, command: string): WidgetJSON => ({
		id: `home-${id}`,
		type: 'toolitem',
		command: `.vyx:${command}`,
		text: _VYX(`.vyx:${command}`, docType),
	});
	const break_ = (id: string): WidgetJSON => ({
		id: `home-${id}-break`,
		type: 'separator',
		orientation: 'vertical',
	});
	const group = (id: string, label: string, children: WidgetJSON[]): WidgetJSON => ({
		id: `home-${id}`,
		type: 'toolbox',
		aria: { label },
		children,
	});
	const items = [
		group('do', _('History'), [button('undo', 'Undo'), button('redo', 'Redo')]),
		break_('undoredo'),
		group('clipboard', _('Clipboard'), [
			button('cut', 'Cut'),
			button('copy', 'Copy'),
			button('paste', 'Paste'),
		]),
	];
	if (docType === 'spreadsheet') return items;
	items.push(
		break_('resetattributes'),
		group('font', _('Font'), [
			button('bold', 'Bold'),
			button('italic', 'Italic'),
			button('underline', 'Underline'),
			{ ...button('color', 'Color'), id: 'home-color:ColorPickerMenu' },
		]),
	);
	if (docType === 'text') {
		const menu = (id: string, text: string): WidgetJSON => ({ id, type: 'menubutton', text });
		items.push(
			break_('font'),
			group('page', _('Page Setup'), [
				menu('Layout-MarginMenu:MenuMargins', _('Margin')),
				menu('Layout-SizeMenu:MenuPageSizesPennar', _('Size')),
				menu('Layout-OrientationMenu:MenuOrientation', _VYX('.vyx:Orientation', docType)),
			]),
			break_('page'),
			group('review', _('Review'), [button('word-count', 'WordCountDialog')]),
		);
	}
	return items;
}
