/** Keys of spreadsheets: the cell cursor moves here, ahead of the server. */

import type { KeyTaker } from '../../../app/keyTable';
import { app } from '../../../core/app';
import { commandValuesRequest } from '../../../protocol/input';
import { VYXKey } from '../../../protocol/keys';
import { QFButtons, VYXModifier } from '../../../protocol/modifiers';
import { columnsTowards } from './cellMoves';
import type { TavloTileLayer } from './TavloTileLayer';

const { SHIFT, CTRL, ALT } = VYXModifier;
const { LEFT, RIGHT, UP, DOWN, PAGEUP, PAGEDOWN } = VYXKey;

/**
 * Both `command` and `move` return true only when they have acted on the key, so a false from them
 * means that nothing was done here.
 */
export function cellKeys(layer: TavloTileLayer): KeyTaker {
	return {
		command(key) {
			const run = commands.get(key);
			run?.();
			return run !== undefined;
		},
		plainKey({ type, key }) {
			if (type === 'keydown' && key === 'Enter') paintFormat(layer);
			// Even a painting Enter counts as not taken, so that it can still leave the cell.
			return false;
		},
		selects: (key) => key === (SHIFT | PAGEUP) || key === (SHIFT | PAGEDOWN),
		move(key) {
			// Without SHIFT, one table serves moving and extending: SHIFT | PAGEDOWN finds `pages:
			// 1` and extends by a page. CTRL or ALT stays in the key, which then finds no steps.
			const steps = cellSteps.get(key & ~SHIFT);
			const extend = (key & SHIFT) !== 0;
			if (!steps || !layer.canMoveCellCursorHere()) return false;
			// They move the object. Where the client draws the sheet itself, it has taken them already.
			if (app.definitions.graphicSelection.hasActiveSelection()) return false;
			if (extend && !layer.canExtendCellSelectionHere()) return false;
			const { columns = 0, rows = 0, pages } = steps;
			if (pages) {
				if (extend) layer.pageCellSelectionHere(pages);
				else layer.pageCellCursorHere(pages);
			} else {
				const across = columnsTowards(columns, layer);
				if (extend) layer.extendCellSelectionHere(across, rows);
				else layer.moveCellCursorHere(across, rows);
			}
			return true;
		},
	};
}

interface Steps {
	columns?: -1 | 1;
	rows?: -1 | 1;
	pages?: -1 | 1;
}

/**
 * Each entry sets one direction only; `move` takes a missing column or row as 0.
 */
const cellSteps = new Map<number, Steps>([
	[LEFT, { columns: -1 }],
	[RIGHT, { columns: 1 }],
	[UP, { rows: -1 }],
	[DOWN, { rows: 1 }],
	[PAGEUP, { pages: -1 }],
	[PAGEDOWN, { pages: 1 }],
]);

const commands = new Map<number, () => void>([
	[CTRL | VYXKey.NUM3, fitColumns],
	[CTRL | VYXKey.NUM5, () => app.map.sendVyxCommand('.vyx:Strikeout')],
	[CTRL | ALT | PAGEUP, () => turnSheet(-1)],
	[CTRL | ALT | PAGEDOWN, () => turnSheet(1)],
]);

function fitColumns(): void {
	app.map.sendVyxCommand('.vyx:SetOptimalColumnWidthDirect');
	// The headers follow.
	app.socket.sendMessage(commandValuesRequest.write({ command: '.vyx:ViewRowColumnHeaders' }));
}

/** The first sheet comes after the last. Hidden ones are passed over. */
function turnSheet(step: 1 | -1): void {
	const { map } = app;
	const count = map.getNumberOfParts();
	let sheet = map.getCurrentPartNumber();
	// Adding `count` keeps the remainder from going negative: from sheet 0 of 3, a step of -1
	// gives (0 - 1 + 3) % 3 = 2. When all others are hidden, the round ends on the current sheet,
	// which must itself be visible.
	do sheet = (sheet + step + count) % count;
	while (app.tavlo.isPartHidden(sheet));
	map.setPart(sheet);
}

/** With the format paintbrush in hand, Enter paints the cell before it leaves it. */
function paintFormat(layer: TavloTileLayer): void {
	const { map } = app;
	// While the text caret is visible, Enter belongs to the writing and paints nothing.
	if (!map.isEditMode() || !window.mode.isDesktop() || app.file.textCursor.visible) return;
	if (!map.stateChangeHandler.statusOf('.vyx:FormatPaintbrush').isOn) return;
	const [x, y] = app.tavlo.cellCursor.rectangle.center;
	// Press and release at the same point, the centre of the cell cursor, make a single left click
	// without modifiers.
	layer._postMouseEvent('buttondown', x, y, 1, QFButtons.left, 0);
	layer._postMouseEvent('buttonup', x, y, 1, QFButtons.left, 0);
}
