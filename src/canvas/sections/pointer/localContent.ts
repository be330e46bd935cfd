/** What the client itself knows of the content under the pointer, and so can answer for. Places are twips. */

import { RenderManager } from '../../../app/tiles/RenderManager';
import { app } from '../../../core/app';
import type { SimplePoint } from '../../../geometry/SimplePoint';
import type { TavloTileLayer } from '../../../layer/tile/sheets/TavloTileLayer';
import type { Cell } from '../../../selection/ObjectClasses';

/** While one of these is on, the server does something where the mouse is let go. */
const appliedOnRelease = ['.vyx:FormatPaintbrush', '.vyx:CharBackgroundExt'];

export function objectsAnswerPointer(): boolean {
	return app.definitions.objects?.RenderGeometrySection.answersPointer() ?? false;
}

/** The client draws the text in which the caret stands. */
export function editsTextHere(): boolean {
	return app.file.textCursor.visible && (objectsAnswerPointer() || drawsTextPages());
}

/** The text frame or the object that holds the text there. */
export function textAt({ x, y }: SimplePoint): number | undefined {
	if (drawsTextPages()) return RenderManager.textFrameAt(x, y);
	return app.definitions.objects?.RenderGeometrySection.objectIdAt(x, y);
}

function drawsTextPages(): boolean {
	if (RenderManager.kind() !== 'text') return false;
	const { stateChangeHandler } = app.map;
	return !appliedOnRelease.some((command) => stateChangeHandler.getItemValue(command) === 'true');
}

/** The selected table, where its cells are known. */
export function selectedTable() {
	const { objects } = app.definitions;
	const data = objects?.ClassicTableContext.data();
	if (!objects || !data) return undefined;
	const { ClassicTableContext: tables, Interaction } = objects;
	const context = Interaction.context();
	if (!context.selectCellRange) return undefined;
	const layout = tables.layout(data);
	return {
		cellAt: ({ x, y }: SimplePoint) => tables.cellAt(layout, x, y),
		/** Where a selection of cells goes on from. */
		startCell(): Cell | null | undefined {
			if (app.file.textCursor.visible) return tables.editedCell(layout);
			return app.map._docLayer._cellSelectionArea && tables.anchor;
		},
		select: (from: Cell, to: Cell) => context.selectCellRange?.(from, to),
	};
}

export function isSameCell(a: Cell, b: Cell): boolean {
	return a.column === b.column && a.row === b.row;
}

export function sheetLayer(): TavloTileLayer | undefined {
	const { _docLayer: layer } = app.map;
	return layer.isTavlo() ? (layer as TavloTileLayer) : undefined;
}
