/** What the server's status says of slides: how many there are, how large, and which one is shown. */

import { RenderManager } from '../../../app/tiles/RenderManager';
import { app, type SlidePart } from '../../../core/app';
import { SimplePoint } from '../../../geometry/SimplePoint';
import { commandValuesRequest } from '../../../protocol/input';
import { getSlideSections, setClientPart } from '../../../protocol/parts';
import { type DocumentStatus, status as statusForm } from '../../../protocol/session';
import type { SlidraTileLayer } from './SlidraTileLayer';

interface SlideStatus extends DocumentStatus {
	parts?: (SlidePart & { mode?: number; gridSnapEnabled?: boolean; gridVisible?: boolean })[];
	partdimensions?: { width: number; height: number }[];
	currentpageresized?: boolean;
	readonly?: boolean;
	mode?: number;
	gridSnapEnabled?: boolean;
	gridVisible?: boolean;
}

export const slideStatus = {
	_takeStatus(this: SlidraTileLayer, status: DocumentStatus, textMsg: string): void {
		const payload = textMsg.slice(textMsg.indexOf(':') + 2);
		if (!status.width || !status.height || payload === this._documentInfo) return;
		const isFirst = this._documentInfo === '';
		const before = this.getSelectedPart();
		this._takeSizes(status as SlideStatus);
		if (isFirst && status.readonly === true) this._map.setPermission('readonly');
		if (textMsg.startsWith(statusForm.prefix) || status.viewid === this._viewId) {
			this._takeOwnView(status as SlideStatus);
		}
		RenderManager.resetPreFetching(true);
		if (!status.currentpageresized) this._takeParts(status as SlideStatus);
		this._documentInfo = payload;
		if (this.getSelectedPart() !== before) RenderManager.update();
		// The slide has to be placed, and its tiles asked for.
		app.layoutingService.appendLayoutingTask(() => app.activeDocument.activeLayout.rebuildSingleWindowView());
	},

	_takeSizes(this: SlidraTileLayer, { width, height, partscount, partdimensions }: SlideStatus): void {
		const { activeLayout } = app.activeDocument;
		const isFirstSize = this._partWidthTwips === 0;
		this._partWidthTwips = width;
		this._partHeightTwips = height;
		this._parts = partscount;
		if (partdimensions) {
			const sizes = partdimensions.map((part) => new SimplePoint(part.width, part.height));
			const changed =
				sizes.length !== this._partDimensions.length ||
				sizes.some(
					({ x, y }, index) => x !== this._partDimensions[index].x || y !== this._partDimensions[index].y,
				);
			this._partDimensions = sizes;
			if (changed) this._map.fire('invalidateparts');
		}
		app.activeDocument.fileSize = new SimplePoint(width, height);
		activeLayout.viewSize = new SimplePoint(width, height);
		activeLayout.refreshVisibleAreaRectangle();
		// A slide is seen whole at first.
		if (isFirstSize) this._fitWidthZoom(undefined, undefined, true);
	},

	/** The view's id, and the slide that it shows. After a drop the view goes back to its own slide. */
	_takeOwnView(this: SlidraTileLayer, { viewid, selectedpart, parts, reattached }: SlideStatus): void {
		this._viewId = viewid;
		app.activeDocument.setActiveViewID(viewid);
		const shown = this.getSelectedPart();
		const find = (part: string) =>
			(parts ?? app.slidra.partList ?? []).findIndex((slide) => slide.part === part);
		if (app.socket._reconnecting) {
			this._pendingPartPicks = [];
			if (shown && !reattached) {
				const isThere = find(shown) >= 0;
				if (isThere) app.socket.sendMessage(setClientPart.write({ part: shown }));
				this._selectedPart = Math.max(0, find(isThere ? shown : selectedpart));
				return;
			}
		}
		const selected = find(selectedpart);
		if (selected >= 0) this._selectedPart = selected;
	},

	/** Without a list, the one that there is holds on. */
	_takeParts(this: SlidraTileLayer, status: SlideStatus): void {
		const { parts } = status;
		const [first] = parts ?? [];
		if (parts) {
			// The shown slide may have another place now.
			const shown = this.getSelectedPart();
			app.slidra.partList = [...parts];
			const place = this.getIndexFromPart(shown);
			const isBroadcast = status.viewid !== this._viewId;
			if (isBroadcast && place >= 0) this._selectedPart = place;
			this._selectedPart = Math.min(this._selectedPart, parts.length - 1);
			this._pendingPartPicks = this._pendingPartPicks.filter((part) => this.getIndexFromPart(part) >= 0);
		}
		this._tellGrid('.vyx:GridUse', status.gridSnapEnabled ?? first?.gridSnapEnabled);
		this._tellGrid('.vyx:GridVisible', status.gridVisible ?? first?.gridVisible);
		const mode = status.mode ?? first?.mode ?? 0;
		app.activeDocument.activeModes = [mode];
		this._map.fire('slidramodechanged', { mode });
		const { _selectedPart: selectedPart, _parts: count, _docType: docType } = this;
		this._map.fire('updateparts', { selectedPart, parts: count, docType });
		app.socket.sendMessage(commandValuesRequest.write({ command: '.vyx:ViewAnnotations' }));
		app.socket.sendMessage(getSlideSections);
	},

	/** The engine only reports changes of these switches: here they get their first state. */
	_tellGrid(this: SlidraTileLayer, commandName: string, on: boolean | undefined): void {
		if (on !== undefined) this._map.fire('commandstatechanged', { commandName, state: String(on) });
	},
};
