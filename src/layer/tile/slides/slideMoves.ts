/** Slides that are moved here stand in their new places at once. The server confirms that later. */

import { RenderManager } from '../../../app/tiles/RenderManager';
import { app } from '../../../core/app';
import type { SlideSection } from '../../../protocol/parts';
import type { SlidePart } from '../../../protocol/session';
import type { SlidraTileLayer } from './SlidraTileLayer';

/** What this view has made of something step by step, until the server has said the same. */
export class UnconfirmedSteps {
	private steps: string[] = [];

	add(state: string): void {
		this.steps.push(state);
	}

	get last(): string | undefined {
		return this.steps.at(-1);
	}

	/** Whether the server tells of a step after which there were others. What is none of them is news. */
	isOld(state: string): boolean {
		const at = this.steps.indexOf(state);
		this.steps = at < 0 ? [] : this.steps.slice(at + 1);
		return this.steps.length > 0;
	}

	/** The server won't ever confirm them. */
	forget(): void {
		this.steps = [];
	}
}

export const slideMoves = {
	/** `order` has their indexes until now. */
	_takeMove(this: SlidraTileLayer, order: readonly number[], sections: SlideSection[]): void {
		if (order.some((before, index) => before !== index)) {
			// The answer to a selection is on its way, and will have the old order.
			if (this._sentSelection !== undefined) this._movedOrders.add(idsIn(app.slidra.partList));
			this._placeSlides(order);
			this._selectedPart = order.indexOf(this._selectedPart);
			this._movedOrders.add(idsIn(app.slidra.partList));
			// The next status is news, also if the server has left them where they were.
			this._documentInfo = 'moved';
			RenderManager.partListChanged();
			this._map._tellParts();
		}
		const starts = startsOf(sections);
		if (starts === startsOf(app.slidra.sections)) return;
		this._movedSections.add(starts);
		this._showSections(sections);
	},

	_placeSlides(this: SlidraTileLayer, order: readonly number[]): void {
		const { partList = [] } = app.slidra;
		const sizes = this._partDimensions;
		app.slidra.partList = order.map((index) => partList[index]);
		if (sizes.length) this._partDimensions = order.map((index) => sizes[index]);
	},

	/** A status has brought its list. If that is from between two moves, the last one holds on. */
	_keepMoves(this: SlidraTileLayer): void {
		const { last } = this._movedOrders;
		if (last === undefined || !this._movedOrders.isOld(idsIn(app.slidra.partList))) return;
		this._placeSlides(last.split(',').map((part) => this.getIndexFromPart(part)));
	},
};

export function idsIn(list: readonly SlidePart[] = []): string {
	return list.map(({ part }) => part).join();
}

export function startsOf(sections: readonly SlideSection[] = []): string {
	return sections.map(({ id, startIndex }) => `${id} ${startIndex}`).join();
}
