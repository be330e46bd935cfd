/** What people do in a spreadsheet. */

import { cellCursorCommand, writeCell } from '../../src/protocol/cells';
import { key, mouse } from '../../src/protocol/input';
import { VYXKey } from '../../src/protocol/keys';
import { KEY_MASK, QFButtons, VYXModifier } from '../../src/protocol/modifiers';
import { setClientPart, setPart } from '../../src/protocol/parts';
import { commandsOf } from '../messages/commands';
import { on } from '../messages/handler';
import { ROW_HEIGHT } from './Sheet';
import type { SheetView } from './SheetView';

export const sheetMessages = [
	on(setClientPart, (view: SheetView, { part }) => {
		if (view.document.sheets[Number(part)]) view.part = Number(part);
		view.client.send(setPart.write({ part: String(view.part) }));
	}),

	on(mouse, (view: SheetView, { type, x, y, buttons }) => {
		if (type === 'buttondown' && buttons & QFButtons.left) view.moveTo(view.sheet.cellAt(x, y));
	}),

	on(key, (view: SheetView, message) => {
		if (message.type !== 'input') return;
		const step = (message.key & VYXModifier.CTRL ? ctrlSteps : steps).get(message.key & KEY_MASK);
		if (step) {
			const [columns, rows] = step(view);
			view.moveTo({ column: view.cursor.column + columns, row: view.cursor.row + rows });
		}
	}),

	...commandsOf<SheetView>(new Map(), [[cellCursorCommand.name, (view) => writeCell(view.cell)]]),
];

/** How many columns and rows a key moves the cell cursor. */
type Step = (view: SheetView) => [columns: number, rows: number];

const screen = ({ tiles: { visible } }: SheetView) =>
	Math.max(1, Math.floor((visible.bottom - visible.top) / ROW_HEIGHT) - 1);

const steps = new Map<number, Step>([
	[VYXKey.LEFT, () => [-1, 0]],
	[VYXKey.RIGHT, () => [1, 0]],
	[VYXKey.UP, () => [0, -1]],
	[VYXKey.DOWN, () => [0, 1]],
	[VYXKey.PAGEUP, (view) => [0, -screen(view)]],
	[VYXKey.PAGEDOWN, (view) => [0, screen(view)]],
	[VYXKey.HOME, ({ cursor }) => [-cursor.column, 0]],
]);

const ctrlSteps = new Map<number, Step>([
	[VYXKey.HOME, ({ cursor }) => [-cursor.column, -cursor.row]],
	[VYXKey.UP, ({ cursor }) => [0, -cursor.row]],
	[VYXKey.LEFT, ({ cursor }) => [-cursor.column, 0]],
]);
