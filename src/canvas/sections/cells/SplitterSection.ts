/**
 * The lines between the cells that stay in place and those that scroll. Who drags one freezes more columns or rows, or
 * fewer, for everybody.
 */

import type { TavloSplitPanesContext } from '../../../app/view/panes/TavloSplitPanesContext';
import { app } from '../../../core/app';
import { themeColor } from '../../../dom/themeColor';
import type { Pair, SimplePoint } from '../../../geometry/SimplePoint';
import { CanvasSectionObject, type DragDistance } from '../../CanvasSectionObject';
import { CSections } from '../../CSections';

/** A line can be taken hold of within this distance, in CSS pixels. */
const REACH = 2;

export class SplitterSection extends CanvasSectionObject {
	override boundToSection = CSections.Tiles.name;

	/** Where the split was when it was taken hold of; nothing along an axis on which it stays. */
	private held: [x?: number, y?: number] = [];

	constructor(private readonly panes: TavloSplitPanesContext) {
		super(CSections.Splitter.name, CSections.Splitter);
		// The frame of a cell beside it lies over it.
		this.drawingOrder = CSections.Overlays.drawingOrder - 1;
	}

	override takesPointerAt(point: Pair): boolean {
		return app.map.isEditMode() && this.linesAt(point).some((split) => split !== undefined);
	}

	private linesAt([left, top]: Pair): [x?: number, y?: number] {
		const { x, y } = this.panes.getSplitInCorePixels();
		const isNear = (place: number, split: number) =>
			split > 0 && Math.abs(place - split) <= REACH * app.dpiScale;
		const fromStart = this.isTavloRTL() ? this.size[0] - left : left;
		return [isNear(fromStart, x) ? x : undefined, isNear(top, y) ? y : undefined];
	}

	override onMouseDown(point: SimplePoint): void {
		this.held = this.linesAt(point.pToArray());
	}

	override onMouseMove(point: SimplePoint, distance: DragDistance | null): void {
		if (!distance) {
			this.showPointer(this.linesAt(point.pToArray()));
			return;
		}
		const [x, y] = this.held;
		const { x: shownX, y: shownY } = this.panes.getSplitInCorePixels();
		const [dx, dy] = distance;
		const { sheetGeometry } = app.map._docLayer;
		if (!sheetGeometry) return;
		this.panes.setSplitPos(
			x === undefined
				? shownX
				: sheetGeometry.getColumnsGeometry().getNearestEdge(x + (this.isTavloRTL() ? -dx : dx)),
			y === undefined ? shownY : sheetGeometry.getRowsGeometry().getNearestEdge(y + dy),
		);
	}

	override onMouseUp(): void {
		this.held = [];
		this.panes.setSplitCellFromPos();
	}

	/** Only a drag is for the line. */
	override onClick(point: SimplePoint, event: MouseEvent): void {
		app.activeDocument.mouseControl.onClick(point, event);
	}

	override onContextMenu(point: SimplePoint, event: MouseEvent): void {
		app.activeDocument.mouseControl.onContextMenu(point, event);
	}

	override onDragCancel(): void {
		this.held = [];
		this.panes.setSplitPosFromCell();
	}

	private showPointer([x, y]: [x?: number, y?: number]): void {
		const style = this.containerObject?.getCanvasStyle();
		if (!style) return;
		if (x !== undefined && y !== undefined) style.cursor = 'move';
		else style.cursor = x === undefined ? 'row-resize' : 'col-resize';
	}

	/** On the last line of the grid that doesn't scroll. */
	override onDraw(): void {
		this.mirrorOnRTLSheet();
		const { context, size } = this;
		const { x, y } = this.panes.getSplitInCorePixels();
		const line = this.getLineWidth();
		context.fillStyle = themeColor('--color-border-darker');
		if (x) context.fillRect(x - line, 0, line, size[1]);
		if (y) context.fillRect(0, y - line, size[0], line);
	}
}
