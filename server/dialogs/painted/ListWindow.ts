/** The open list of a choice. It floats in its window, whose keys it gets. */

import type { SKRSContext2D } from '@napi-rs/canvas';
import { VYXKey } from '../../../src/protocol/keys';
import { KEY_MASK } from '../../../src/protocol/modifiers';
import { type Choice, paintEntry } from './controls';
import { PaintedWindow } from './PaintedWindow';
import type { PaintedWindows } from './PaintedWindows';

/**
 * Paints the entries of a choice as rows of equal height and moves a highlight over them. Mouse
 * and arrow keys both go through one step that keeps the highlight within the list and repaints
 * when it has moved. Releasing the button or Return closes the window and hands the highlighted
 * index to the callback; Escape closes it without an answer.
 */
const ROW = 28;

export class ListWindow extends PaintedWindow {
	private pointed: number;

	constructor(
		windows: PaintedWindows,
		parent: PaintedWindow,
		[x, y, width]: [x: number, y: number, width: number],
		private readonly choice: Choice,
		private readonly choose: (entry: number) => void,
	) {
		super(windows, { width, height: choice.entries.length * ROW, position: [x, y] }, parent);
		this.pointed = choice.chosen;
	}

	override paint(context: SKRSContext2D): void {
		const { entries, chosen } = this.choice;
		for (const [i, entry] of entries.entries()) {
			// The looks are crossed: the moving highlight gets the strong 'chosen' one, and the
			// entry that the choice still holds gets the pale 'pointed' one, unless the highlight
			// stands on it.
			const state = i === this.pointed ? 'chosen' : i === chosen ? 'pointed' : '';
			paintEntry(context, entry, [0, i * ROW, this.place.width, ROW], state);
		}
	}

	override onMouse(type: string, _x: number, y: number): void {
		// A y of 60 is row 2. Places above or below the list give rows outside it, which point()
		// brings back to the first or last.
		this.point(Math.floor(y / ROW));
		if (type === 'buttonup') this.finish();
	}

	override onKey(key: number): void {
		const code = key & KEY_MASK;
		if (code === VYXKey.DOWN || code === VYXKey.UP)
			this.point(this.pointed + (code === VYXKey.DOWN ? 1 : -1));
		else if (code === VYXKey.RETURN) this.finish();
		else if (code === VYXKey.ESCAPE) this.close();
	}

	private point(entry: number): void {
		const pointed = Math.max(0, Math.min(entry, this.choice.entries.length - 1));
		if (pointed === this.pointed) return;
		this.pointed = pointed;
		this.invalidate();
	}

	private finish(): void {
		this.close();
		this.choose(this.pointed);
	}
}
