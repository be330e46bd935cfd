/** A table of characters, which stays open while some of them are taken. */

import type { SKRSContext2D } from '@napi-rs/canvas';
import { VYXKey } from '../../../src/protocol/keys';
import { KEY_MASK } from '../../../src/protocol/modifiers';
import { clear, paintEntry } from './controls';
import { PaintedWindow } from './PaintedWindow';
import type { PaintedWindows } from './PaintedWindows';

/**
 * Lays characters out as a grid and passes the picked one to a callback, without closing. Mouse
 * and arrow keys set one shared index, from which painting finds the marked cell; pressing the
 * mouse button or Return hands over the character at that index, and Escape closes the window.
 */
const symbols = [...'äöüßéèêçñåøœ„“”«»–—…§¶†‡€£¥©®°±×'];
const COLUMNS = 8;
const CELL = 32;

export class SymbolsWindow extends PaintedWindow {
	private current = 0;

	constructor(
		windows: PaintedWindows,
		private readonly take: (symbol: string) => void,
	) {
		// 32 characters in 8 columns make 4 rows, so 128 pixels. Nothing is rounded here, so whole
		// rows need a count that is a multiple of COLUMNS.
		const height = (symbols.length / COLUMNS) * CELL;
		super(windows, { title: 'Symbols', width: COLUMNS * CELL, height });
	}

	override paint(context: SKRSContext2D): void {
		clear(context, this.place.width, this.place.height);
		for (const [i, symbol] of symbols.entries()) {
			const [x, y] = [(i % COLUMNS) * CELL, Math.floor(i / COLUMNS) * CELL];
			paintEntry(context, symbol, [x, y, CELL, CELL], i === this.current ? 'chosen' : '');
		}
	}

	override onMouse(type: string, x: number, y: number): void {
		// Held within the row, as an x of 256 would otherwise give column 8, which is the first
		// cell of the next row.
		const column = Math.max(0, Math.min(Math.floor(x / CELL), COLUMNS - 1));
		if (type === 'move') return;
		this.point(Math.floor(y / CELL) * COLUMNS + column);
		if (type === 'buttondown') this.take(symbols[this.current]);
	}

	override onKey(key: number): void {
		const step = steps.get(key & KEY_MASK);
		if (step) this.point(this.current + step);
		else if ((key & KEY_MASK) === VYXKey.RETURN) this.take(symbols[this.current]);
		else if ((key & KEY_MASK) === VYXKey.ESCAPE) this.close();
	}

	private point(symbol: number): void {
		// At the edges the column isn't kept: up from cell 3 gives -5, which becomes cell 0.
		this.current = Math.max(0, Math.min(symbol, symbols.length - 1));
		this.invalidate();
	}
}

/**
 * Looked up when a key arrives, long after the module has loaded, so it may stand below the class
 * that uses it.
 */
const steps = new Map<number, number>([
	[VYXKey.LEFT, -1],
	[VYXKey.RIGHT, 1],
	[VYXKey.UP, -COLUMNS],
	[VYXKey.DOWN, COLUMNS],
]);
