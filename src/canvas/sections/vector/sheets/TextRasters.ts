/**
 * The texts of cells as pictures, one for some rows of a block: they take longest to draw. A frame makes only as many as
 * it has time for, and shows old ones or grey bars for the others. What is around the view is made while the page is idle.
 */

import { RenderManager } from '../../../../app/tiles/RenderManager';
import type { TavloVectorManager } from '../../../../app/vector/sheets/TavloVectorManager';
import { app } from '../../../../core/app';
import type { XY } from '../../../../geometry/XY';
import type { CellText } from '../../../../protocol/vectors/sheets';
import { canvases } from '../../../../vector/canvases';
import {
	type PlacedBlock,
	type SheetBlock,
	type SheetVectorData,
	type TextStrip,
	tavloBlockKey,
	tavloTextStrips,
	textLayers,
} from '../../../../vector/sheets/blocks';
import { type DrawnPart, drawPrimitives } from '../../../../vector/sheets/drawing';
import { cellOrigin, type Frame, type SheetPane } from './SheetPane';

const STRIP_ROWS = 16;
const MOST_BYTES = 160 * 1024 * 1024;
/** Pixels along either side. */
const LARGEST = 8192;
/** Milliseconds that a frame has for making them. */
const TIME = 8;
/** Milliseconds until the page counts as idle, in browsers that don't say so. */
const IDLE_AFTER = 50;

interface TextRaster {
	/** The rows that it shows: they are the same objects as long as they look the same. */
	parts: readonly DrawnPart[];
	resources: number;
	background: string;
	twipsPerPixel: number;
	/** Nothing where none could be made. */
	canvas?: HTMLCanvasElement;
	/** From the corner of its block, in pixels. */
	left: number;
	top: number;
	bytes: number;
}

interface Box {
	left: number;
	top: number;
	right: number;
	bottom: number;
}

interface Job {
	sheet: SheetVectorData;
	/** One further down still has to get its place. */
	block: { placed: PlacedBlock } | { held: SheetBlock };
	origin: XY;
	area: Frame;
}

export class TextRasters {
	/** The one that was drawn longest ago is the first. */
	private readonly rasters = new Map<string, TextRaster>();
	private bytes = 0;
	private sheet = '';
	private twipsPerPixel = 0;
	/** Of the frame that is being drawn, or was last. */
	private time = 0;
	private isLeftOver = false;
	private readonly shown = new Set<string>();
	private jobs: Job[] = [];
	private isScheduled = false;

	constructor(private readonly manager: TavloVectorManager) {}

	beginFrame(sheet: string, twipsPerPixel: number): void {
		if (sheet !== this.sheet) this.clear();
		this.sheet = sheet;
		this.twipsPerPixel = twipsPerPixel;
		this.time = 0;
		this.isLeftOver = false;
		this.shown.clear();
		this.jobs = [];
	}

	/** False when it had no time for all of them. */
	endFrame(isZooming: boolean): boolean {
		this.evict(MOST_BYTES);
		if (this.isLeftOver) setTimeout(() => app.sectionContainer?.requestReDraw(), 0);
		if (!isZooming) this.schedule();
		return !this.isLeftOver;
	}

	clear(): void {
		this.rasters.clear();
		this.bytes = 0;
		this.jobs = [];
	}

	keepOnlyShown(): void {
		this.evict(0);
		this.jobs = [];
	}

	/** `origin` is where the block's first cell begins. */
	draw(
		context: CanvasRenderingContext2D,
		block: PlacedBlock,
		origin: XY,
		view: Frame,
		drawPlaceholder: (column: number, row: number) => void,
	): void {
		for (const strip of tavloTextStrips(block, STRIP_ROWS)) {
			const box = this.boxOf(strip);
			if (isOutside(box, origin, view)) continue;
			const key = this.keyOf(block, strip);
			let raster = this.rasters.get(key);
			if (!this.isCurrent(raster, strip)) {
				if (this.time < TIME) {
					const start = performance.now();
					raster = this.make(key, strip, box);
					this.time += performance.now() - start;
				} else {
					this.isLeftOver = true;
					if (!raster?.canvas) {
						drawPlaceholders(strip, drawPlaceholder);
						continue;
					}
				}
			}
			this.shown.add(key);
			if (!raster?.canvas) {
				this.drawTexts(context, strip.parts, origin);
				continue;
			}
			this.rasters.delete(key);
			this.rasters.set(key, raster);
			const { canvas, left, top } = raster;
			// A little off, until it is made anew.
			const scale = raster.twipsPerPixel / this.twipsPerPixel;
			if (scale === 1) context.drawImage(canvas, origin.x + left, origin.y + top);
			else {
				const [x, y] = [origin.x + left * scale, origin.y + top * scale];
				context.drawImage(canvas, x, y, canvas.width * scale, canvas.height * scale);
			}
		}
	}

	/** All texts of the rows, then what lies over them. */
	private drawTexts(context: CanvasRenderingContext2D, parts: readonly DrawnPart[], origin: XY): void {
		for (const name of textLayers) {
			const primitives = parts.flatMap(({ content }) => content.layers?.[name] ?? []);
			drawPrimitives(context, this.manager.renderer, origin, this.twipsPerPixel, primitives);
		}
	}

	private keyOf({ blockRow, blockColumn }: PlacedBlock, { strip }: TextStrip): string {
		return `${this.sheet}/${tavloBlockKey(blockRow, blockColumn)}/${strip}`;
	}

	/** A pixel more at each side, for the edges of letters. */
	private boxOf({ ink }: TextStrip): Box {
		const pixels = this.twipsPerPixel;
		return {
			left: Math.floor(ink.x / pixels) - 1,
			top: Math.floor(ink.y / pixels) - 1,
			right: Math.ceil((ink.x + ink.width) / pixels) + 1,
			bottom: Math.ceil((ink.y + ink.height) / pixels) + 1,
		};
	}

	private isCurrent(raster: TextRaster | undefined, { parts }: TextStrip): boolean {
		return (
			raster?.resources === this.manager.resourceVersion() &&
			raster.twipsPerPixel === this.twipsPerPixel &&
			raster.background === app.sectionContainer.getDocumentBackgroundColor() &&
			raster.parts.length === parts.length &&
			raster.parts.every((part, i) => part === parts[i])
		);
	}

	private make(key: string, { parts }: TextStrip, { left, top, right, bottom }: Box): TextRaster {
		const [width, height] = [right - left, bottom - top];
		const raster: TextRaster = {
			parts,
			resources: this.manager.resourceVersion(),
			background: app.sectionContainer.getDocumentBackgroundColor(),
			twipsPerPixel: this.twipsPerPixel,
			left,
			top,
			bytes: 0,
		};
		if (width > 0 && height > 0 && width <= LARGEST && height <= LARGEST) {
			const canvas = canvases.make(width, height);
			const context = canvas.getContext('2d');
			if (context) {
				this.drawTexts(context, parts, { x: -left, y: -top });
				Object.assign(raster, { canvas, bytes: width * height * 4 });
				canvas.addEventListener('contextlost', () => {
					if (this.rasters.get(key) !== raster) return;
					this.drop(key);
					app.sectionContainer?.requestReDraw();
				});
			}
		}
		this.drop(key);
		this.rasters.set(key, raster);
		this.bytes += raster.bytes;
		return raster;
	}

	private drop(key: string): void {
		this.bytes -= this.rasters.get(key)?.bytes ?? 0;
		this.rasters.delete(key);
	}

	/** Never those that the last frame has shown. */
	private evict(limit: number, kept?: string): void {
		for (const key of this.rasters.keys()) {
			if (this.bytes <= limit) return;
			if (!this.shown.has(key) && key !== kept) this.drop(key);
		}
	}

	// --- While the page is idle

	/** What is within a view around the pane, and the blocks further down. */
	queue(
		pane: SheetPane,
		sheet: SheetVectorData,
		drawn: readonly PlacedBlock[],
		ahead: readonly SheetBlock[],
	): void {
		const { left, top, right, bottom } = pane.view;
		const [width, height] = [right - left, bottom - top];
		const area = { left: left - width, top: top - height, right: right + width, bottom: bottom + height };
		const blocks = [...drawn.map((placed) => ({ placed })), ...ahead.map((held) => ({ held }))];
		for (const block of blocks) {
			const { startColumn, startRow } = 'placed' in block ? block.placed : block.held;
			const origin = cellOrigin(pane, startColumn, startRow);
			if (origin) this.jobs.push({ sheet, block, origin, area });
		}
	}

	private schedule(): void {
		if (this.isScheduled || !this.jobs.length) return;
		this.isScheduled = true;
		const run = (timeLeft: () => number) => {
			this.isScheduled = false;
			this.runJobs(timeLeft);
			this.schedule();
		};
		if (window.requestIdleCallback) {
			window.requestIdleCallback((deadline) => run(() => deadline.timeRemaining()));
			return;
		}
		setTimeout(() => {
			const end = performance.now() + TIME;
			run(() => end - performance.now());
		}, IDLE_AFTER);
	}

	private runJobs(timeLeft: () => number): void {
		while (app.tile.size.x && this.jobs.length) {
			const [{ sheet, block, origin, area }] = this.jobs;
			const isHere =
				sheet.id === this.sheet && this.twipsPerPixel === app.tile.size.x / RenderManager.tileSize;
			const placed = isHere
				? 'placed' in block
					? block.placed
					: this.manager.placedBlock(sheet, block.held)
				: undefined;
			for (const strip of placed ? tavloTextStrips(placed, STRIP_ROWS) : []) {
				if (timeLeft() < 1) return;
				const box = this.boxOf(strip);
				const key = this.keyOf(placed!, strip);
				const held = this.rasters.get(key);
				if (isOutside(box, origin, area) || this.isCurrent(held, strip)) continue;
				const bytes = (box.right - box.left) * (box.bottom - box.top) * 4;
				const room = MOST_BYTES - bytes + (held?.bytes ?? 0);
				this.evict(room, key);
				if (this.bytes > room) {
					this.jobs = [];
					return;
				}
				this.make(key, strip, box);
			}
			this.jobs.shift();
		}
	}
}

function isOutside({ left, top, right, bottom }: Box, { x, y }: XY, view: Frame): boolean {
	return x + right < view.left || x + left > view.right || y + bottom < view.top || y + top > view.bottom;
}

function drawPlaceholders({ parts }: TextStrip, draw: (column: number, row: number) => void): void {
	for (const { content } of parts) {
		for (const { type, column, row } of (content.layers?.text ?? []) as readonly CellText[]) {
			if (type === 'tavloCellText') draw(column, row);
		}
	}
}
