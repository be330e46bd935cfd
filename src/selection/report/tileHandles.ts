/** What shows the selection after each report: in tiles the server's handles, elsewhere the selection section. */

import { RenderManager } from '../../app/tiles/RenderManager';
import { app } from '../../core/app';
import type { GraphicSelection } from '../GraphicSelection';

export const tileHandles = {
	updateGraphicSelection(this: GraphicSelection): void {
		if (RenderManager.drawsFromObjects()) this.updateSelectionSection();
		app.map._docLayer._updateCursorAndOverlay(false);
	},

	dropTileHandles(this: GraphicSelection): void {},

	/** A selected diagram has a button beside it. */
	checkDiagramData(this: GraphicSelection): void {
		if (RenderManager.drawsFromObjects()) this.updateGroupButtons();
	},
};
