/** When the keyboard is in the list: on one of its slides, from which the arrows lead on. */

import { app } from '../../../core/app';
import type { PartsPreview } from '../PartsPreview';
import type { SlidePicture } from './SlidePicture';

export const keyboardFocus = {
	/** Also when the slide that had the focus has gone. Buttons and fields in the list have keys of their own. */
	hasKeyboard(this: PartsPreview): boolean {
		const { activeElement, body } = document;
		return this.hasSlideFocus() || (this.partsFocused && (!activeElement || activeElement === body));
	},

	hasSlideFocus(this: PartsPreview): boolean {
		return this._previewTiles.includes(document.activeElement as SlidePicture);
	},

	/** A slide has the focus: it is what Copy and Paste are about. */
	_takeKeyboard(this: PartsPreview): void {
		app.map._clip.clearSelection();
		app.map._clip.setTextSelectionType('slide');
		this.partsFocused = true;
		this._updateMarks();
	},

	/** People go on elsewhere: who cuts or copies there means no slide any more. */
	_leaveKeyboard(this: PartsPreview): void {
		this.partsFocused = false;
		if (app.map._clip._selectionType === 'slide') app.map._clip.clearSelection();
	},

	focusCurrentSlide(this: PartsPreview, scrollToSlide = true): void {
		const { _selectedPart: current } = app.map._docLayer;
		this._previewTiles[current]?.focus({ preventScroll: true });
		if (scrollToSlide) this._scrollToPart(current);
	},

	/**
	 * Unless somebody has gone elsewhere while the document was loading, or turns the slides with keys that aren't answered: the
	 * next one goes on from where these lead.
	 */
	_focusCurrentSlideOnLoad(this: PartsPreview): void {
		const { activeElement, body } = document;
		const isAtDocument =
			!activeElement ||
			activeElement === body ||
			app.map.hasFocus() ||
			activeElement === app.map.getContainer();
		const isBusy = app.file.textCursor.visible || app.socket.outbox.isInputDue;
		if (window.mode.isDesktop() && isAtDocument && !isBusy) this.focusCurrentSlide();
	},

	/** Another slide is shown than before, which the user may not have chosen here. */
	_followCurrentPart(this: PartsPreview): void {
		const part = app.map._docLayer.getSelectedPart();
		if (app.file.fileBasedView || part === this._focusedCurrentPart) return;
		this._focusedCurrentPart = part;
		const { _selectedPart: index } = app.map._docLayer;
		this._unfoldSectionAt(index);
		this._revealPart(index);
		if (this.hasKeyboard()) this.focusCurrentSlide();
		else this._scrollToPart();
	},
};
