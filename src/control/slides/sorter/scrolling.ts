/** Brings slides into sight: in the list, and for who only reads in the document, where they stand one below the other. */

import { ViewLayoutFileBased } from '../../../app/view/ViewLayoutFileBased';
import { app } from '../../../core/app';
import type { PartsPreview } from '../PartsPreview';
import { frameOf } from './SlidePicture';

/** Of the height of the view. */
const SCREENFUL = 0.75;
const calmMotion = matchMedia('(prefers-reduced-motion: reduce)');

export const scrolling = {
	/** Only the last one asked for, once the frames stand where they belong. */
	_scrollToPart(
		this: PartsPreview,
		index = app.map.getCurrentPartNumber(),
		behavior: 'auto' | 'smooth' = 'auto',
	): void {
		const picture = this._previewTiles[index];
		if (!picture) return;
		if (this._scrollTask) app.layoutingService.cancelLayoutingTask(this._scrollTask);
		this._scrollTask = app.layoutingService.appendLayoutingTask(() => {
			this._scrollTask = undefined;
			const how = calmMotion.matches ? 'auto' : behavior;
			frameOf(picture).scrollIntoView({ block: 'nearest', inline: 'nearest', behavior: how });
		});
	},

	_scrollViewToPartPosition(this: PartsPreview, index: number): void {
		const { activeLayout } = app.activeDocument;
		if (activeLayout instanceof ViewLayoutFileBased) activeLayout.scrollToPart(index, true);
	},

	_scrollViewByDirection(this: PartsPreview, direction: 'prev' | 'next'): void {
		const [, height] = app.sectionContainer.getViewSize();
		const step = Math.floor(SCREENFUL * height);
		app.activeDocument.activeLayout.scroll(0, direction === 'prev' ? -step : step, true);
	},
};
