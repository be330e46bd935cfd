/** Which commands the menus offer for the selected objects, where the client knows that itself; and some that it runs. */

import { RenderManager } from '../../app/tiles/RenderManager';
import { app } from '../../core/app';
import type { GraphicSelection } from '../GraphicSelection';

export const commandStates = {
	tellTheStates(this: GraphicSelection): void {},

	/** The commands of menus and buttons ask this before they leave. */
	takesTheCommand(this: GraphicSelection, _command: string): boolean {
		return false;
	},

	toggleCropping(this: GraphicSelection): void {
		this.cropping = !this.cropping;
		app.map.fire('commandstatechanged', { commandName: '.vyx:Crop', state: String(this.cropping) });
		this.selectionSection?.refresh();
		if (RenderManager.drawsFromObjects()) app.sectionContainer.requestReDraw();
	},
};
