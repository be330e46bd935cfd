/** The buttons beside the bands of groups and diagrams. */

import { app } from '../../core/app';
import { vyx } from '../../protocol/input';
import { selectObjects } from '../../protocol/objects/selection';
import type { GraphicSelection } from '../GraphicSelection';

export const groupButtons = {
	updateGroupButtons(this: GraphicSelection): void {},

	/** One group or diagram, whatever of it is selected. What it leaves, the server selects. */
	takeApart(this: GraphicSelection, objectId: number): void {
		this.takeTheNextReportAsItIs([objectId]);
		app.socket.sendMessage(selectObjects.write({ ids: [objectId] }));
		app.socket.sendMessage(vyx.write({ command: '.vyx:FormatUngroup' }));
	},
};
