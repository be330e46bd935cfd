/** The ruler above the preview of a text import, where lines are split at fixed places. */

import { app } from '../../../core/app';
import { _ } from '../../../core/translate';
import { DomUtil } from '../../../dom/DomUtil';
import { themeColor } from '../../../dom/themeColor';
import type { CsvGrid } from '../../../protocol/dialogs/csvGrids';
import { CHAR_WIDTH, HDR_WIDTH, RULER_HEIGHT } from './sizes';

/**
 * Both are needed: posCount sets the width and the limits, splits what is drawn.
 */
type RulerData = Required<Pick<CsvGrid, 'posCount' | 'splits'>>;

/** Where the keyboard's mark stands, by the id of the widget: the server describes it anew after each split. */
const cursors = new Map<string, number>();

/**
 * Clicks and keys move the mark and ask for splits through toggleSplit. The ruler doesn't touch
 * the list of splits, so a new one shows when a ruler is made with other data.
 */
export class Ruler {
	private readonly canvas: HTMLCanvasElement;
	private readonly width: number;

	constructor(
		container: HTMLElement,
		private readonly data: RulerData,
		private readonly toggleSplit: (position: number) => void,
		signal: AbortSignal,
	) {
		this.width = HDR_WIDTH + data.posCount * CHAR_WIDTH;
		const wrapper = DomUtil.create('div', 'ui-csv-ruler-wrapper fixed-mode', container);
		wrapper.style.width = `${this.width}px`;
		this.canvas = DomUtil.create('canvas', 'ui-csv-ruler-canvas', wrapper);
		const { canvas } = this;
		canvas.id = `${container.id}-ruler`;
		canvas.style.width = `${this.width}px`;
		canvas.style.height = `${RULER_HEIGHT}px`;
		canvas.tabIndex = 0;
		canvas.role = 'slider';
		canvas.ariaOrientation = 'horizontal';
		canvas.ariaValueMin = '1';
		canvas.ariaValueMax = String(this.last);
		canvas.ariaLabel = _(
			'Column split ruler. Use the arrow keys to move the cursor and Space to toggle a split.',
		);
		canvas.addEventListener('click', (event) => this.onClick(event));
		canvas.addEventListener('contextmenu', (event) => event.preventDefault());
		canvas.addEventListener('keydown', (event) => this.onKeyDown(event));
		// Colours are read while drawing, so a change of theme needs a new drawing. The signal
		// ends this, as the map outlives the ruler.
		app.map.on('themechanged', () => this.draw(), signal);
		// Draws for the first time, and pulls a remembered mark back into range if there are fewer
		// positions now. The canvas needs its id before this, since the mark is stored under it.
		this.moveTo(this.cursor);
	}

	/**
	 * For 80 positions this is 79. For a single one it is 1, where canSplitAt still refuses a
	 * split.
	 */
	private get last(): number {
		return Math.max(1, this.data.posCount - 1);
	}

	private get cursor(): number {
		return cursors.get(this.canvas.id) ?? 1;
	}

	private moveTo(position: number): void {
		cursors.set(this.canvas.id, Math.max(1, Math.min(position, this.last)));
		this.draw();
	}

	/**
	 * Takes the nearest boundary between letters: 43 pixels past the margin is 5.4 letters, so
	 * position 5. Clicks on the margin itself are ignored.
	 */
	private onClick({ clientX }: MouseEvent): void {
		const x = clientX - this.canvas.getBoundingClientRect().left - HDR_WIDTH;
		const position = Math.round(x / CHAR_WIDTH);
		if (x < 0 || !this.canSplitAt(position)) return;
		// Stored before the report, so that a ruler made in answer to it starts with its mark
		// here. This one isn't drawn again.
		cursors.set(this.canvas.id, position);
		this.toggleSplit(position);
	}

	/**
	 * A split needs a letter on both sides: among 10 positions, 1 to 9 will do, but neither 0 nor
	 * 10.
	 */
	private canSplitAt(position: number): boolean {
		return position >= 1 && position < this.data.posCount;
	}

	private onKeyDown(event: KeyboardEvent): void {
		const { cursor } = this;
		const targets: Partial<Record<string, number>> = {
			ArrowRight: cursor + 1,
			ArrowLeft: cursor - 1,
			Home: 1,
			End: this.last,
		};
		const target = targets[event.key];
		if (target === undefined && event.key !== ' ') return;
		// Otherwise Space and the arrows would scroll as well.
		event.preventDefault();
		event.stopPropagation();
		if (target !== undefined) this.moveTo(target);
		else if (this.canSplitAt(cursor)) this.toggleSplit(cursor);
	}

	// --- Drawing

	private draw(): void {
		const { canvas, cursor, data } = this;
		const text = data.splits.includes(cursor) ? _('Position {n}, split set') : _('Position {n}, no split');
		// Set before the context is asked for, so screen readers get the position even if nothing
		// can be painted.
		canvas.ariaValueNow = String(cursor);
		canvas.ariaValueText = text.replace('{n}', String(cursor));
		// Lines stay sharp on finer screens.
		canvas.width = Math.round(this.width * devicePixelRatio);
		canvas.height = Math.round(RULER_HEIGHT * devicePixelRatio);
		const context = canvas.getContext('2d');
		if (!context) return;
		// Setting the size of a canvas has cleared it and reset its scale, so scales don't add up
		// from one drawing to the next. From here on, everything is measured in CSS pixels.
		context.scale(devicePixelRatio, devicePixelRatio);
		this.drawGround(context);
		this.drawScale(context);
		for (const split of data.splits) if (this.canSplitAt(split)) drawSplit(context, xOf(split));
		// Drawn last, so that the mark stays visible on a split.
		if (this.canSplitAt(cursor)) drawCursor(context, xOf(cursor));
	}

	private drawGround(context: CanvasRenderingContext2D): void {
		context.fillStyle = themeColor('--color-background');
		context.fillRect(0, 0, this.width, RULER_HEIGHT);
		context.fillStyle = themeColor('--color-background-lighter');
		context.fillRect(HDR_WIDTH, 0, this.width - HDR_WIDTH, RULER_HEIGHT - 1);
		context.fillStyle = themeColor('--color-border');
		context.fillRect(0, RULER_HEIGHT - 1, this.width, 1);
	}

	/**
	 * Tens get a long tick and their number, the fives between them a shorter tick, the rest a
	 * dot.
	 */
	private drawScale(context: CanvasRenderingContext2D): void {
		const middle = RULER_HEIGHT / 2;
		context.fillStyle = themeColor('--color-text');
		context.font = '10px monospace';
		context.textAlign = 'center';
		context.textBaseline = 'top';
		for (let position = 0; position < this.data.posCount; position++) {
			const x = xOf(position);
			if (position % 10 === 0) {
				context.fillRect(x, middle - 2, 1, 6);
				context.fillText(String(position), x, 1);
			} else if (position % 5 === 0) context.fillRect(x, middle, 1, 3);
			else context.fillRect(x, middle + 1, 1, 1);
		}
	}
}

/**
 * The left side of the letter at that position, counted from 0: position 5 is at 40 + 5 * 8 = 80.
 */
function xOf(position: number): number {
	return HDR_WIDTH + position * CHAR_WIDTH;
}

/** A diamond on a line. */
function drawSplit(context: CanvasRenderingContext2D, x: number): void {
	context.fillStyle = themeColor('--color-error');
	context.fillRect(x, 0, 1, RULER_HEIGHT - 6);
	fillShape(context, [
		[x, RULER_HEIGHT - 10],
		[x - 5, RULER_HEIGHT - 5],
		[x, RULER_HEIGHT - 1],
		[x + 5, RULER_HEIGHT - 5],
	]);
}

/** A line with a triangle at its top, which tells it from a split without its colour. */
function drawCursor(context: CanvasRenderingContext2D, x: number): void {
	// The line covers x to x + 1, so the triangle is centred on x + 0.5.
	context.fillStyle = themeColor('--color-primary');
	context.fillRect(x, 0, 1, RULER_HEIGHT - 1);
	fillShape(context, [
		[x - 3.5, 0],
		[x + 4.5, 0],
		[x + 0.5, 5],
	]);
}

function fillShape(context: CanvasRenderingContext2D, corners: [x: number, y: number][]): void {
	context.beginPath();
	// On an empty path the first lineTo just sets the starting point, and fill closes the shape by
	// itself.
	for (const corner of corners) context.lineTo(...corner);
	context.fill();
}
