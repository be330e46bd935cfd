/** How the mouse pointer looks over the document: it says what a press would do there. */

import { app } from '../../../core/app';
import { Point } from '../../../geometry/Point';
import { Cursor } from '../../../layer/marker/Cursor';
import { objectsAnswerPointer } from './localContent';
import type { MouseControl } from './MouseControl';
import './pointerShape.css';

const CELL_POINTER = 'spreadsheet-cursor';

export const pointerShape = {
	setCursorType(this: MouseControl): void {
		const { _docLayer: layer } = app.map;
		const wanted = layer._coreMousePointer;
		const overObjects = this._pointerOverObjects();
		if (overObjects) this.showPointer(overObjects);
		else if (layer.isTavlo()) {
			if (wanted === 'pointer') this.showPointer(wanted);
			else if (this.isInEditedCell()) this.showPointer('text');
			else this.showPointer('', true);
		} else if (layer._pageLinkAt(this.toDocumentPoint(this.currentPosition))) {
			this.showPointer('pointer');
		} else if (wanted && wanted !== 'default') {
			this.showPointer(wanted);
		} else if (app.file.textCursor.visible) {
			this.showPointer('text');
		} else {
			this.showPointer('');
		}
	},

	/** Nothing where the client doesn't know the objects, and over the cells between those of a sheet. */
	_pointerOverObjects(this: MouseControl): string | undefined {
		const { objects } = app.definitions;
		if (!objects || !objectsAnswerPointer()) return undefined;
		const { x, y } = this.toDocumentPoint(this.currentPosition);
		const { RenderGeometrySection, LassoSelect } = objects;
		if (app.map._docLayer.isTavlo() && RenderGeometrySection.objectIdAt(x, y) === undefined) return undefined;
		const isLassoDrawn = RenderGeometrySection.dragSelect instanceof LassoSelect;
		if (isLassoDrawn || this._beginsLasso()) return LassoSelect.pointer();
		const pointer = RenderGeometrySection.pointerAt(x, y);
		return Cursor.getCustomCursor(pointer) ?? pointer;
	},

	/** Whether a drag from here would draw one. */
	_beginsLasso(this: MouseControl): boolean {
		const { objects } = app.definitions;
		if (!objects?.LassoSelect.drawnWith(this.keysHeld) || app.sectionContainer.isDraggingSomething())
			return false;
		const { x, y } = this.toDocumentPoint(this.currentPosition);
		if (objects.RenderGeometrySection.pointerAt(x, y) !== 'default') return false;
		return objects.LassoSelect.mayBeginAt(new Point(x, y));
	},

	/** A modifier key went down or up while the mouse stands still. */
	followTheLassoPointer(this: MouseControl): void {
		const { objects } = app.definitions;
		if (!objects || !this.containerObject?.isHovered(this) || objects.Interaction.modeOn()) return;
		// The browser writes the pointer in a form of its own.
		const isShown = this.containerObject.getCanvasStyle().cursor.includes(objects.LassoSelect.pointerImage);
		if (isShown !== this._beginsLasso()) this.setCursorType();
	},

	/** The server wants another pointer. Over what stands beside the document, it isn't the server's. */
	onEnginePointer(this: MouseControl): void {
		if (this.containerObject?.isHovered(this)) this.setCursorType();
	},

	/** Written only when it changes: pages work out styles again after each write. */
	showPointer(this: MouseControl, pointer: string, overCells = false): void {
		const canvas = this.containerObject?.canvas;
		if (!canvas) return;
		if (canvas.classList.contains(CELL_POINTER) !== overCells) canvas.classList.toggle(CELL_POINTER);
		if (canvas.style.cursor !== pointer) canvas.style.cursor = pointer;
	},

	isInEditedCell(this: MouseControl): boolean {
		const { x, y } = this.currentPosition;
		return app.file.textCursor.visible && app.tavlo.cellCursor.rectangle.containsPoint([x, y]);
	},
};
