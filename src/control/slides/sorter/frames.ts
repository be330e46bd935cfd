/** One frame for each slide. It stays with its slide, picture and all, wherever that moves. */

import { app } from '../../../core/app';
import { DomUtil } from '../../../dom/DomUtil';
import { Tooltip } from '../../tooltips/Tooltip';
import type { PartsPreview } from '../PartsPreview';
import { frameOf, keepFocus, type SlidePicture } from './SlidePicture';

export const frames = {
	_buildFrames(this: PartsPreview): void {
		if (!this._map || this._previewInitialized) return;
		this._previewInitialized = true;
		const { _dropSite: site } = this;
		site.id = 'first-drop-site';
		site.className = 'preview-frame';
		site.ariaHidden = 'true';
		this._partsPreviewCont.append(site);
		this._followParts();
		this._updateSections();
		this._focusCurrentSlideOnLoad();
	},

	/** After each change of the slides, of their order, or of what is selected. */
	_followParts(this: PartsPreview): void {
		if (!this._map?.isPresentationOrDrawing()) return;
		this._syncPreviews();
		this._updateMarks();
		this._updateSelectedSection();
		this._updateViewAvatars();
		this._followCurrentPart();
		this._sendTabThumbnail();
	},

	_syncPreviews(this: PartsPreview): void {
		const parts = app.slidra.partList ?? [];
		const isSameOrder =
			parts.length === this._previewTiles.length &&
			this._previewTiles.every(({ _part }, index) => _part === parts[index].part);
		// What is dragged may have another place now, or none.
		if (!isSameOrder) this._finishDrag(false);
		const known = new Map(this._previewTiles.map((picture) => [picture._part, picture]));
		const pictures = parts.map(({ part }, index) => {
			const picture = known.get(part);
			known.delete(part);
			return picture ?? this._createPreview(index, part);
		});
		const hadFocus = [...known.values()].includes(document.activeElement as SlidePicture);
		for (const gone of known.values()) frameOf(gone).remove();
		this._previewTiles = pictures;
		this._placeFrames();
		this._placeHeaders();
		this._updateListBox();
		this._updateLabels();
		if (hadFocus) this.focusCurrentSlide();
		this._ensureVisiblePreviews();
	},

	/** Headers may stand between them. */
	_placeFrames(this: PartsPreview): void {
		let before: Element = this._dropSite;
		for (const picture of this._previewTiles) {
			const frame = frameOf(picture);
			if (nextFrame(before) !== frame) keepFocus(frame, () => before.after(frame));
			before = frame;
		}
	},

	/** At the end of the list, until it is placed. */
	_createPreview(this: PartsPreview, index: number, part: string): SlidePicture {
		const frame = DomUtil.create('div', 'preview-frame', this._partsPreviewCont);
		frame.id = `preview-frame-part-${this._idNum}`;
		DomUtil.create('span', 'preview-slide-number', frame).ariaHidden = 'true';
		const picture = DomUtil.create('img', 'preview-img', frame) as SlidePicture;
		picture.id = `preview-img-part-${this._idNum++}`;
		picture.role = 'option';
		picture.ariaSelected = 'false';
		picture.tabIndex = -1;
		// The frame is what is dragged.
		picture.draggable = false;
		Object.assign(picture, { _part: part, fetched: false, _label: '', _marks: 0, _people: [] });
		Tooltip.attachEventListener(picture, this._map!);
		this._setPlaceholder(picture, 'previewSmile');
		this._sizePicture(picture, index);
		return picture;
	},
};

function nextFrame({ nextElementSibling: next }: Element): Element | null {
	return !next || next.classList.contains('preview-frame') ? next : nextFrame(next);
}
