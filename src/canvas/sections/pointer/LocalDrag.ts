/**
 * Drags that the client answers itself, as it knows what lies under the pointer: it carries objects, draws a frame
 * or a lasso around them, or selects text or cells. The server hears what comes of it, and nothing of the mouse.
 */

import { RenderManager } from '../../../app/tiles/RenderManager';
import { app } from '../../../core/app';
import { Point } from '../../../geometry/Point';
import type { SimplePoint } from '../../../geometry/SimplePoint';
import type { Cell, DragSelect, SelectionSection } from '../../../selection/ObjectClasses';
import {
	editsTextHere,
	isSameCell,
	objectsAnswerPointer,
	selectedTable,
	sheetLayer,
	textAt,
} from './localContent';

export interface LocalDrag {
	/** The view scrolls near its edge, and the drag goes on to what comes under the pointer. */
	readonly scrolls: boolean;
	/** What goes on with the drag: itself, another one, or nothing when the server has to. */
	moveTo(place: SimplePoint): LocalDrag | undefined;
	/** Without a place it is called off. */
	end(place?: SimplePoint): void;
}

/** In twips of the document, with the keys that were held. */
export interface DragStart {
	place: SimplePoint;
	modifier: number;
}

const pointOf = ({ x, y }: SimplePoint) => new Point(x, y);

/** The drag of an object; `modifier` is held now. */
export function beginCarrying(start: DragStart, modifier: number): LocalDrag | undefined {
	const { objects, graphicSelection } = app.definitions;
	if (!objects || !objectsAnswerPointer() || app.file.textCursor.visible) return undefined;
	const hit = objects.RenderGeometrySection.objectIdAt(start.place.x, start.place.y);
	if (hit === undefined) return undefined;
	graphicSelection.pressedAt = pointOf(start.place);
	const carried = objects.Interaction.context().takesHoldFor(hit, modifier);
	if (carried === undefined) return undefined;
	if (objects.ChangeOutbox.undoOnItsWay()) return new HeldBackDrag(start, modifier);
	graphicSelection.selectObjects([carried]);
	graphicSelection.updateSelectionSection();
	const section = graphicSelection.selectionSection;
	return section && new CarryingDrag(section, start);
}

/** A drag that selects, from where no object is taken hold of. */
export function beginSelecting(start: DragStart): LocalDrag | undefined {
	const { objects } = app.definitions;
	const press = pointOf(start.place);
	const drawn =
		objects?.FrameSelect.begins(press, start.modifier) ?? objects?.LassoSelect.begins(press, start.modifier);
	if (drawn) return new DrawnSelection(drawn);

	const { x, y } = start.place;
	if (start.modifier) return undefined;
	if (editsTextHere() && RenderManager.startTextDrag(x, y, textAt(start.place))) return new TextDrag(start);
	return sheetLayer()?.selectCellsFrom(start.place) ? new SheetCellsDrag() : undefined;
}

class CarryingDrag implements LocalDrag {
	readonly scrolls = false;

	constructor(
		private readonly section: SelectionSection,
		start: DragStart,
	) {
		section.beginCarrying(pointOf(start.place));
	}

	moveTo(place: SimplePoint): LocalDrag {
		this.section.carryTo(pointOf(place));
		return this;
	}

	end(place?: SimplePoint): void {
		if (place) this.section.finishCarrying(pointOf(place));
		else this.section.cancelCarrying();
	}
}

/** Until an undo has been answered, nobody knows where the object stands. */
class HeldBackDrag implements LocalDrag {
	readonly scrolls = false;

	constructor(
		private readonly start: DragStart,
		private readonly modifier: number,
	) {}

	moveTo(place: SimplePoint): LocalDrag | undefined {
		if (!app.definitions.objects?.ChangeOutbox.undoOnItsWay()) {
			return beginCarrying(this.start, this.modifier)?.moveTo(place);
		}
		app.definitions.graphicSelection.selectionSection?.showTheHoldBack();
		return this;
	}

	end(): void {}
}

/** A frame or a lasso. */
class DrawnSelection implements LocalDrag {
	readonly scrolls = true;

	constructor(private readonly drawn: DragSelect) {
		this.publish(drawn);
	}

	moveTo(place: SimplePoint): LocalDrag {
		this.drawn.dragTo(pointOf(place));
		app.sectionContainer.requestReDraw();
		return this;
	}

	end(place?: SimplePoint): void {
		this.publish(undefined);
		app.sectionContainer.requestReDraw();
		const selected = place && this.drawn.selects();
		if (!selected) return;
		app.definitions.graphicSelection.selectObjects(selected);
		app.definitions.graphicSelection.updateSelectionSection();
	}

	/** The section that shows the objects draws it. */
	private publish(drawn?: DragSelect): void {
		const { objects } = app.definitions;
		if (objects) objects.RenderGeometrySection.dragSelect = drawn;
	}
}

class TextDrag implements LocalDrag {
	readonly scrolls = true;

	constructor(private readonly start: DragStart) {}

	moveTo(place: SimplePoint): LocalDrag | undefined {
		const table = selectedTable();
		const from = table?.cellAt(this.start.place);
		const to = table?.cellAt(place);
		if (from && to && !isSameCell(from, to)) {
			this.end();
			return new TableCellsDrag(from).moveTo(place);
		}
		if (RenderManager.textDragLeavesItsText(place.x, place.y)) {
			this.end();
			return undefined;
		}
		RenderManager.dragTextTo(place.x, place.y);
		return this;
	}

	/** The selection stays, and the server hears of it. */
	end(): void {
		RenderManager.endTextDrag();
	}
}

/** From the text of one cell of a table into another cell. */
class TableCellsDrag implements LocalDrag {
	readonly scrolls = true;
	private to?: Cell;

	constructor(private readonly from: Cell) {}

	/** Outside the table, the cells stay selected as they are. */
	moveTo(place: SimplePoint): LocalDrag {
		const table = selectedTable();
		const to = table?.cellAt(place);
		if (to && !(this.to && isSameCell(to, this.to))) {
			this.to = to;
			table?.select(this.from, to);
		}
		return this;
	}

	end(): void {}
}

class SheetCellsDrag implements LocalDrag {
	readonly scrolls = true;

	moveTo(place: SimplePoint): LocalDrag {
		sheetLayer()?.selectCellsTo(place);
		return this;
	}

	end(): void {}
}
