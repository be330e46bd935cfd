/**
 * The two handles by which a finger makes the selected range of cells larger or smaller: elsewhere on the sheet, a
 * finger scrolls. A mouse needs none.
 */

import { app } from '../../../core/app';
import { themeColor } from '../../../dom/themeColor';
import { SimplePoint } from '../../../geometry/SimplePoint';
import type { SimpleRectangle } from '../../../geometry/SimpleRectangle';
import { CSections } from '../../CSections';
import { CellHandleSection } from './CellHandleSection';

type Corner = 'start' | 'end';

class CellSelectionHandle extends CellHandleSection {
	/** Room for a finger; the dot is smaller. */
	protected override readonly extent = 36;

	constructor(private readonly corner: Corner) {
		super(`cell selection ${corner}`, CSections.DefaultForDocumentObjects);
	}

	update(): void {
		const cells = selectedCells();
		if (!cells) this.moveTo(undefined);
		else this.moveTo(this.corner === 'start' ? [cells.pX1, cells.pY1] : [cells.pX2, cells.pY2]);
	}

	/** In the cell at the other end, which stays selected. */
	protected override get pressPlace(): SimplePoint {
		const { x1, y1, x2, y2 } = selectedCells()!;
		const inside = app.pixelsToTwips;
		return this.corner === 'start'
			? new SimplePoint(x2 - inside, y2 - inside)
			: new SimplePoint(x1 + inside, y1 + inside);
	}

	/** A handle covers much of its cell, and of those around it. Who only taps there means what is below. */
	override onClick(point: SimplePoint, event: MouseEvent): void {
		this.mouse.onClick(this.onMouseControl(point), event);
	}

	override onDraw(): void {
		const { context, size } = this;
		context.fillStyle = themeColor('--color-primary');
		context.strokeStyle = themeColor('--color-background-document');
		context.lineWidth = 2 * app.roundedDpiScale;
		context.beginPath();
		context.arc(size[0] / 2, size[1] / 2, size[0] / 5, 0, 2 * Math.PI);
		context.fill();
		context.stroke();
	}
}

function selectedCells(): SimpleRectangle | undefined {
	const { visible, rectangle } = app.tavlo.cellCursor;
	if (!visible || app.file.textCursor.visible) return undefined;
	return app.map._docLayer._cellSelectionArea ?? rectangle;
}

export class CellSelectionMarkers {
	private static handles: CellSelectionHandle[] = [];

	/** Once for each document, before the first report of a cell. */
	static initiate(): void {
		CellSelectionMarkers.handles = [];
		if (window.mode.isDesktop()) return;
		CellSelectionMarkers.handles = [new CellSelectionHandle('start'), new CellSelectionHandle('end')];
		for (const handle of CellSelectionMarkers.handles) app.sectionContainer.addSection(handle);
	}

	/** Whatever decides where the handles are, and whether they show, may have changed. */
	static update(): void {
		for (const handle of CellSelectionMarkers.handles) handle.update();
	}
}
