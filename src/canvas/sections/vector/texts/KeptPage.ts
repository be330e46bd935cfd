/**
 * The pixels of a page of text, as they were last drawn. After a change only the rectangle around it is drawn again, in
 * such a way that nobody could tell it from a page that was drawn whole.
 */

import type { VectorPartData } from '../../../../app/vector/VectorPartData';
import { app } from '../../../../core/app';
import type { Pair } from '../../../../geometry/SimplePoint';
import type { VectorEntry } from '../../../../protocol/vectors/pages';
import type { Context } from '../../../../vector/canvases';
import { documentBackground } from '../../../../vector/colors/VectorColors';
import {
	type DrawnEntry,
	drawnEntriesOf,
	type Extent,
	isPlainText,
	overlap,
	staysOnPage,
	union,
} from './entryExtents';

/** Pixels around the page on its canvas. */
const MARGIN = 16;
/** Pixels by which an entry may draw beyond its box. */
const REACH = MARGIN / 2;

/** Where a page lies. Its canvas stands on whole pixels of the section, and the page on the canvas where it is left. */
export interface PagePlace {
	/** Of the canvas, on the section. */
	corner: Pair;
	/** The size of the canvas. */
	canvas: Pair;
	/** The paper's corner on the canvas. */
	paper: Pair;
	paperSize: Pair;
}

export interface PageDrawing {
	/** What was typed into an entry here, and isn't answered. */
	editsOf(entry: VectorEntry): object | undefined;
	/** Draws the entries on the paper; false when that failed. */
	draw(context: Context, drawsEntry?: (entry: VectorEntry) => boolean): boolean;
}

export class KeptPage {
	readonly canvas?: HTMLCanvasElement;
	private drawn: Map<number, DrawnEntry>;
	private order: readonly number[];

	static placeOf([left, top]: Pair, paperSize: Pair): PagePlace {
		const [wholeX, wholeY] = [Math.floor(left), Math.floor(top)];
		const paper: Pair = [MARGIN + left - wholeX, MARGIN + top - wholeY];
		return {
			corner: [wholeX - MARGIN, wholeY - MARGIN],
			canvas: [Math.ceil(paper[0] + paperSize[0]) + MARGIN, Math.ceil(paper[1] + paperSize[1]) + MARGIN],
			paper,
			paperSize,
		};
	}

	/** Without a canvas the page keeps nothing, nor does one on which something draws beyond the paper. */
	constructor(
		readonly data: VectorPartData,
		/** All that the whole page was drawn for. */
		public key: string,
		private readonly place: PagePlace,
		canvas: HTMLCanvasElement | undefined,
		private changesSeen: number,
		private readonly drawing: PageDrawing,
	) {
		this.drawn = drawnEntriesOf(data, drawing.editsOf);
		this.order = data.order;
		const context = canvas?.getContext('2d');
		if (!context || !staysOnPage(data, this.drawn, REACH / app.twipsToPixels)) return;
		this.canvas = canvas;
		// Whole again in the next frame.
		if (!this.draw(context)) this.key = '';
	}

	get pixels(): number {
		return this.canvas ? this.canvas.width * this.canvas.height : 0;
	}

	/** For a page that is as large now, at another zoom. */
	copyStretched(context: CanvasRenderingContext2D, [x, y]: Pair, [width, height]: Pair): void {
		const { paper, paperSize } = this.place;
		context.drawImage(this.canvas!, ...paper, ...paperSize, x, y, width, height);
	}

	/** Draws what is new. False when the whole page has to be drawn. */
	update(changes: number): boolean {
		if (this.changesSeen === changes) return true;
		this.changesSeen = changes;
		const { canvas, data, drawing, drawn: before } = this;
		if (!canvas || data.order !== this.order) return false;
		const now = drawnEntriesOf(data, drawing.editsOf);
		this.drawn = now;

		const changed: (Extent | undefined)[] = [];
		for (const [id, entry] of now) {
			const old = before.get(id);
			if (old?.entry === entry.entry && old.edits === entry.edits) continue;
			changed.push(old?.extent, entry.extent);
		}
		for (const [id, { extent }] of before) if (!now.has(id)) changed.push(extent);
		if (!changed.length) return true;
		if (!changed.every((extent) => extent !== undefined)) return false;
		if (!staysOnPage(data, now, REACH / app.twipsToPixels)) return false;
		const area = this.withWholePaths(changed.map((extent) => this.toPixels(extent)).reduce(union));
		if (!area) return false;

		const [left, top, right, bottom] = area;
		const context = canvas.getContext('2d');
		if (!context || (right - left) * (bottom - top) > this.pixels / 2) return false;
		context.save();
		context.resetTransform();
		context.beginPath();
		context.rect(left, top, right - left, bottom - top);
		context.clip();
		const isDrawn = this.draw(context, ({ id }) => {
			const extent = now.get(id)?.extent;
			return !extent || overlap(this.toPixels(extent), area);
		});
		context.restore();
		return isDrawn;
	}

	/** Grows the area over everything that a clip at its edge might change. */
	private withWholePaths(area: Extent): Extent | undefined {
		const others: Extent[] = [];
		for (const { entry, extent } of this.drawn.values()) {
			if (isPlainText(entry.primitives)) continue;
			if (!extent) return undefined;
			others.push(this.toPixels(extent));
		}
		for (let grown = area; ; area = grown) {
			for (const other of others) if (overlap(other, grown)) grown = union(other, grown);
			if (grown.every((side, i) => side === area[i])) return area;
		}
	}

	private toPixels([left, top, right, bottom]: Extent): Extent {
		const [x, y] = this.place.paper;
		const scale = app.twipsToPixels;
		return [
			Math.floor(x + left * scale) - REACH,
			Math.floor(y + top * scale) - REACH,
			Math.ceil(x + right * scale) + REACH,
			Math.ceil(y + bottom * scale) + REACH,
		];
	}

	private draw(context: CanvasRenderingContext2D, drawsEntry?: (entry: VectorEntry) => boolean): boolean {
		const { paper, paperSize, canvas } = this.place;
		context.resetTransform();
		context.clearRect(0, 0, ...canvas);
		context.fillStyle = documentBackground();
		context.fillRect(...paper, ...paperSize);
		return this.drawing.draw(context, drawsEntry);
	}
}
