/**
 * The row below the cells: a list of all sheets, a button for another one, the tabs, and two buttons that scroll
 * those. Phones have no need of the last: there fingers move the tabs.
 */

import { app } from '../../../core/app';
import { _ } from '../../../core/translate';
import type { DocumentView } from '../../../map/DocumentView';
import { type FocusRegion, panes } from '../../../map/view/focusRing';
import { JSDialogBuilder } from '../../jsdialog/builder/JSDialogBuilder';
import { part } from '../../jsdialog/layout/frames';
import { SheetTabs } from './SheetTabs';
import { fillSheetList, sheetListMenu } from './sheetList';
import './sheetsBar.css';

export function addSheetsBar(map: DocumentView, hasScrollButtons: boolean): void {
	const bar = document.getElementById('spreadsheet-toolbar')!;
	bar.role = 'region';
	bar.ariaLabel = _('Sheets');
	// Who presses something here goes on typing where they were.
	bar.addEventListener('mousedown', (event) => {
		if (!(event.target as HTMLElement).isContentEditable) event.preventDefault();
	});
	const builder = new JSDialogBuilder({
		map,
		cssClass: 'toolbar',
		suffix: 'sheets',
		callback(type, event, _object, data) {
			if (type === 'menubutton' && event === 'select') tabs.choose(String(data));
			return true;
		},
	});
	const buttons = part('div', 'sheet-buttons', bar);
	fillSheetList(map);
	builder.build(buttons, [
		{
			id: `sheetlist:${sheetListMenu}`,
			type: 'menubutton',
			text: _('All Sheets'),
			icon: 'lc_sheetlist.svg',
			noLabel: true,
		},
		action('insertsheet', _('Add Sheet'), 'lc_insertsheet.svg'),
	]);
	const tabs = new SheetTabs(map, bar);
	map.tabsControl = tabs;
	map.on('updateparts', () => fillSheetList(map), map.signal);
	if (hasScrollButtons) {
		const scrollButtons = part('div', 'sheet-buttons sheet-scroll-buttons', bar);
		builder.build(scrollButtons, [
			action('prevrecord', _('Scroll Left'), 'lc_prevrecord.svg'),
			action('nextrecord', _('Scroll Right'), 'lc_nextrecord.svg'),
		]);
		showWhereNeeded(scrollButtons, tabs.strip);
	}
	panes.push(regionOf(bar));
	const followPermission = () => bar.classList.toggle('reading', !map.isEditMode());
	app.events.on('updatepermission', followPermission, map.signal);
	followPermission();
}

/** They keep their room: else the strip would be long enough without them, and too short with them. */
function showWhereNeeded(scrollButtons: HTMLElement, strip: HTMLElement): void {
	const follow = () => scrollButtons.classList.toggle('idle', strip.scrollWidth <= strip.clientWidth);
	new ResizeObserver(follow).observe(strip);
}

const action = (id: string, text: string, icon: string) => ({
	id,
	type: 'customtoolitem',
	text,
	icon,
	noLabel: true,
});

/** For F6. */
function regionOf(bar: HTMLElement): FocusRegion {
	const hasFocus = () => document.activeElement?.classList.contains('spreadsheet-tab') ?? false;
	return {
		available: () => bar.checkVisibility(),
		hasFocus,
		focus() {
			bar.querySelector<HTMLElement>('.spreadsheet-tab-selected')?.focus();
			return hasFocus();
		},
	};
}
