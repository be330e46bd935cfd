/** Slides that are moved here stand in their new places at once. The server confirms that later. */

import { RenderManager } from '../../../app/tiles/RenderManager';
import { app } from '../../../core/app';
import type { SlideSection } from '../../../protocol/parts';
import type { SlidePart } from '../../../protocol/session';
import type { SlidraTileLayer } from './SlidraTileLayer';

export const slideMoves = {
	/** `order` has their indexes until now. */
	_takeMove(this: SlidraTileLayer, order: readonly number[], sections: SlideSection[]): void {
		if (order.some((before, index) => before !== index)) {
			// The answer to a selection is on its way, and will have the old order.
			if (this._sentSelection !== undefined) this._movedOrders.push(idsIn(app.slidra.partList));
			this._placeSlides(order);
			this._selectedPart = order.indexOf(this._selectedPart);
			this._movedOrders.push(idsIn(app.slidra.partList));
			// The next status is news, also if the server has left them where they were.
			this._documentInfo = 'moved';
			RenderManager.partListChanged();
			this._map._tellParts();
		}
		this._showSections(sections);
	},

	_placeSlides(this: SlidraTileLayer, order: readonly number[]): void {
		const { partList = [] } = app.slidra;
		const sizes = this._partDimensions;
		app.slidra.partList = order.map((index) => partList[index]);
		if (sizes.length) this._partDimensions = order.map((index) => sizes[index]);
	},

	/**
	 * A status has brought its list. If that is from between two moves, the last one holds on. Tells whether there is nothing
	 * left to confirm, but was.
	 */
	_keepMoves(this: SlidraTileLayer): boolean {
		const orders = this._movedOrders;
		const last = orders.at(-1);
		if (last === undefined) return false;
		const at = orders.indexOf(idsIn(app.slidra.partList));
		this._movedOrders = at < 0 ? [] : orders.slice(at + 1);
		if (!this._movedOrders.length) return true;
		this._placeSlides(last.split(',').map((part) => this.getIndexFromPart(part)));
		return false;
	},
};

export function idsIn(list: readonly SlidePart[] = []): string {
	return list.map(({ part }) => part).join();
}
