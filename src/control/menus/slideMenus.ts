/** The layouts of slides, for new ones and for those that are there. */

import { _ } from '../../core/translate';
import type { WidgetJSON } from '../../protocol/dialogs/widgets';
import { type Menu, widgetMenu } from './menuEntries';

/** By the engine's numbers. */
const layouts: [layout: number, label: string][] = [
	[20, _('Blank Slide')],
	[0, _('Title Slide')],
	[1, _('Title, Content')],
	[3, _('Title and 2 Content')],
	[19, _('Title Only')],
	[32, _('Centered Text')],
	[15, _('Title, 2 Content and Content')],
	[12, _('Title, Content and 2 Content')],
	[16, _('Title, 2 Content over Content')],
	[14, _('Title, Content over Content')],
	[18, _('Title, 4 Content')],
	[34, _('Title, 6 Content')],
	[27, _('Vertical Title, Text, Chart')],
	[28, _('Vertical Title, Vertical Text')],
	[29, _('Title, Vertical Text')],
	[30, _('Title, Vertical Text, Clipart')],
];
const COLUMNS = 4;

function generateLayoutPopupGrid(command: 'InsertPage' | 'AssignLayout'): WidgetJSON {
	return {
		id: 'slidelayoutgrid',
		type: 'grid',
		cols: COLUMNS,
		rows: layouts.length / COLUMNS,
		children: layouts.map(([layout, text], position) => {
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
];
