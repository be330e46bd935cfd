/**
 * How a presentation is looked at: its slides, their notes, or the master pages. The context of the selection
 * names the mode, but also other things, such as a shape; then the mode is still the one named last.
 */

import { RenderManager } from '../../../app/tiles/RenderManager';
import { app } from '../../../core/app';
import { viewMode as keptViewMode } from '../../../protocol/parts';
import { statusRequest } from '../../../protocol/session';
import type { SlidraTileLayer } from './SlidraTileLayer';

interface ViewMode {
	/** The word by which the server remembers it for the user. */
	mode: string;
	/** The mode of the tiles. That of the master pages comes with the state of their command. */
	activeMode?: number;
	vyx: string;
}

const viewModes = new Map<string, ViewMode>([
	['DrawPage', { mode: 'normal', activeMode: 0, vyx: '.vyx:NormalMultiPaneGUI' }],
	['NotesPage', { mode: 'notes', activeMode: 2, vyx: '.vyx:NotesMode' }],
	['MasterPage', { mode: 'master', vyx: '.vyx:SlideMasterPage' }],
]);

export const viewModeChanges = {
	_onContextChange(this: SlidraTileLayer, context: string): void {
		const viewMode = viewModes.get(context);
		if (!viewMode) return;
		const { mode, activeMode } = viewMode;
		if (activeMode !== undefined) {
			app.slidra.notesMode = mode === 'notes';
			document.getElementById('notesmode')?.classList.toggle('selected', mode === 'notes');
			if (!app.activeDocument.isModeActive(activeMode)) {
				app.activeDocument.activeModes = [activeMode];
				RenderManager.refreshTilesInBackground();
				this._onShownPartChanged();
			}
		}
		const wasMaster = this.isMasterView();
		this._lastViewModeContext = context;
		if (this.isMasterView() !== wasMaster) {
			// The master pages are another list of parts.
			app.socket.sendMessage(statusRequest);
			this.invalidatePreviewsUponContextChange = true;
		}
		this._handleViewModeState(mode);
	},

	isMasterView(this: SlidraTileLayer): boolean {
		return this._lastViewModeContext === 'MasterPage';
	},

	/** Brings back the mode in which the user left the document, and from then on has the server remember it. */
	_handleViewModeState(this: SlidraTileLayer, mode: string): void {
		const isFirst = this._lastReportedViewMode === undefined;
		if (isFirst) {
			this._lastReportedViewMode = mode;
			const saved = [...viewModes.values()].find((known) => known.mode === app.slidra.savedViewMode);
			// Who only reads has no master pages: the command would do nothing.
			if (!saved || saved.mode === mode || (saved.mode === 'master' && app.file.readOnly)) return;
			this._lastReportedViewMode = saved.mode;
			this._restoringViewMode = true;
			this._map.sendVyxCommand(saved.vyx);
		} else if (this._restoringViewMode) {
			this._restoringViewMode = false;
		} else if (mode !== this._lastReportedViewMode) {
			this._lastReportedViewMode = mode;
			if (!window.ThisIsAnApp) app.socket.sendMessage(keptViewMode.write({ mode }));
		}
	},
};
