/** What the server's status says of slides: how many there are, how large, and which one is shown. */

import { RenderManager } from '../../../app/tiles/RenderManager';
import { ViewLayoutFileBased } from '../../../app/view/ViewLayoutFileBased';
import { app } from '../../../core/app';
import { SimplePoint } from '../../../geometry/SimplePoint';
import { getSlideSections, selectionIn, setClientPart } from '../../../protocol/parts';
import { type DocumentStatus, type SlidePart, status as statusForm } from '../../../protocol/session';
import { PageGridSettings } from '../../overlay/PageGridSettings';
import type { SlidraTileLayer } from './SlidraTileLayer';
import { idsIn } from './slideMoves';

export interface SlideStatus extends DocumentStatus {
	parts?: (SlidePart & { mode?: number; gridSnapEnabled?: boolean; gridVisible?: boolean })[];
	/** Where the slides differ, the size of each. */
	partdimensions?: { width: number; height: number }[];
	/** What all parts have in common: those of many slides would be long. */
	partdefaults?: Record<string, unknown>;
	/** Nothing else is new. */
	currentpageresized?: boolean;
	readonly?: boolean;
	/** Which list the parts are from: 0 the slides, 1 the master pages, 2 the notes. */
	mode?: number;
	gridSnapEnabled?: boolean;
	gridVisible?: boolean;
}

export const slideStatus = {
	/** "status:", "statusupdate:" and "partstatus:" */
	_onSlideStatus(this: SlidraTileLayer, status: SlideStatus, textMsg: string): void {
		const payload = textMsg.slice(textMsg.indexOf(':') + 2);
		if (status.width && status.height && payload !== this._documentInfo) {
			const isFirst = this._documentInfo === '';
			this._documentInfo = payload;
			if (isFirst && status.readonly === true) this._map.setPermission('readonly');
			this._takeStatus(status, textMsg.startsWith(statusForm.prefix) || status.viewid === this._viewId);
		}
		if (!this.invalidatePreviewsUponContextChange) return;
		this.invalidatePreviewsUponContextChange = false;
		this._invalidateAllPreviews();
	},

	_takeStatus(this: SlidraTileLayer, status: SlideStatus, isOwn: boolean): void {
		const before = this._shownPartAndMode();
		const [width, height] = [this._partWidthTwips, this._partHeightTwips];
		const modes = String(app.activeDocument.activeModes);
		// Who has chosen another zoom keeps it.
		const isFitted = this._slidraFitZoom?.level === this._map.getZoom();
		const { activeLayout } = app.activeDocument;
		const stack = activeLayout instanceof ViewLayoutFileBased ? activeLayout : undefined;
		const topBefore = stack?.top.pY ?? 0;
		const areNewSizes = this._takeSizes(status);
		const shown = isOwn ? this._takeOwnView(status) : this.getSelectedPart();
		if (!status.currentpageresized) this._takeParts(status);
		// Others may have put slides before the one that is shown.
		const index = this.getIndexFromPart(shown);
		this._selectedPart = index >= 0 ? index : Math.max(0, Math.min(this._selectedPart, this._parts - 1));
		// Then it stands elsewhere in the stack, and who reads it goes with it.
		stack?.scroll(0, stack.top.pY - topBefore);

		const hasOtherSize = status.width !== width || status.height !== height;
		const isSameView = String(app.activeDocument.activeModes) === modes;
		if (!width || (isFitted && isSameView && hasOtherSize)) this._fitWidthZoom(undefined, undefined, true);
		if (this._shownPartAndMode() !== before) this._onShownPartChanged();
		else this._updateOtherViewMarks();
		RenderManager.resetPreFetching(true);
		this._updateScrollLimits(!status.currentpageresized);
		if (!status.currentpageresized) this._tellParts(status);
		if (areNewSizes || app.socket._reconnecting) this._invalidateAllPreviews();
		// The slide has to be placed, and its tiles asked for.
		app.layoutingService.appendLayoutingTask(() => app.activeDocument.activeLayout.rebuildSingleWindowView());
	},

	/** Tells whether the slides have other sizes than before. */
	_takeSizes(this: SlidraTileLayer, { width, height, partscount, partdimensions }: SlideStatus): boolean {
		const areOthers = width !== this._partWidthTwips || height !== this._partHeightTwips;
		this._partWidthTwips = width;
		this._partHeightTwips = height;
		this._parts = partscount;
		const before = this._partDimensions;
		if (partdimensions)
			this._partDimensions = partdimensions.map((part) => new SimplePoint(part.width, part.height));
		this._layOutParts();
		// Where they differ, those are only the sizes of the one that is shown.
		if (!this._partDimensions.length) return areOthers;
		return (
			before.length !== this._partDimensions.length ||
			before.some((size, index) => !size.equals(this._partDimensions[index].toArray()))
		);
	},

	/** Takes the view's id. A new view of the server, after a drop, goes to the slide of this one if it still is there. */
	_takeOwnView(this: SlidraTileLayer, { viewid, selectedpart, parts, reattached }: SlideStatus): string {
		if (viewid < 0) app.console.assert(false, `Incorrect viewId received: ${viewid}`);
		this._viewId = viewid;
		app.activeDocument.setActiveViewID(viewid);
		if (reattached) this._partAfterDrop = selectedpart;
		// Picks that the drop has swallowed are sent again.
		if (!app.socket._reconnecting || reattached) return this._partAfterStatus(selectedpart);

		this._restoreViewMode();
		this._pendingPartPicks = [];
		this._sentSelection = undefined;
		this._movedOrders.forget();
		this._movedSections.forget();
		if (app.slidra.previewEditMode.active) {
			this._map.fire('commandstatechanged', {
				commandName: '.vyx:PreviewEditMode',
				state: { active: false },
			});
		}
		this._serverPart = selectedpart;
		const shown = this.getSelectedPart();
		const isThere = !parts || parts.some(({ part }) => part === shown);
		if (!shown || !isThere) return selectedpart;
		app.socket.sendMessage(setClientPart.write({ part: shown }));
		return shown;
	},

	/** Without a list, the one that there is holds on. */
	_takeParts(this: SlidraTileLayer, status: SlideStatus): void {
		const { parts, partdefaults, mode = parts?.[0]?.mode ?? 0 } = status;
		app.activeDocument.activeModes = [mode];
		if (!parts) return;
		const before = idsIn(app.slidra.partList);
		app.slidra.partList = parts.map((part) => ({ ...partdefaults, ...part }));
		this._keepMoves();
		if (before !== idsIn(app.slidra.partList)) {
			RenderManager.partListChanged();
			// They begin at other slides now.
			app.socket.sendMessage(getSlideSections);
		}
		this._keepSelection(app.slidra.partList);
		this._pendingPartPicks = this._pendingPartPicks.filter((part) => this.getIndexFromPart(part) >= 0);
	},

	/** A status that was on its way while people selected slides knows nothing of that. */
	_keepSelection(this: SlidraTileLayer, list: SlidePart[]): void {
		if (this._sentSelection === undefined) return;
		const inServer = selectionIn(list);
		const sent = new Set(this._sentSelection.split(','));
		for (const slide of list) slide.selected = sent.has(slide.part) ? 1 : 0;
		// Others may have deleted some of them.
		if (selectionIn(list) === inServer) this._sentSelection = undefined;
	},

	_tellParts(this: SlidraTileLayer, status: SlideStatus): void {
		const first = status.parts?.[0];
		if (!PageGridSettings.announce()) {
			this._tellGrid('.vyx:GridUse', status.gridSnapEnabled ?? first?.gridSnapEnabled);
			this._tellGrid('.vyx:GridVisible', status.gridVisible ?? first?.gridVisible);
		}
		this._map.fire('slidramodechanged', { mode: app.activeDocument.activeModes[0] });
		this._map._tellParts();
		this._refreshAnnotationsForLayout();
	},

	/** The engine only reports changes of these switches: here they get their first state. */
	_tellGrid(this: SlidraTileLayer, commandName: string, on: boolean | undefined): void {
		if (on !== undefined) this._map.fire('commandstatechanged', { commandName, state: String(on) });
	},

	_shownPartAndMode(this: SlidraTileLayer): string {
		return `${this.getSelectedPart()} ${app.activeDocument.activeModes}`;
	},
};
