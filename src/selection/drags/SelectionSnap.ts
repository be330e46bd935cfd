/**
 * Lines up what is dragged with the other objects of the page, or with its grid, and shows with what. One serves one drag:
 * the others stay where they are meanwhile. Lengths are twips.
 */

import { VectorPageGrid } from '../../canvas/sections/vector/VectorPageGrid';
import { app } from '../../core/app';
import { themeColor } from '../../dom/themeColor';
import { type Guide, lineUp, StandingBoxes } from '../../geometry/handles/lineUp';
import type { Range2D } from '../../geometry/Range2D';
import type { XY } from '../../geometry/XY';
import { PageGridSettings } from '../../layer/overlay/PageGridSettings';
import { selection } from '../selection';
import type { Held } from './SelectionInteraction';

/** CSS pixels. */
const REACH = 8;

/** Which lines of the box are dragged: its start, its middle and its end. */
export type Lines = readonly [start: boolean, middle: boolean, end: boolean];
const ALL: Lines = [true, true, true];

export class SelectionSnap {
	private readonly others: Record<'x' | 'y', StandingBoxes>;
	private guides: { x: readonly Guide[]; y: readonly Guide[] } = { x: [], y: [] };

	constructor(draggedIds: readonly number[]) {
		const boxes = selection.snapRectangles(draggedIds);
		this.others = { x: new StandingBoxes(boxes, false), y: new StandingBoxes(boxes, true) };
	}

	/** How much further the box goes. Ctrl turns the setting of the grid over. */
	look(box: Range2D, { ctrlKey, metaKey }: Held, across = ALL, down = ALL): XY {
		this.forget();
		// What is in a chart goes by that.
		if (selection.inPlaceObject !== undefined) return { x: 0, y: 0 };
		if (PageGridSettings.snapsToGrid() !== (ctrlKey || metaKey)) return toGrid(box, across, down);
		const reach = REACH * app.dpiScale * app.pixelsToTwips;
		const x = lineUp(box, this.others.x, reach, false, across);
		const y = lineUp(box, this.others.y, reach, true, down);
		this.guides = { x: x?.guides ?? [], y: y?.guides ?? [] };
		return { x: x?.by ?? 0, y: y?.by ?? 0 };
	}

	forget(): void {
		this.guides = { x: [], y: [] };
	}

	/** The context's unit is a twip of the page. */
	draw(context: CanvasRenderingContext2D): void {
		const { x, y } = this.guides;
		if (!x.length && !y.length) return;
		context.beginPath();
		for (const { at, from, to, isGap } of x) line(context, isGap ? [from, at, to, at] : [at, from, at, to]);
		for (const { at, from, to, isGap } of y) line(context, isGap ? [at, from, at, to] : [from, at, to, at]);
		context.strokeStyle = themeColor('--color-guide');
		context.lineWidth = app.roundedDpiScale * app.pixelsToTwips;
		context.setLineDash([]);
		context.stroke();
	}
}

/** By the line of the box that is dragged first. */
function toGrid(box: Range2D, across: Lines, down: Lines): XY {
	const at = {
		x: across[0] || !across[2] ? box.minX : box.maxX,
		y: down[0] || !down[2] ? box.minY : box.maxY,
	};
	const { x, y } = VectorPageGrid.nearestTo(at);
	return { x: across.includes(true) ? x - at.x : 0, y: down.includes(true) ? y - at.y : 0 };
}

function line(context: CanvasRenderingContext2D, [x1, y1, x2, y2]: readonly number[]): void {
	context.moveTo(x1, y1);
	context.lineTo(x2, y2);
}
