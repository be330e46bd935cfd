/** How the mouse pointer looks over the document: it says what a press would do there. */

import { app } from '../../../core/app';
import type { SimplePoint } from '../../../geometry/SimplePoint';
import type { MouseControl } from './MouseControl';
import { pressTakers } from './presses';
import './pointerShape.css';

/** The class of a canvas that shows cells, and has no other pointer of its own. */
const CELL_POINTER = 'spreadsheet-cursor';

export const pointerShape = {
	setCursorType(this: MouseControl): void {
		const place = this.toDocumentPoint(this.currentPosition);
		const local = pressTakers.first((taker) => taker.pointer?.({ place, modifier: this.keysHeld }));
		this.showPointer(local ?? this.enginePointerAt(place));
	},

	enginePointerAt(this: MouseControl, place: SimplePoint): string {
		const { _docLayer: layer } = app.map;
		const wanted = layer._coreMousePointer;
		if (layer._pageLinkAt(place)) return 'pointer';
		if (wanted && wanted !== 'default') return wanted;
		return app.file.textCursor.visible ? 'text' : '';
	},

	/** The server wants another pointer. Over what stands beside the document, it isn't the server's. */
	onEnginePointer(this: MouseControl): void {
		if (this.containerObject?.isHovered(this)) this.setCursorType();
	},

	/** Written only when it changes: pages work out styles again after each write. */
	showPointer(this: MouseControl, pointer: string): void {
		const canvas = this.containerObject?.canvas;
		if (!canvas) return;
		const isOverCells = pointer === 'cell';
		if (canvas.classList.contains(CELL_POINTER) !== isOverCells) canvas.classList.toggle(CELL_POINTER);
		const own = isOverCells ? '' : pointer;
		if (canvas.style.cursor !== own) canvas.style.cursor = own;
	},
};
