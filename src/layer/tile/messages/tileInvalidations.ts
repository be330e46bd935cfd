/** Tells the renderer which part of the document has changed and must be fetched again. */

import { RenderManager } from '../../../app/tiles/RenderManager';
import { app } from '../../../core/app';
import { SimpleRectangle } from '../../../geometry/SimpleRectangle';
import { invalidateTiles } from '../../../protocol/tiles';
import type { CanvasTileLayer } from '../CanvasTileLayer';

export const tileInvalidations = {
	/** "invalidatetiles:" in any of its forms; what it doesn't name is the part and mode on the screen. */
	handleInvalidateTilesMsg(this: CanvasTileLayer, textMsg: string): void {
		const {
			part = this.getSelectedPart(),
			mode = app.activeDocument.activeModes[0],
			x,
			y,
			width,
			height,
			wid,
		} = invalidateTiles.read(textMsg);
		const area = new SimpleRectangle(x, y, width, height);
		if (part === this.getSelectedPart()) {
			this._map._debug?.tileInvalidations?.add([x, y, width, height], textMsg);
		}
		RenderManager.overlapInvalidatedRectangleWithView(part, mode, wid, area);
		this._onPartInvalidated(part, mode, area);
	},

	/** Asks for every tile of the part on the screen again. */
	_requestNewTiles(this: CanvasTileLayer): void {
		this.handleInvalidateTilesMsg('invalidatetiles: EMPTY');
		RenderManager.update();
	},
};
