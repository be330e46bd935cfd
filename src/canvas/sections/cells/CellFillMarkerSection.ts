/**
 * The handle at the corner of the selected cells. Who drags it has the cells beyond filled in, by what stands in
 * the selected ones; the frame shows how far.
 */

import { app } from '../../../core/app';
import { themeColor } from '../../../dom/themeColor';
import type { Bounds } from '../../../geometry/Bounds';
import type { Pair } from '../../../geometry/SimplePoint';
import { SimplePoint } from '../../../geometry/SimplePoint';
import { CSections } from '../../CSections';
import { CellHandleSection } from './CellHandleSection';

export class CellFillMarkerSection extends CellHandleSection {
	/** The frame may be in sight where the handle isn't. */
	override isAlwaysVisible = true;
	protected override readonly extent = 9;

	private cursorCorner?: Pair;
	private selectionCorner?: Pair;
	private area?: Bounds;

	constructor() {
		super(CSections.CellFillMarker.name, CSections.CellFillMarker);
	}

	override onInitialize(): void {
		app.events.on('TextCursorVisibility', () => this.place(), this.signal);
		app.events.on('updatepermission', () => this.place(), this.signal);
	}

	/** The lower right corner of the cell cursor, in core pixels; nothing while there is none. */
	calculatePositionViaCellCursor(corner: Pair | undefined): void {
		this.cursorCorner = corner;
		this.place();
	}

	/** The lower right corner of the selected cells, in core pixels. The marker stands there as long as there are some. */
	calculatePositionViaCellSelection(corner: Pair | undefined): void {
		this.selectionCorner = corner;
		this.place();
	}

	/** What the drag would fill, in core pixels. */
	showArea(area: Bounds | undefined): void {
		this.area = area;
		this.containerObject?.requestReDraw();
	}

	/** While somebody writes in a cell there is nothing to fill in. */
	private place(): void {
		const isUsable = app.map.isEditMode() && !app.file.textCursor.visible;
		this.moveTo(isUsable ? (this.selectionCorner ?? this.cursorCorner) : undefined);
	}

	protected override get pressPlace(): SimplePoint {
		const { x2, y2 } = app.map._docLayer._cellSelectionArea ?? app.tavlo.cellCursor.rectangle;
		return new SimplePoint(x2, y2);
	}

	override onDraw(): void {
		const { context, size, area } = this;
		const line = app.roundedDpiScale;
		context.fillStyle = themeColor('--color-background-document');
		context.fillRect(0, 0, size[0], size[1]);
		context.fillStyle = themeColor('--color-primary');
		context.fillRect(line, line, size[0] - 2 * line, size[1] - 2 * line);
		if (!area) return;
		const { x, y } = area.min;
		context.strokeStyle = themeColor('--color-primary');
		context.lineWidth = line;
		context.setLineDash([4 * line, 2 * line]);
		const size2 = area.getSize();
		context.strokeRect(x - this.position[0] - line / 2, y - this.position[1] - line / 2, size2.x, size2.y);
	}
}
