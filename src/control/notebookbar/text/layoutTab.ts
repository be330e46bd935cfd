/** Pages, columns and breaks, and how text and objects stand to each other. */

import { _VYX } from '../../../app/commandTexts/commandLabel';
import { _ } from '../../../core/translate';
import type { KeyTip, WidgetJSON } from '../../../protocol/dialogs/widgets';
import { commandItems, group, more, separator, stacked, stayingTip } from '../ribbonItems';
import { keyTip } from '../ribbonTab';
import { alignRows, arrangeRows, wrapRows } from './objectPlacement';

/**
 * Gathers page setup, breaks, line and hyphenation settings and the placement of objects into the
 * layout tab. The page menus are built by a local helper, the plain commands by the two builder
 * sets, and the rows for wrapping, aligning and arranging come from the shared placement functions
 * under the prefix 'layout'. The result is a flat list that is the same on each call, apart from
 * translated texts.
 */
export function layoutTab(): WidgetJSON[] {
	const { small, big } = commandItems('text');
	const everywhere = commandItems();
	// These buttons have no command of their own, just an id, a text and a key tip. The id joins
	// the button's name and a menu name with a colon, as in 'Layout-MarginMenu:MenuMargins'.
	const page = (id: string, text: string, accessibility: KeyTip): WidgetJSON => ({
		id,
		type: 'menubutton',
		text,
		accessibility,
	});
	// The shared rows are adjusted for this tab. wrapRows gets the same letters as its group, in
	// place of its default 'TW'. arrangeRows gets its own order of commands, which pairs
	// ObjectForwardOne with BringToFront and ObjectBackOne with SendToBack. Since that list is
	// given, the default that asks for the document type is not evaluated.
	return [
		group(
			'layout-page',
			_('Page Setup'),
			keyTip('SP', 'T'),
			[
				page('Layout-MarginMenu:MenuMargins', _('Margin'), keyTip('M', '8')),
				page('Layout-SizeMenu:MenuPageSizesPennar', _('Size'), keyTip('SZ', 'R')),
				page('Layout-OrientationMenu:MenuOrientation', _VYX('.vyx:Orientation', 'text'), keyTip('OI', '4')),
			],
			more('.vyx:PageDialog', stayingTip('SP', 'T')),
		),
		separator('layout-pagedialog'),
		big('layout-format-columns', 'FormatColumns', stayingTip('J', 'HS')),
		separator('layout-formatcolumns'),
		stacked(
			small('layout-insert-page-break', 'InsertPagebreak', keyTip('IB', 'US')),
			small('layout-insert-break', 'InsertBreak', stayingTip('IK', 'UM')),
		),
		separator('layout-insertbreak'),
		stacked(
			small('layout-hyphenate', 'Hyphenate', keyTip('H', 'I')),
			small('layout-line-numbering-dialog', 'LineNumberingDialog', keyTip('LN')),
		),
		separator('layout-linenumberingdialog'),
		stacked(
			small('layout-title-page-dialog', 'TitlePageDialog', keyTip('TP', 'DB')),
			small('layout-watermark', 'Watermark', stayingTip('WM')),
		),
		separator('layout-watermark'),
		everywhere.big('layout-select-all', 'SelectAll', keyTip('SA')),
		separator('layout-selectall'),
		group('layout-wrap', _('Wrap'), stayingTip('TW', 'WW'), [
			stacked(...wrapRows('layout', keyTip('TW', 'WW'))),
		]),
		separator('layout-wrapright'),
		stacked(
			everywhere.small('layout-contour-dialog', 'ContourDialog', stayingTip('CD')),
			everywhere.small('layout-text-wrap', 'TextWrap', stayingTip('XW')),
		),
		group(
			'layout-align',
			_('Align'),
			stayingTip('OL'),
			[stacked(...alignRows('layout', 'text'))],
			more('.vyx:TransformDialog', keyTip('AL')),
		),
		separator('layout-aligndown'),
		group(
			'layout-arrange',
			_('Arrange'),
			stayingTip('OF'),
			[
				stacked(
					...arrangeRows('layout', 'text', [
						'ObjectForwardOne',
						'BringToFront',
						'ObjectBackOne',
						'SendToBack',
					]),
				),
			],
			more('.vyx:TransformDialog', keyTip('AR')),
		),
	];
}
