/**
 * Draws the cells of blocks that have their places, on a canvas whose unit is a pixel. The page and the tiles of the
 * document server have the same order of layers, and so the same look.
 */

import { console } from '../../core/console';
import type { XY } from '../../geometry/XY';
import type { Primitive } from '../../protocol/vectors/primitives';
import type { BlockPart, GridCover, SheetTextEdit } from '../../protocol/vectors/sheets';
import { type Context, keepState } from '../canvases';
import type { VectorPrimitiveRenderer } from '../VectorPrimitiveRenderer';
import type { PlacedRange } from './blocks';

/** Pixels by which they are drawn off: borders on the lines of the grid, and fills between them. */
export const cellLayers = [
	{ name: 'background', shiftX: 0, shiftY: -1 },
	{ name: 'borders', shiftX: -1, shiftY: -1 },
	{ name: 'text', shiftX: 0, shiftY: 0 },
	{ name: 'extras', shiftX: 0, shiftY: 0 },
	{ name: 'marks', shiftX: 0, shiftY: 0 },
] as const;

export type DrawnPart = BlockPart<PlacedRange>;

/** What was drawn in their order before. The corner of the first cell is at `origin`. */
export function drawPrimitives(
	context: Context,
	renderer: VectorPrimitiveRenderer,
	origin: XY,
	twipsPerPixel: number,
	primitives: readonly Primitive[] | undefined,
): void {
	if (!primitives?.length) return;
	keepState(context, () => {
		context.translate(origin.x, origin.y);
		context.scale(1 / twipsPerPixel, 1 / twipsPerPixel);
		renderer.notePage(context);
		try {
			for (const primitive of primitives) drawOne(context, renderer, primitive);
		} finally {
			renderer.notePage(null);
		}
	});
}

/** Those that can't be drawn are told once, and cost only themselves. */
const broken = new WeakSet<object>();

function drawOne(context: Context, renderer: VectorPrimitiveRenderer, primitive: Primitive): void {
	if (broken.has(primitive)) return;
	try {
		renderer.renderPrimitive(context, primitive);
	} catch (failure) {
		broken.add(primitive);
		console.error('Part of a cell can not be drawn:', failure);
	}
}

/** Hides the lines of the grid within merged cells and below long texts; those at the edges stay. */
export function coverGrid(
	context: Context,
	part: DrawnPart,
	origin: XY,
	twipsPerPixel: number,
	paper: string,
	lineWidth = 1,
): void {
	for (const cover of (part.content.layers?.gridCover ?? []) as readonly GridCover<PlacedRange>[]) {
		for (const { rect } of cover.areas ?? []) {
			if (!rect) continue;
			const width = Math.round(rect.width / twipsPerPixel) - lineWidth;
			const height = Math.round(rect.height / twipsPerPixel) - lineWidth;
			if (!(width > 0 && height > 0)) continue;
			context.fillStyle = paper;
			context.fillRect(
				Math.round(origin.x + rect.x / twipsPerPixel),
				Math.round(origin.y + rect.y / twipsPerPixel),
				width,
				height,
			);
		}
	}
}

/** What somebody writes in cells: these are covered from `start` to `end`, but for the line of the grid behind them. */
export function drawCellEdit(
	context: Context,
	renderer: VectorPrimitiveRenderer,
	{ background, primitives }: Pick<SheetTextEdit, 'background' | 'primitives'>,
	start: XY,
	end: XY | undefined,
	twipsPerPixel: number,
	lineWidth = 1,
): void {
	if (end && background) {
		context.fillStyle = renderer._fillColor(background);
		context.fillRect(start.x, start.y, end.x - start.x - lineWidth, end.y - start.y - lineWidth);
	}
	drawPrimitives(context, renderer, start, twipsPerPixel, primitives);
}
