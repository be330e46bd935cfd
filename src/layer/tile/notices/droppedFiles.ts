/** Files that people drop on a desktop app's window. The app hands them over, as the page itself gets no drop. */

import { app } from '../../../core/app';
import { fromBase64 } from '../../../core/base64';
import { SimplePoint } from '../../../geometry/SimplePoint';
import { insertFileList } from '../../../protocol/files';
import type { CanvasTileLayer } from '../CanvasTileLayer';

export const droppedFiles = {
	/**
	 * Inserts the file where it was dropped, in device pixels of the page; a drop on the frame of the window has a
	 * negative place, and the file goes to the caret.
	 */
	insertDroppedFile(
		this: CanvasTileLayer,
		name: string,
		mimeType: string,
		base64Data: string,
		x: number,
		y: number,
	): void {
		if (x >= 0 && y >= 0) this._moveCursorToDropPoint(x, y);
		this._map._clip._asyncReadPasteFile(new File([fromBase64(base64Data)], name, { type: mimeType }));
	},

	/** Inserts several at once, as one step to undo. Their addresses come one a line, in UTF-8. */
	insertDroppedFiles(this: CanvasTileLayer, x: number, y: number, base64UriList: string): void {
		if (!this._map.isEditMode()) return;
		if (x >= 0 && y >= 0) this._moveCursorToDropPoint(x, y);
		app.socket.sendMessage(`${insertFileList}\n${new TextDecoder().decode(fromBase64(base64UriList))}`);
	},

	_moveCursorToDropPoint(this: CanvasTileLayer, x: number, y: number): void {
		const { left, top } = app.sectionContainer.getCanvasBoundingClientRect();
		const [anchorX, anchorY] = app.sectionContainer.getDocumentAnchor();
		const ratio = window.devicePixelRatio || 1;
		const place = (position: number, edge: number, anchor: number) =>
			(position / ratio - edge) * app.dpiScale - anchor;
		const point = SimplePoint.fromCorePixels([place(x, left, anchorX), place(y, top, anchorY)]);
		// A Ctrl key that is still held from the drag would keep the caret where it is.
		app.activeDocument.mouseControl.moveCursorToPoint(point, 0);
	},
};
