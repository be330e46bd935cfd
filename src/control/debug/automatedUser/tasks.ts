/** What the automated user can do. */

import { CSections } from '../../../canvas/CSections';
import type { Header } from '../../../canvas/sections/headers/Header';
import { app } from '../../../core/app';
import { VYXKey } from '../../../protocol/keys';
import { clickInCentre, deleteNext, pressKey, typeText } from './input';

/** Its steps, each with the milliseconds to wait afterwards. */
export type Task = [description: string, run: () => void, wait: number][];

/**
 * `typeText` returns at once and leaves its letters to timers, so the wait must cover them. The
 * ten characters of 'asdf\nqwer\n' come 100 ms apart, the last after 900 ms, just within the 1000
 * ms before the next step.
 */
export const typeCellFormula: Task = [
	['Click in center', clickInCentre, 500],
	['Type text', () => typeText('asdf\nqwer\n'), 1000],
	['Click formula bar', () => app.map.sendVyxCommand('.vyx:StartFormula'), 500],
	['Type formula', () => typeText('A1\n'), 1000],
	[
		'Delete row',
		() => {
			// The command names no row: where the cursor stands decides, so the keys have to go
			// out first.
			pressKey(VYXKey.UP);
			pressKey(VYXKey.UP);
			app.map.sendVyxCommand('.vyx:DeleteRows');
		},
		1000,
	],
	[
		'Delete cells',
		() => {
			deleteNext();
			pressKey(VYXKey.UP);
			deleteNext();
		},
		500,
	],
];

const shapes = ['rectangle', 'circle', 'diamond', 'pentagon'];

export const insertTypeShape: Task = [
	[
		'Insert Shape',
		() => {
			// Chosen anew each time the step runs. A random 0.6 gives 2.4, rounded down to 2, and
			// so 'diamond'.
			const shape = shapes[Math.floor(Math.random() * shapes.length)];
			// Forced, as the client would else wait for somebody to draw it.
			app.map.sendVyxCommand(`.vyx:BasicShapes.${shape}`, undefined, true);
		},
		1000,
	],
	[
		'Type in Shape',
		() => {
			// Return is sent at once, ahead of the letters, which wait for timers. The last of the
			// eleven comes after 1000 ms, which leaves 500 ms before Escape.
			pressKey(VYXKey.RETURN);
			typeText('textinshape');
		},
		1500,
	],
	['Type Escape', () => pressKey(VYXKey.ESCAPE), 500],
	['Select Shape', clickInCentre, 1000],
	['Delete Shape', deleteNext, 1000],
];

// The second row and the second column: headers count from 0, the commands for sizes from 1.
const header = ({ name }: { name: string }) => app.sectionContainer.getSectionWithName<Header>(name)!;

/**
 * Gives back a step and does nothing yet: the header is looked up only when the step runs, since
 * this module may be loaded before there are any sections. The row header must exist by then.
 */
function onRow(run: (rows: Header) => void): () => void {
	return () => {
		header(CSections.RowHeader)._selectRow(1, 0);
		run(header(CSections.RowHeader));
	};
}

/**
 * The same for columns: the selection comes first, as some of the commands name no column
 * themselves.
 */
function onColumn(run: (columns: Header) => void): () => void {
	return () => {
		header(CSections.ColumnHeader)._selectColumn(1, 0);
		run(header(CSections.ColumnHeader));
	};
}

/** In hundredths of a millimetre. */
const size = (value: number) => ({ type: 'unsigned short', value });
const second = { type: 'long', value: 2 };
/**
 * Called while the task list is built, but it sends nothing until the step runs. A height of 200
 * asks for 2 mm.
 */
const setHeight = (height: number) =>
	onRow(() => app.map.sendVyxCommand('.vyx:RowHeight', { RowHeight: size(height), Row: second }));
const setWidth = (width: number) =>
	onColumn(() => app.map.sendVyxCommand('.vyx:ColumnWidth', { ColumnWidth: size(width), Column: second }));

/**
 * Rows and columns each end with their optimal size, so a turn does not leave behind the row of 20
 * mm or the column of 80 mm.
 */
export const resizeRowsColumns: Task = [
	['Resize row smaller', setHeight(200), 2000],
	['Resize row larger', setHeight(2000), 2000],
	[
		'Resize row auto',
		onRow(() => app.map.sendVyxCommand('.vyx:SetOptimalRowHeight', { aExtraHeight: size(0) })),
		2000,
	],
	['Resize column smaller', setWidth(400), 2000],
	['Resize column larger', setWidth(8000), 2000],
	[
		'Resize column auto',
		onColumn(() => app.map.sendVyxCommand('.vyx:SetOptimalColumnWidth', { aExtraWidth: size(200) })),
		2000,
	],
];

/**
 * Each turn adds one row and one column. `deleteRowsColumns` takes away as many, so the sheet
 * keeps its size when both take equal turns.
 */
export const insertRowsColumns: Task = [
	['Insert row', onRow((rows) => rows.insertRowAbove(1)), 2000],
	['Insert column', onColumn((columns) => columns.insertColumnBefore(1)), 2000],
];

export const deleteRowsColumns: Task = [
	['Delete row', onRow((rows) => rows.deleteRow(1)), 2000],
	['Delete column', onColumn((columns) => columns.deleteColumn(1)), 2000],
];
