/** How the mouse pointer looks over the document: it says what a press would do there. */

import { app } from '../../../core/app';
import type { MouseControl } from './MouseControl';
import { firstToTake } from './presses';
import './pointerShape.css';

const CELL_POINTER = 'spreadsheet-cursor';

export const pointerShape = {
	setCursorType(this: MouseControl): void {
		const { _docLayer: layer } = app.map;
		const wanted = layer._coreMousePointer;
		const place = this.toDocumentPoint(this.currentPosition);
		const local = firstToTake((taker) => taker.pointer?.({ place, modifier: this.keysHeld }));
		if (local) this.showPointer(local);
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
