/** How the list shows which slide is the current one, which are selected, and which a show leaves out. */

import { app } from '../../../core/app';
import type { PartsPreview } from '../PartsPreview';
import type { SlidePicture } from './SlidePicture';

/** Together in one number, so that of many slides only those are touched that have changed. */
const CURRENT = 1;
const SELECTED = 2;
const HIDDEN = 4;
/** The one slide that Tab leads to. */
const TAB_STOP = 8;

export const marks = {
	_updateMarks(this: PartsPreview): void {
		const { _selectedPart: current } = this._map!._docLayer;
		const focused = this._previewTiles.indexOf(document.activeElement as SlidePicture);
		const tabStop = focused >= 0 ? focused : this._previewTiles[current] ? current : 0;
		for (const [index, picture] of this._previewTiles.entries()) {
			// Who only reads has one slide at a time.
			const isSelected = !app.file.fileBasedView && app.slidra.isSlideSelected(index);
			const marks =
				(index === current ? CURRENT : 0) |
				(isSelected ? SELECTED : 0) |
				(app.slidra.isSlideHidden(index) ? HIDDEN : 0) |
				(index === tabStop ? TAB_STOP : 0);
			if (marks !== picture._marks) mark(picture, marks);
		}
	},
};

function mark(picture: SlidePicture, marks: number): void {
	const isCurrent = (marks & CURRENT) !== 0;
	const isSelected = (marks & SELECTED) !== 0;
	picture._marks = marks;
	picture.classList.toggle('preview-img-currentpart', isCurrent);
	picture.classList.toggle('preview-img-selectedpart', isSelected && !isCurrent);
	picture.classList.toggle('hidden-slide', (marks & HIDDEN) !== 0);
	picture.ariaSelected = String(isCurrent || isSelected);
	picture.tabIndex = marks & TAB_STOP ? 0 : -1;
}
