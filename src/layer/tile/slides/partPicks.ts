/**
 * Which part is shown. This view moves at once and the server follows; its confirmations come later, and
 * mustn't take the view back to a part that it has left meanwhile.
 */

import { app } from '../../../core/app';
import { setClientPart } from '../../../protocol/parts';
import type { CanvasTileLayer } from '../CanvasTileLayer';

interface PickingLayer extends CanvasTileLayer {
	/** Parts that this view has asked for and the server hasn't confirmed, the oldest first. */
	_pendingPartPicks: string[];
}

export const partPicks = {
	/** Asks the server to show a part to this view. */
	_requestPart(this: PickingLayer, part: string): void {
		this._pendingPartPicks.push(part);
		app.socket.sendMessage(setClientPart.write({ part }));
	},

	/** "setpart:" confirms a pick, and with it all older ones, or the server has moved the view by itself. */
	_onSetPartMsg(this: PickingLayer, part: string): void {
		const pick = this._pendingPartPicks.indexOf(part);
		if (pick >= 0) {
			this._pendingPartPicks.splice(0, pick + 1);
		} else {
			this._pendingPartPicks = [];
			const index = this.getIndexFromPart(part);
			if (index >= 0 && index !== this._selectedPart) {
				this._map.deselectAll();
				this._map.setPart(index, true);
			}
		}
		const { _selectedPart: selectedPart, _parts: parts, _docType: docType } = this;
		this._map.fire('setpart', { selectedPart, parts, docType });
	},
};
