/** A handle at the end of a marked range of cells. Its drag gives the range another last cell. */

import { app } from '../../../core/app';
import { themeColor } from '../../../dom/themeColor';
import { Bounds } from '../../../geometry/Bounds';
import type { Pair, SimplePoint } from '../../../geometry/SimplePoint';
import { CanvasSectionObject, type DragDistance, type PressEvent } from '../../CanvasSectionObject';
import { CSections } from '../../CSections';
import type { CellRangeMarkerSection } from './CellRangeMarkerSection';

/** CSS pixels along each side. */
const SIZE = 8;

export class CellRangeHandleSection extends CanvasSectionObject {
	override documentObject = true;

	private range?: Bounds;
	private part = 0;
	private command = '';
	/** Where a running drag would end. */
	private target?: Bounds;

	constructor(
		name: string,
		private readonly marker: CellRangeMarkerSection,
	) {
		super(name, CSections.CellRangeHandle);
		const side = Math.round(SIZE * app.dpiScale);
		this.size = [side, side];
	}

	/** The handle's lower right corner comes to this point of the document, in core pixels. */
	calculatePositionViaCellCursor([x, y]: Pair): void {
		this.setPosition(x - this.size[0], y - this.size[1]);
	}

	/** What the handle resizes, on which sheet, and the command that does it. */
	setCellRange(range: Bounds, part: number, command: string): void {
		Object.assign(this, { range, part, command });
	}

	override onMouseEnter(): void {
		const style = this.containerObject?.getCanvasStyle();
		if (style) style.cursor = 'nwse-resize';
	}

	override onMouseMove({ pX, pY }: SimplePoint, distance: DragDistance | null, _event: PressEvent): void {
		const { sheetGeometry } = app.map._docLayer;
		if (!distance || !this.range || !sheetGeometry) return;
		const { min } = this.range;
		const place = { x: this.position[0] + pX, y: this.position[1] + pY };
		const { x: column, y: row } = sheetGeometry.getCellFromPos(place, 'corepixels');
		this.target = new Bounds(min, [Math.max(min.x, column), Math.max(min.y, row)]);
		this.marker.showDragRange(this.target, this.part, themeColor('--color-primary'));
	}

	override onMouseUp(): void {
		const { target, command } = this;
		this.onDragCancel();
		if (!target || this.range?.equals(target)) return;
		const { min, max } = target;
		const value = [min.x, min.y, max.x, max.y].join(',');
		app.map.sendVyxCommand(command, { Range: { type: 'string', value } });
	}

	override onDragCancel(): void {
		this.target = undefined;
		this.marker.hideDragRange();
	}

	override onDraw(): void {
		this.context.fillStyle = themeColor('--color-primary');
		this.context.fillRect(0, 0, this.size[0], this.size[1]);
	}
}
