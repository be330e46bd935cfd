/**
 * Which commands the menus offer for the selected objects, where the client knows that itself; and some that it runs.
 * Where the server draws the page, all this is the server's.
 */

import { RenderManager } from '../../app/tiles/RenderManager';
import { VectorRenderingConfig } from '../../app/tiles/VectorRenderingConfig';
import { app } from '../../core/app';
import { isClosed } from '../../geometry/paths/PathGeometry';
import { elementIdOf } from '../../protocol/dialogs/widgets';
import { convertObjects, type ObjectConversion } from '../../protocol/objects/changes';
import { statesGivenHere } from '../contexts/commandStates';
import type { GraphicSelection } from '../GraphicSelection';
import { editedPath } from '../handles/paths/objectPath';
import { Interaction } from '../Interaction';
import { objectOf } from '../objects/page';

const conversions = new Map<string, ObjectConversion>([
	['.vyx:ChangeBezier', 'curve'],
	['.vyx:ChangePolygon', 'polygon'],
	['.vyx:convert_to_contour', 'contour'],
	['.vyx:ConvertToEditableShape', 'editable'],
]);

const givenHere = new Set(statesGivenHere);

/** Buttons of the ribbon that stand in one place. */
const [POINTS, CONVERSION] = ['shape-edit-points:EditPointsMenu', 'shape-convert-editable'];

const CLOSED_PATH = 'closepath';
const CROP = '.vyx:Crop';

export const commandStates = {
	/** Only what has changed since. */
	tellTheStates(this: GraphicSelection): void {
		if (!RenderManager.drawsFromObjects()) return;
		// An update of the page may come without some of them for a moment.
		if (!this.selectedObjectIDs.every((id) => objectOf(id))) return;
		this.tellThePathButtons();
		const states = Interaction.context().commandStates();
		for (const commandName of statesGivenHere) {
			const state = states.get(commandName) ? 'enabled' : 'disabled';
			if (this.statesGiven.get(commandName) === state) continue;
			this.statesGiven.set(commandName, state);
			app.map.fire('commandstatechanged', { commandName, state });
			if (window.ThisIsTheMacOSApp || window.ThisIsTheQtApp || window.ThisIsTheWindowsApp) {
				window.postMobileMessage?.(`COMMANDSTATECHANGED ${JSON.stringify({ commandName, state })}`);
			}
		}
	},

	/** The server's state of such a command counts only where it draws the page. */
	givesTheState(this: GraphicSelection, commandName: string): boolean {
		if (!givenHere.has(commandName)) return false;
		if (RenderManager.drawsFromObjects()) return true;
		this.statesGiven.delete(commandName);
		return false;
	},

	/** The commands of menus and buttons ask this before they leave. */
	takesTheCommand(this: GraphicSelection, command: string): boolean {
		if (!RenderManager.drawsFromObjects()) return false;
		const context = Interaction.context();
		switch (command) {
			case '.vyx:EnterGroup':
				return context.enterKey();
			case '.vyx:LeaveGroup':
				return context.leaveKey();
			case '.vyx:FormatUngroup':
				return context.ungroup();
		}
		const to = conversions.get(command);
		if (to) this.convertTheObjects(to);
		return to !== undefined;
	},

	/** Converts the selected objects. They keep their ids, so they stay selected. */
	convertTheObjects(this: GraphicSelection, to: ObjectConversion): void {
		const { selectedObjectIDs: ids } = this;
		if (ids.length) app.socket.sendMessage(convertObjects.write({ ids: [...ids], to }));
	},

	// --- The points of a path

	/** Only one path has points that people can take hold of. */
	isOnePath(this: GraphicSelection): boolean {
		return editedPath(this.selectedObjectIDs) !== undefined;
	},

	/** The ribbon has been built with the button for points, or with the one that makes a path. */
	pathButtonsBuiltFor(this: GraphicSelection, onePath: boolean): void {
		this.onePathToldAs = onePath;
	},

	tellThePathButtons(this: GraphicSelection): void {
		const { notebookbar } = app.map.uiManager;
		const isPath = this.isOnePath();
		if (isPath !== this.onePathToldAs && notebookbar && VectorRenderingConfig.isEnabled()) {
			this.onePathToldAs = isPath;
			const [shown, hidden] = isPath ? [POINTS, CONVERSION] : [CONVERSION, POINTS];
			if (app.map.uiManager.isButtonVisible(elementIdOf(shown))) notebookbar.showItem(shown);
			notebookbar.hideItem(hidden);
		}
		const isPathClosed = isClosed(editedPath(this.selectedObjectIDs));
		if (isPathClosed === this.closedToldAs) return;
		this.closedToldAs = isPathClosed;
		app.map.fire('commandstatechanged', { commandName: CLOSED_PATH, state: String(isPathClosed) });
	},

	// --- Cropping

	/** Otherwise the server has a mode for it. */
	takesTheCropSwitch(this: GraphicSelection): boolean {
		return RenderManager.drawsFromObjects();
	},

	toggleCropping(this: GraphicSelection): void {
		this.cropping = !this.cropping;
		app.map.fire('commandstatechanged', { commandName: CROP, state: String(this.cropping) });
		// There are other handles now.
		this.selectionSection?.travel?.leave();
		this.selectionSection?.refresh();
		if (RenderManager.drawsFromObjects()) app.sectionContainer.requestReDraw();
	},
};
