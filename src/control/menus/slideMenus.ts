/** The layouts of slides, for new ones and for those that are there. */

import { app } from '../../core/app';
import { _ } from '../../core/translate';
import type { WidgetJSON } from '../../protocol/dialogs/widgets';
import { showSettings } from '../../protocol/slides/show';
import type { DropdownEntry } from '../jsdialog/dropdown/DropdownEntry';
import { type Menu, separator, widgetMenu } from './menuEntries';
import { Styles } from './Styles';

/** In the order of the menu. */
const order = [20, 0, 1, 3, 19, 32, 15, 12, 16, 14, 18, 34, 27, 28, 29, 30];
const layouts = order.map((layout) => {
	// The `!` relies on each number in `order` having its layout in Styles. One without would
	// throw here, while the module loads, and take all menus of this module with it.
	const { translatedName } = Styles.slidraLayout.find(({ id }) => id === layout)!;
	return [layout, translatedName] as const;
});
/**
 * The 16 layouts fill four rows of four. The number of rows is a plain division, so the length of
 * `order` has to stay a multiple of this.
 */
const COLUMNS = 4;

function generateLayoutPopupGrid(command: 'InsertPage' | 'AssignLayout'): WidgetJSON {
	return {
		id: 'slidelayoutgrid',
		type: 'grid',
		cols: COLUMNS,
		rows: layouts.length / COLUMNS,
		children: layouts.map(([layout, text], position) => {
			// Filled row by row: position 6 is row 1, column 2, so its index is '1:2', and it
			// holds layout 15.
			const [row, column] = [Math.floor(position / COLUMNS), position % COLUMNS];
			return {
				id: `layout${position}`,
				type: 'toolitem',
				command: `.vyx:${command}?WhatLayout:long=${layout}`,
				text,
				noLabel: true,
				left: column,
				top: row,
				tabIndex: 0,
				index: `${row}:${column}`,
				// A new slide has no layout yet.
				...(command === 'AssignLayout' && {
					stateCommand: '.vyx:AssignLayout',
					stateValue: String(layout),
				}),
			};
		}),
	};
}

/** How a show begins by the button for it; the choice stays. */
function presentChoice(text: string, kind: 'From' | 'View', value: string): DropdownEntry {
	return {
		text,
		action: `present${kind.toLowerCase()}-${value}`,
		// A getter, so the choice is asked for whenever the entry is read. `kind` serves twice:
		// 'From' gives the action `presentfrom-beginning` and the method getPresentFrom.
		get checked() {
			return app.map.uiManager[`getPresent${kind}`]() === value;
		},
	};
}

/** After how many seconds a show begins again. */
const pauses = [0, 5, 10, 30, 60];

/** Without a pause it ends after its last slide. */
function repeatChoice(text: string, pause?: number): DropdownEntry {
	// Compared with undefined because 0 is a pause as well: it gives
	// `IsEndless:boolean=true&Pause:long=0`, while no pause gives only `IsEndless:boolean=false`.
	const isEndless = pause !== undefined;
	return {
		text,
		vyx: `${showSettings}?IsEndless:boolean=${isEndless}${isEndless ? `&Pause:long=${pause}` : ''}`,
		get checked() {
			const now = app.map.stateChangeHandler.statusOf(showSettings).value as
				| Record<string, unknown>
				| undefined;
			// The pause counts only for an endless show. With IsEndless true and Pause 10, just
			// the entry for 10 seconds is checked. As long as no state is known, `now` is
			// undefined and "Show Once" is checked.
			return Boolean(now?.IsEndless) === isEndless && (!isEndless || now?.Pause === pause);
		},
	};
}

export const slideMenus: Menu[] = [
	[
		'NewSlideLayoutMenu',
		widgetMenu('NewSlideLayoutMenu', {
			id: 'Layout-NewSlideLayoutMenu',
			type: 'newslidelayoutentry',
			gridContent: generateLayoutPopupGrid('InsertPage'),
		}),
	],
	['ChangeSlideLayoutMenu', widgetMenu('ChangeSlideLayoutMenu', generateLayoutPopupGrid('AssignLayout'))],
	[
		'PresentMenu',
		[
			presentChoice(_('From Beginning'), 'From', 'beginning'),
			presentChoice(_('From Current Slide'), 'From', 'currentslide'),
			separator(),
			presentChoice(_('Full Screen'), 'View', 'fullscreen'),
			presentChoice(_('In a Window'), 'View', 'window'),
		],
	],
	[
		'RepeatShowMenu',
		[
			repeatChoice(_('Show Once')),
			...pauses.map((seconds) =>
				repeatChoice(
					seconds ? _('Pause for %1 Seconds').replace('%1', String(seconds)) : _('Without a Pause'),
					seconds,
				),
			),
		],
	],
];
