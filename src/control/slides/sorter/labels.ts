/** What the slides in the list are called: the number beside the picture, its tooltip, and its name for screen readers. */

import { app } from '../../../core/app';
import { _ } from '../../../core/translate';
import type { PartsPreview } from '../PartsPreview';
import { frameOf, type SlidePicture } from './SlidePicture';

export const labels = {
	/** Touches only slides that have another place or name than before. */
	_updateLabels(this: PartsPreview): void {
		for (const [index, picture] of this._previewTiles.entries()) {
			const label = `${index} ${this._slideName(picture)} ${this._linkNote(picture)}`;
			if (label === picture._label) continue;
			picture._label = label;
			this._setPreviewPositionLabels(picture, index);
		}
	},

	_setPreviewPositionLabels(this: PartsPreview, picture: SlidePicture, index: number): void {
		const position = String(index + 1);
		const name = this._slideName(picture);
		frameOf(picture).querySelector('.preview-slide-number')!.textContent = position;
		const notes = [this._linkNote(picture), this._peopleHere(picture)];
		const withNotes = (text: string) => [text, ...notes].filter(Boolean).join(', ');
		picture.alt = withNotes(fill(_('preview of page %1'), name ? `${position}, ${name}` : position));
		const tip = withNotes(name || fill(_('Slide %1'), position));
		// The pointer may rest on a slide that has just been dropped.
		if (picture.dataset.vexatip !== tip) this._map!.tooltip?.renew(picture, tip);
		picture.dataset.vexatip = tip;
	},

	/** Empty until people give it one. */
	_slideName(this: PartsPreview, { _part }: SlidePicture): string {
		return app.slidra.partList?.[this._map!._docLayer.getIndexFromPart(_part)]?.realName ?? '';
	},
};

/** Whatever stands in the name goes in as it is. */
function fill(template: string, text: string): string {
	return template.replace('%1', () => text);
}
