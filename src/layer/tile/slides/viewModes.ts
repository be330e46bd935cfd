/**
 * How a presentation is looked at: its slides, their notes, or the master pages. The context of the selection
 * names the mode, but also other things, such as a shape; then the mode is still the one named last.
 */

import { RenderManager } from '../../../app/tiles/RenderManager';
import { app } from '../../../core/app';
import { viewMode as keptViewMode, type SlideViewMode, slideViewModes } from '../../../protocol/parts';
import { statusRequest } from '../../../protocol/session';
import type { SlidraTileLayer } from './SlidraTileLayer';

const names = Object.keys(slideViewModes) as SlideViewMode[];

export const viewModeChanges = {
	_onContextChange(this: SlidraTileLayer, context: string): void {
		const name = names.find((name) => slideViewModes[name].context === context);
		if (!name) return;
		// The tiles of the master page come with the state of its command.
		if (name !== 'master') this._leafThrough(name);
		const wasMaster = this.isMasterView();
		this._lastViewModeContext = context;
		if (this.isMasterView() !== wasMaster) {
			// The master pages are another list of parts.
			app.socket.sendMessage(statusRequest);
			this.invalidatePreviewsUponContextChange = true;
		}
		this._handleViewModeState(name);
	},

	/** Slides or notes: the same parts, which look different. */
	_leafThrough(this: SlidraTileLayer, name: 'normal' | 'notes'): void {
		const { mode } = slideViewModes[name];
		app.slidra.notesMode = name === 'notes';
		this._map.notesPanel?.refreshState();
		document.getElementById('notesmode')?.classList.toggle('selected', name === 'notes');
		if (app.activeDocument.isModeActive(mode)) return;
		app.activeDocument.activeModes = [mode];
		RenderManager.refreshTilesInBackground();
		this._onShownPartChanged();
	},

	isMasterView(this: SlidraTileLayer): boolean {
		return this._lastViewModeContext === 'MasterPage';
	},

	/** Brings back the mode in which the user left the document, and from then on has the server remember it. */
	_handleViewModeState(this: SlidraTileLayer, mode: SlideViewMode): void {
		const isFirst = this._lastReportedViewMode === undefined;
		if (isFirst) {
			this._lastReportedViewMode = mode;
			const saved = names.find((name) => name === app.slidra.savedViewMode);
			// Who only reads has no master pages: the command would do nothing.
			if (!saved || saved === mode || (saved === 'master' && !this._map.isEditMode())) return;
			this._lastReportedViewMode = saved;
			this._restoringViewMode = true;
			this._map.sendVyxCommand(slideViewModes[saved].command);
		} else if (this._restoringViewMode) {
			this._restoringViewMode = false;
		} else if (mode !== this._lastReportedViewMode) {
			this._lastReportedViewMode = mode;
			if (!window.ThisIsAnApp) app.socket.sendMessage(keptViewMode.write({ mode }));
		}
	},

	/** After a drop the server's new view shows the slides: the user's mode comes back as when a document is opened. */
	_restoreViewMode(this: SlidraTileLayer): void {
		const mode = this._lastReportedViewMode;
		// Of the slides themselves no context is reported anew.
		if (!mode || mode === 'normal') return;
		app.slidra.savedViewMode = mode;
		this._lastReportedViewMode = undefined;
		this._restoringViewMode = false;
	},
};
