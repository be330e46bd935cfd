/**
 * A panel beside the list with the slides of one linked presentation. They are the same frames as in the list, which
 * keeps a picture of the first slide in their place.
 */

import { app } from '../../../core/app';
import { _ } from '../../../core/translate';
import { DomUtil } from '../../../dom/DomUtil';
import type { PartsPreview } from '../PartsPreview';
import { frameOf, type SlidePicture } from '../sorter/SlidePicture';
import type { PresentationHeader } from './presentations';

export interface LinkPanel {
	/** Of the presentation. */
	id: string;
	element: HTMLElement;
	title: HTMLElement;
	/** Has the frames and headers of its slides. */
	deck: HTMLElement;
	/** Below the presentation's header in the list. */
	tile: HTMLElement;
}

export const linkPanel = {
	/** Elsewhere, presentations open in place. */
	_hasLinkPanels(this: PartsPreview): boolean {
		return window.mode.isDesktop() && !this._gridMode;
	},

	_isLinkPanelOn(this: PartsPreview, id: string): boolean {
		return this._linkPanel?.id === id;
	},

	/** One at a time. */
	_openLinkPanel(this: PartsPreview, header: PresentationHeader): void {
		const { id } = header._link;
		if (!this._hasLinkPanels() || this._isLinkPanelOn(id)) return;
		this.closeLinkPanel(true);
		this._expandedPresentations.delete(id);
		const name = app.map.slideLinks!.getPresentationName(id);
		const panel = buildSlideLinkPanel(name, () => this.closeLinkPanel());
		panel.deck.addEventListener('scroll', () => this._ensureVisiblePreviews());
		this._linkPanel = { id, ...panel, tile: this._buildLinkPanelTile(id) };
		this._container.append(panel.element);
		this._showLinkPanelChange();
		this._updateLinkPanelTile();
		this._setHeaderLinkMark(panel.title, id);
	},

	/** `quiet` leaves the focus to the caller. */
	closeLinkPanel(this: PartsPreview, quiet = false): void {
		const panel = this._linkPanel;
		if (!panel) return;
		const hadFocus = panel.element.contains(document.activeElement);
		this._linkPanel = undefined;
		this._showLinkPanelChange();
		panel.tile.remove();
		panel.element.remove();
		if (quiet || !hadFocus) return;
		const current = this._previewTiles[this._map!._docLayer._selectedPart];
		if (current && !this._isFrameHidden(frameOf(current))) this.focusCurrentSlide();
		else this._presentationHeaderOf(panel.id)?.querySelector<HTMLElement>('.slide-section-toggle')?.focus();
	},

	_showLinkPanelChange(this: PartsPreview): void {
		this._placeFrames();
		this._applyPresentationsCollapse();
		this._container.classList.toggle('slide-link-panel-open', this._linkPanel !== undefined);
		this._map!._docLayer.recalculateZoomOnResize();
	},

	/** No slide of its own: a click there is one on the first slide in the panel. */
	_buildLinkPanelTile(this: PartsPreview, id: string): HTMLElement {
		const tile = DomUtil.create('div', 'preview-frame link-panel-tile');
		tile.ariaHidden = 'true';
		DomUtil.create('span', 'preview-slide-number', tile);
		const image = DomUtil.create('img', 'preview-img', tile);
		image.draggable = false;
		image.addEventListener('click', (event) => {
			const { ctrlKey, shiftKey, altKey, metaKey } = event;
			event.stopPropagation();
			this._firstPictureOf(id)?.dispatchEvent(
				new MouseEvent('click', {
					...{ bubbles: true, cancelable: true },
					...{ ctrlKey, shiftKey, altKey, metaKey },
				}),
			);
		});
		return tile;
	},

	_firstPictureOf(this: PartsPreview, id: string): SlidePicture | undefined {
		return this._previewTiles[this._presentationHeaderOf(id)?._start ?? -1];
	},

	/** The first slide has another number or picture. */
	_updateLinkPanelTile(this: PartsPreview): void {
		const { id, tile } = this._linkPanel ?? {};
		const picture = id && this._firstPictureOf(id);
		if (!tile || !picture) return;
		const [number, image] = tile.children as unknown as [HTMLElement, HTMLImageElement];
		number.textContent = frameOf(picture).querySelector('.preview-slide-number')!.textContent;
		image.style.cssText = picture.style.cssText;
		if (image.src !== picture.src) image.src = picture.src;
	},
};

function buildSlideLinkPanel(
	name: string,
	onClose: () => void,
): Pick<LinkPanel, 'element' | 'title' | 'deck'> {
	const element = DomUtil.create('div', 'slide-link-panel');
	element.role = 'group';
	element.ariaLabel = name;
	const title = DomUtil.create('div', 'slide-link-panel-title dock-header', element);
	DomUtil.create('span', 'slide-section-name', title).textContent = name;
	const close = DomUtil.create('button', 'dock-close', title);
	close.type = 'button';
	close.ariaLabel = _('Close Panel');
	close.addEventListener('click', (event) => {
		event.stopPropagation();
		onClose();
	});
	const deck = DomUtil.create('div', 'slide-link-panel-deck', element);
	return { element, title, deck };
}
