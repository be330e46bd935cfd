/** Nothing is selected any more, by the server's word or as the document is drawn in another way. */

import type { GraphicSelection } from '../GraphicSelection';

export const resets = {
	/** The server has nothing selected. */
	resetSelectionRanges(this: GraphicSelection): void {
		this.selectionChanged([]);
		this.updateSelectionSection();
		this.rectangle = undefined;
		this.extraInfo = undefined;
		this.inPlaceActive = false;
		this.dropTileHandles();
	},

	/** The document comes as tiles from here on, or no longer. */
	drawingSwitched(this: GraphicSelection): void {
		this.dropTileHandles();
		this.rectangle = undefined;
		this.selectObjects([]);
		this.updateSelectionSection();
	},
};
