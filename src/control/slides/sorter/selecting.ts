/** Which slides are selected together. The current one always is, though the server needn't be told so. */

import { app } from '../../../core/app';
import type { PartsPreview } from '../PartsPreview';
import { frameOf, type SlidePicture } from './SlidePicture';

export const selecting = {
	/** A click or a tap on a slide. */
	_setPart(this: PartsPreview, event: MouseEvent, ignoresKeys = false): void {
		const { map, definitions } = app;
		const comment = definitions.Comment?.isAnyEdit();
		const index = this._findClickedPart(event.target as Element) - 1;
		if (comment) {
			map._docLayer._commentSection()?.navigateAndFocusComment(comment);
		} else if (index < 0) {
			return;
		} else if (app.file.fileBasedView) {
			map.setPart(index);
			this._scrollViewToPartPosition(index);
		} else if (ignoresKeys) {
			this._selectOnlyPart(index);
		} else if (event.ctrlKey) {
			map.selectPart(index, 2);
		} else if (!event.altKey) {
			if (event.shiftKey) this._selectPartRange(undefined, index);
			else this._selectOnlyPart(index);
		}
	},

	/** Counted from 1. 0 is the place before the first slide, -1 none at all. */
	_findClickedPart(this: PartsPreview, element: Element | null): number {
		const frame = element?.closest('.preview-frame');
		if (frame === this._dropSite) return 0;
		const index = this._previewTiles.findIndex((picture) => frameOf(picture) === frame);
		return index < 0 ? -1 : index + 1;
	},

	_isSelected(this: PartsPreview, picture: SlidePicture): boolean {
		const index = this._previewTiles.indexOf(picture);
		return index === this._map!._docLayer._selectedPart || app.slidra.isSlideSelected(index);
	},

	_selectOnlyPart(this: PartsPreview, index: number): void {
		app.map.setPart(index);
		app.map.deselectAll();
	},

	/** All from one to the other. The first one holds, and is shown; without it, that is the current slide. */
	_selectPartRange(
		this: PartsPreview,
		from = app.map.getCurrentPartNumber(),
		to: number,
		scrollsToEnd = true,
	): void {
		const last = this._previewTiles.length - 1;
		const [held, moving] = [from, to].map((index) => Math.max(0, Math.min(index, last)));
		const [start, end] = [Math.min(held, moving), Math.max(held, moving)];
		if (held !== app.map.getCurrentPartNumber()) app.map.setPart(held);
		app.map.selectParts(Array.from({ length: end - start + 1 }, (_, i) => start + i));
		this._selectedPartRange = [held, moving];
		if (scrollsToEnd) this._scrollToPart(moving);
	},

	/** Moves the end of the range that isn't held. */
	_modifySelectedPartRange(this: PartsPreview, direction: 'UP' | 'DOWN'): void {
		const current = app.map.getCurrentPartNumber();
		const [held, moving] = this._selectedPartRange ?? [current, current];
		this._selectPartRange(held, moving + (direction === 'UP' ? -1 : 1));
	},

	/** The current slide stays the one that is shown. */
	_selectAllParts(this: PartsPreview): void {
		if (app.file.fileBasedView) return;
		this._selectedPartRange = undefined;
		app.map.selectParts(this._previewTiles.keys());
	},
};
