/** One frame for each slide. It stays with its slide, picture and all, wherever that moves. */

import { app } from '../../../core/app';
import { DomUtil } from '../../../dom/DomUtil';
import type { SlidePart } from '../../../protocol/session';
import { Tooltip } from '../../tooltips/Tooltip';
import type { PartsPreview } from '../PartsPreview';
import { placeInOrder } from './placing';
import { frameOf, type SlidePicture } from './SlidePicture';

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
		const { partList = [] } = app.slidra;
		if (!this._map?.isPresentationOrDrawing()) return;
		// Another selection is noted in the same one.
		if (partList !== this._listedParts) this._syncPreviews(partList);
		this._updateMarks();
		this._updateSelectedSection();
		this._followCurrentPart();
		this._sendTabThumbnail();
	},

	_syncPreviews(this: PartsPreview, parts: readonly SlidePart[]): void {
		this._listedParts = parts;
		const isSameOrder =
			parts.length === this._previewTiles.length &&
			this._previewTiles.every(({ _part }, index) => _part === parts[index].part);
		// What is dragged may have another place now, or none.
		if (!isSameOrder) this._finishDrag(false);
		const shown = this._previewTiles.findIndex(({ _part }) => _part === this._focusedCurrentPart);
		const wasInSight = !isSameOrder && this._isPreviewVisible(shown);
		const known = new Map(this._previewTiles.map((picture) => [picture._part, picture]));
		const pictures = parts.map(({ part }, index) => {
			const picture = known.get(part);
			known.delete(part);
			return picture ?? this._createPreview(index, part);
		});
		const hadFocus = [...known.values()].includes(document.activeElement as SlidePicture);
		for (const gone of known.values()) frameOf(gone).remove();
		this._previewTiles = pictures;
		this._updatePresentations();
		this._placeFrames();
		this._updateListBox();
		this._updateLinkMarks();
		this._updateLabels();
		this._updateViewAvatars();
		this._updateLinkPanelTile();
		if (hadFocus) this.focusCurrentSlide();
		// Slides that come ahead of it push it away. Who has gone elsewhere in the list stays there.
		else if (wasInSight) this._scrollToPart();
		this._ensureVisiblePreviews();
	},

	/**
	 * Each section has its header above its first slide, and each linked presentation above that. The slides of one of
	 * those may be in a panel of their own.
	 */
	_placeFrames(this: PartsPreview): void {
		const { _linkPanel: panel } = this;
		const inList: HTMLElement[] = [this._dropSite];
		const inPanel: HTMLElement[] = [];
		const presentations = new Map(this._presentationHeaders.map((header) => [header._start, header]));
		const headers = [...this._sectionHeaders].reverse();
		let panelEnd = 0;
		for (const [index, picture] of this._previewTiles.entries()) {
			const presentation = presentations.get(index);
			if (presentation) inList.push(presentation);
			if (panel && presentation?._link.id === panel.id) {
				inList.push(panel.tile);
				panelEnd = index + presentation._link.slides.length;
			}
			const place = index < panelEnd ? inPanel : inList;
			while (headers.length && headers.at(-1)!._section.startIndex <= index) place.push(headers.pop()!);
			place.push(frameOf(picture));
		}
		placeInOrder(this._partsPreviewCont, inList);
		if (panel) placeInOrder(panel.deck, inPanel);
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
