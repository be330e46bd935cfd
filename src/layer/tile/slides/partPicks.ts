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
	/** The part that the server showed this view when it last said so. */
	_serverPart: string;
	/**
	 * The part that the server showed as the last break of the connection ended. The server may repeat it before it
	 * hears of picks that the break has held up.
	 */
	_partAfterDrop?: string;
}

export const partPicks = {
	/** Asks the server to show a part to this view. */
	_requestPart(this: PickingLayer, part: string): void {
		this._pendingPartPicks.push(part);
		app.socket.sendMessage(setClientPart.write({ part }));
	},

	/** "setpart:" confirms a pick, and with it all older ones, or the server has moved the view by itself. */
	_onSetPartMsg(this: PickingLayer, part: string): void {
		this._serverPart = part;
		const isRepeated = part === this._partAfterDrop;
		this._partAfterDrop = undefined;
		const pick = this._pendingPartPicks.indexOf(part);
		if (pick >= 0) {
			this._pendingPartPicks.splice(0, pick + 1);
		} else if (!isRepeated || !this._pendingPartPicks.length) {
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

	/**
	 * The part to show after a status that names the server's. While picks are under way the status may be older
	 * than they are; only a part that nobody here has asked for is the server's own move.
	 */
	_partAfterStatus(this: PickingLayer, selectedpart: string): string {
		const isOldNews =
			this._pendingPartPicks.length > 0 &&
			(selectedpart === this._serverPart || this._pendingPartPicks.includes(selectedpart));
		this._serverPart = selectedpart;
		if (isOldNews) return this.getSelectedPart();
		this._pendingPartPicks = [];
		return selectedpart;
	},
};
