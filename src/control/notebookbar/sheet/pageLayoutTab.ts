/** How a sheet comes onto paper. */

import { _ } from '../../../core/translate';
import type { WidgetJSON } from '../../../protocol/dialogs/widgets';
import { bigAction, commandItems, group, separator, stayingTip } from '../ribbonItems';
import { keyTip } from '../ribbonTab';

export function pageLayoutTab(): WidgetJSON[] {
	const { big } = commandItems('spreadsheet');
	// Here the command is written in full with .vyx:, and text and icon are given by hand. All
	// five parameters are strings, so the type check doesn't notice when two of them are swapped.
	const menu = (id: string, command: string, text: string, letters: string, icon: string): WidgetJSON => ({
		id,
		type: 'menubutton',
		command,
		text,
		icon,
		accessibility: stayingTip(letters),
	});
	// The page sizes have a menu for sheets alone, MenuPageSizesTavlo. The button for right to
	// left belongs to neither group and so has separators on both sides. The two print buttons run
	// plain actions and name no command for their state. Their tips PS and PA share the first
	// letter with PR of the group, so P alone must stay unused here. S alone is likewise the
	// beginning of SZ.
	return [
		group(
			'pagelayout-page',
			_('Page Setup'),
			stayingTip('M'),
			[
				menu('pagelayout-margins:MenuMargins', '.vyx:TavloPageMargin', _('Margin'), 'M', 'lc_pagemargin.svg'),
				menu('pagelayout-size:MenuPageSizesTavlo', '.vyx:TavloPageSize', _('Size'), 'SZ', 'lc_pagesize.svg'),
				menu(
					'pagelayout-orientation:MenuOrientation',
					'.vyx:Orientation',
					_('Orientation'),
					'O',
					'lc_orientation.svg',
				),
				big('pagelayout-headers', 'EditHeaderAndFooter', stayingTip('H'), { text: _('Header & Footer') }),
			],
			{ icon: 'lc_pagedialog.svg' },
		),
		separator('pagelayout-page'),
		big('pagelayout-right-to-left', 'SheetRightToLeft', keyTip('R')),
		separator('pagelayout-right-to-left'),
		group(
			'pagelayout-print',
			_('Print'),
			stayingTip('PR'),
			[
				menu(
					'pagelayout-ranges:MenuPrintRanges',
					'.vyx:DefinePrintArea',
					_('Print Ranges'),
					'PR',
					'lc_menuprintranges.svg',
				),
				bigAction('pagelayout-print-sheet', _('Print Active Sheet'), keyTip('PS'), {
					command: 'print-active-sheet',
				}),
				bigAction('pagelayout-print-all', _('Print All Sheets'), keyTip('PA'), {
					command: 'print-all-sheets',
				}),
			],
			{ icon: 'lc_print.svg' },
		),
	];
}
