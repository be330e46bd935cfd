/** What can be done to a sheet, in the menu of its tab. */

import { app } from '../../../core/app';
import { _ } from '../../../core/translate';
import { type OwnEntry, openOwnMenu } from '../../jsdialog/dropdown/ownMenu';
import type { SheetTabs } from './SheetTabs';
import { colourSheet, moveSheet, orderForSheet } from './sheetOrders';

/**
 * A function, so that the names are translated when a menu opens and not while the module loads.
 */
const colours = (): [name: string, colour: number][] => [
	[_('Red'), 0xd93025],
	[_('Orange'), 0xe8710a],
	[_('Yellow'), 0xf2b705],
	[_('Green'), 0x1e8e3e],
	[_('Teal'), 0x129eaf],
	[_('Blue'), 0x1a73e8],
	[_('Purple'), 0x9334e6],
	[_('Grey'), 0x7f868e],
];

export function openTabMenu(tabs: SheetTabs, tab: HTMLElement, hash: string): void {
	openOwnMenu('sheet-tab-menu', tab, entriesFor(tabs, hash), 'top-start');
}

/**
 * Ticks and enabled states are worked out once, as the menu opens. The `run` functions read
 * `_tabForContextMenu` again or go by the hash, so they still meet the right sheet if the order
 * has changed by the time of the click.
 */
function entriesFor(tabs: SheetTabs, hash: string): OwnEntry[] {
	const { tavlo, map } = app;
	const index = tabs._tabForContextMenu;
	// Hidden sheets don't count: with one visible and three hidden, both Hide and Delete are
	// disabled.
	const isOnlyOne = tavlo.getVisiblePartCount() < 2;
	// The nearest index on that side that isn't hidden. With sheet 1 hidden, a step of -1 from 2
	// passes 1 and gives 0. From the first sheet it gives -1, which `move` takes as no place to
	// go.
	const beside = (step: 1 | -1) => {
		let at = tabs._tabForContextMenu + step;
		while (tavlo.isPartHidden(at)) at += step;
		return at;
	};
	const move = (text: string, step: 1 | -1): OwnEntry => ({
		text,
		enabled: beside(step) >= 0 && beside(step) < map._docLayer._parts,
		run: () => moveSheet(hash, beside(step)),
	});
	return [
		{ text: _('Insert Sheet Before'), run: () => map.insertPage(Math.max(0, tabs._tabForContextMenu)) },
		{
			text: _('Insert Sheet After'),
			// Indexes include hidden sheets: after sheet 1 the new one gets 2, even if the sheet
			// at 2 is hidden.
			run: () => map.insertPage(tabs._tabForContextMenu + 1),
			separatorAfter: true,
		},
		{
			text: _('Rename'),
			shortcut: window.mode.isDesktop() ? 'F2' : undefined,
			run: () => tabs.rename(hash),
		},
		{ text: _('Duplicate'), run: () => orderForSheet('duplicate', hash) },
		move(_('Move Left'), -1),
		move(_('Move Right'), 1),
		{ text: _('Tab Color'), items: colourEntries(hash, tavlo.getPartColor(index)), separatorAfter: true },
		{
			text: _('Protect Sheet'),
			checked: tavlo.isPartProtected(index),
			// The same order goes out whether or not the entry is ticked.
			run: () => orderForSheet('protect', hash),
		},
		{ text: _('Hide'), enabled: !isOnlyOne, run: () => orderForSheet('hide', hash) },
		{ text: _('Delete'), enabled: !isOnlyOne, run: () => tabs._deleteSheet() },
	];
}

function colourEntries(hash: string, current?: string): OwnEntry[] {
	// '#1a73e8' is parsed as hexadecimal and equals 0x1a73e8. Without a colour the text '-1' gives
	// -1, which is the value of the entry for no colour, so that one is ticked.
	const isCurrent = (colour: number) => Number.parseInt(current?.replace('#', '') ?? '-1', 16) === colour;
	const entry = (text: string, colour: number): OwnEntry => ({
		text,
		checked: isCurrent(colour),
		run: () => colourSheet(hash, colour),
	});
	return [
		{ ...entry(_('No Color'), -1), separatorAfter: true },
		...colours().map(([text, colour]) => ({
			...entry(text, colour),
			customRenderer(_row: HTMLElement, label: HTMLElement) {
				const sample = document.createElement('span');
				sample.className = 'sheet-colour-sample';
				// Leading zeros get lost in `toString`: 0x00ff00 would become 'ff00', which CSS
				// reads as a short form with transparency. Padding keeps six digits.
				sample.style.backgroundColor = `#${colour.toString(16).padStart(6, '0')}`;
				label.prepend(sample);
			},
		})),
	];
}
