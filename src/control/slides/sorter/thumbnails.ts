/** The pictures of the slides: asked for once they are in sight, and again after what they show has changed. */

import { app } from '../../../core/app';
import { DomUtil } from '../../../dom/DomUtil';
import type { MapEvents } from '../../../map/events';
import type { PartsPreview } from '../PartsPreview';
import type { SlidePicture } from './SlidePicture';

/** How large the style sheet shows them, in CSS pixels. */
export function previewSize(inGrid = false): { width: number; height: number } {
	const read = (name: string) =>
		Number.parseFloat(DomUtil.getStyle(document.documentElement, `--preview-img-${name}`)) || 0;
	return inGrid
		? { width: read('grid-size'), height: read('grid-size') }
		: { width: read('max-width'), height: read('max-height') };
}

export const thumbnails = {
	/** Many calls in a row lead to one look at what is in sight. */
	_ensureVisiblePreviews(this: PartsPreview): void {
		app.timerRegistry.clearTimeout(this._previewTimer);
		this._previewTimer = app.timerRegistry.setTimeout('slidePictures', () => this._fetchVisible(), 0);
	},

	_fetchVisible(this: PartsPreview): void {
		const { previews } = this._map!;
		const view = this._partsPreviewCont.getBoundingClientRect();
		const { deck } = this._linkPanel ?? {};
		const deckView = deck?.getBoundingClientRect();
		for (const [index, picture] of this._previewTiles.entries()) {
			if (picture.fetched || previews.isUnderWay(index, this._pictureBox.width)) continue;
			const isInDeck = deckView && deck!.contains(picture);
			if (isInSight(picture, isInDeck ? deckView : view)) this._fetchPreview(index);
		}
	},

	_fetchPreview(this: PartsPreview, index: number): void {
		const { width, height } = this._pictureBox;
		this._map!.previews.getPreview(index, index, width, height, { autoUpdate: true });
	},

	/** Whether the picture of the part at that index is in sight. */
	_isPreviewVisible(this: PartsPreview, index: number): boolean {
		const picture = this._previewTiles[index];
		const { deck } = this._linkPanel ?? {};
		const list = deck?.contains(picture) ? deck : this._partsPreviewCont;
		return picture !== undefined && isInSight(picture, list.getBoundingClientRect());
	},

	_pictureOf(this: PartsPreview, part: string): SlidePicture | undefined {
		const picture = this._previewTiles[this._map!._docLayer.getIndexFromPart(part)];
		return picture?._part === part ? picture : undefined;
	},

	/** In the proportions of its slide, also before it comes. */
	_sizePicture(this: PartsPreview, picture: SlidePicture, index: number): void {
		const { width, height } = this._pictureBox;
		const size = this._map!.previews.getPreview(index, index, width, height, { fetchThumbnail: false });
		picture.style.width = `${size.width}px`;
		picture.style.height = `${size.height}px`;
	},

	// --- What comes

	_beforeRequestPreview(this: PartsPreview, { part }: MapEvents['beforerequestpreview']): void {
		const picture = this._previewTiles[part];
		if (picture?.placeholderName === 'previewSmile') this._setPlaceholder(picture, 'previewImg');
	},

	/** The slide may have moved or gone meanwhile. */
	_updatePreview(this: PartsPreview, { tile, id, part }: MapEvents['tilepreview']): void {
		// Others ask for pieces of slides, under names.
		const picture = /^\d+$/.test(id) ? this._pictureOf(part) : undefined;
		if (!picture) return;
		picture.placeholderName = '';
		picture.src = tile.src;
		picture.fetched = true;
		this._updateLinkPanelTile();
		app.console.debug(`PREVIEW: part fetched : ${id}`);
		this._sendTabThumbnail();
	},

	// --- What is out of date

	/** Slides have changed. Who calls this asks again for the pictures that it knows; others may have moved since. */
	_forgetPreviews(this: PartsPreview, parts: Iterable<string>): void {
		for (const part of parts) {
			const picture = this._pictureOf(part);
			if (picture) picture.fetched = false;
		}
		this._ensureVisiblePreviews();
	},

	/** "invalidateparts": all of them, and their sizes. */
	_invalidateParts(this: PartsPreview): void {
		if (!this._previewInitialized) return;
		this._refreshPlaceholders();
		for (const [index, picture] of this._previewTiles.entries()) this._sizePicture(picture, index);
		this._refetchPreviews();
	},

	/** "scrolllimit": only the slide that is shown has another size. */
	_invalidateCurrentPart(this: PartsPreview): void {
		const { _selectedPart: index } = this._map!._docLayer;
		const picture = this._previewTiles[index];
		if (!picture) return;
		picture.fetched = false;
		this._sizePicture(picture, index);
		this._fetchPreview(index);
	},

	/** "updatepart": the first change of a slide since it is shown. */
	_updatePart(this: PartsPreview, { part }: MapEvents['updatepart']): void {
		if (this._previewTiles[part]) this._fetchPreview(part);
	},

	/** The style sheet shows the pictures in another size. */
	_resizePreviews(this: PartsPreview): void {
		this._pictureBox = previewSize(this._gridMode);
		this._invalidateParts();
	},

	/** As a grid, the list fills the place of the document. */
	setGridMode(this: PartsPreview, enabled: boolean): void {
		this._gridMode = enabled;
		this.closeLinkPanel();
		this._container.classList.toggle('parts-preview-grid', enabled);
		this._resizePreviews();
		// The panel has closed over it.
		if (enabled) this._revealPart(this._map!._docLayer._selectedPart);
		this._scrollToPart();
	},

	_refetchPreviews(this: PartsPreview): void {
		for (const picture of this._previewTiles) picture.fetched = false;
		this._ensureVisiblePreviews();
	},

	/** A desktop app shows the slide on the card of the document's tab. */
	_sendTabThumbnail(this: PartsPreview): void {
		if (!window.mode.isOVDesktop() || app.file.fileBasedView) return;
		const picture = this._previewTiles[this._map!._docLayer._selectedPart];
		if (!picture?.fetched || picture.src === this._lastTabThumbnail) return;
		this._lastTabThumbnail = picture.src;
		window.postMobileMessage?.(`TABTHUMBNAIL ${picture.src}`);
	},
};

/** Whether a slide's picture is in sight. In a closed list, none is. */
function isInSight(picture: SlidePicture, view: DOMRect): boolean {
	if (!view.width) return false;
	const { left, right, top, bottom } = picture.getBoundingClientRect();
	return left <= view.right && right >= view.left && top <= view.bottom && bottom >= view.top;
}
