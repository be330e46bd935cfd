/**
 * Clicks that the client answers itself, as it knows the objects, texts or cells under the pointer. Each function
 * tells whether it has; what none of them takes goes to the server.
 */

import { RenderManager } from '../../../app/tiles/RenderManager';
import { app } from '../../../core/app';
import { Point } from '../../../geometry/Point';
import { QFButtons, VYXModifier } from '../../../protocol/modifiers';
import {
	editsTextHere,
	isSameCell,
	objectsAnswerPointer,
	selectedTable,
	sheetLayer,
	textAt,
} from './localContent';
import type { ClickInfo, MouseControl } from './MouseControl';

const { SHIFT, ALT } = VYXModifier;

/** These clicks go through the objects that lie on each other, and never count as a double click. */
export function isAltClick(modifier: number): boolean {
	return modifier === ALT || modifier === (ALT | SHIFT);
}

export const localClicks = {
	takeFirstClick(this: MouseControl, click: ClickInfo): boolean {
		if (click.buttons !== QFButtons.left) return false;
		return (
			this.selectCellsByShiftClick(click) ||
			this.selectObjectAt(click) ||
			this.placeCaretAt(click) ||
			this.selectCellsAt(click)
		);
	},

	takeMultiClick(this: MouseControl, click: ClickInfo, count: number): boolean {
		if (click.buttons !== QFButtons.left || click.modifier) return false;
		return (count === 2 && this.doublePressTaken(click)) || this.selectTextAt(click, count);
	},

	/** With Alt, each click goes to the next object behind. */
	selectObjectAt(this: MouseControl, { sendingPosition, buttons, modifier }: ClickInfo): boolean {
		const { objects, graphicSelection } = app.definitions;
		if (buttons !== QFButtons.left || !objects || !objectsAnswerPointer()) return false;
		// The click ends the edit, which is the server's to do.
		if (app.file.textCursor.visible) return false;
		const { x, y } = this.toDocumentPoint(sendingPosition);
		graphicSelection.pressedAt = new Point(x, y);
		const context = objects.Interaction.context();
		const { RenderGeometrySection } = objects;
		const taken = isAltClick(modifier)
			? context.altPress(RenderGeometrySection.objectIdsAt(x, y), (modifier & SHIFT) !== 0)
			: context.press(RenderGeometrySection.objectIdAt(x, y), modifier);
		if (taken) graphicSelection.updateSelectionSection();
		return taken;
	},

	doublePressTaken(this: MouseControl, { sendingPosition }: ClickInfo): boolean {
		const { objects } = app.definitions;
		if (!objects || !objectsAnswerPointer() || app.file.textCursor.visible) return false;
		const { x, y } = this.toDocumentPoint(sendingPosition);
		return objects.Interaction.context().doublePress(objects.RenderGeometrySection.objectIdAt(x, y));
	},

	placeCaretAt(this: MouseControl, { sendingPosition, modifier }: ClickInfo): boolean {
		if (modifier || !editsTextHere()) return false;
		const place = this.toDocumentPoint(sendingPosition);
		return RenderManager.placeCaretAt(place.x, place.y, textAt(place));
	},

	/** Two clicks select a word, three a paragraph. */
	selectTextAt(this: MouseControl, { sendingPosition }: ClickInfo, count: number): boolean {
		if ((count !== 2 && count !== 3) || !editsTextHere()) return false;
		const place = this.toDocumentPoint(sendingPosition);
		const text = textAt(place);
		return count === 2
			? RenderManager.selectWordAt(place.x, place.y, text)
			: RenderManager.selectParagraphAt(place.x, place.y, text);
	},

	/** Of a table: from the cell in which one writes, or from which cells are selected already. */
	selectCellsByShiftClick(this: MouseControl, { sendingPosition, modifier }: ClickInfo): boolean {
		const table = modifier === SHIFT ? selectedTable() : undefined;
		const start = table?.startCell();
		const target = table?.cellAt(this.toDocumentPoint(sendingPosition));
		if (!start || !target) return false;
		// Within the cell, Shift selects text.
		if (app.file.textCursor.visible && isSameCell(start, target)) return false;
		table?.select(start, target);
		return true;
	},

	/** Of a sheet. */
	selectCellsAt(this: MouseControl, { sendingPosition, modifier }: ClickInfo): boolean {
		return modifier === SHIFT && (sheetLayer()?.selectCellsTo(sendingPosition) ?? false);
	},
};
