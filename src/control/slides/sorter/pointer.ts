/** The pointer in the list. Its frames come and go, so the list itself listens. */

import { app } from '../../../core/app';
import { DomUtil } from '../../../dom/DomUtil';
import { resetSelection } from '../../../protocol/input';
import type { PartsPreview } from '../PartsPreview';
import { frameOf, type SlidePicture } from './SlidePicture';

export const pointer = {
	_followPointer(this: PartsPreview): void {
		const { signal, _container: container } = this;
		container.addEventListener('click', (event) => this._onClick(event), { signal });
		container.addEventListener(
			'focusin',
			(event) => this._previewTiles.includes(event.target as SlidePicture) && this._takeKeyboard(),
			{ signal },
		);
		container.addEventListener('contextmenu', (event) => this._onContextMenu(event), { signal });
		container.addEventListener('dblclick', (event) => this._onDoubleClick(event), { signal });
		// Who uses a menu or a button goes on in the list.
		const besideList = document.getElementById('document-and-notes');
		for (const type of ['pointerdown', 'focusin']) {
			besideList?.addEventListener(type, () => this._leaveKeyboard(), { signal, capture: true });
		}
	},

	/** The first slide of a folded presentation leads to the others. */
	_openTile(
		this: PartsPreview,
		picture: SlidePicture,
		{ ctrlKey, shiftKey, altKey, metaKey }: MouseEvent,
	): void {
		const isPlain = !(ctrlKey || shiftKey || altKey || metaKey) && !app.definitions.Comment?.isAnyEdit();
		const isTile = frameOf(picture).classList.contains('presentation-tile');
		const header = isPlain && isTile && this._presentationAt(this._previewTiles.indexOf(picture));
		if (header) this._openLinkPanel(header);
	},

	/** On phones and tablets a second tap on the slide that is shown opens its properties. */
	_tapAgain(this: PartsPreview, picture: SlidePicture): void {
		const isShown = picture === this._previewTiles[app.map.getCurrentPartNumber()];
		if (window.mode.isDesktop() || !isShown || !app.map.isEditMode() || app.file.fileBasedView) return;
		app.socket.sendMessage(resetSelection);
		app.dispatcher.dispatch('mobile_wizard');
	},

	/** In the grid it leads back to the document, at that slide. */
	_onDoubleClick(this: PartsPreview, { target, ctrlKey, shiftKey, altKey, metaKey }: MouseEvent): void {
		const index = this._previewTiles.indexOf(target as SlidePicture);
		const hasKeys = ctrlKey || shiftKey || altKey || metaKey;
		if (index < 0 || hasKeys || !this._gridMode || app.definitions.Comment?.isAnyEdit()) return;
		app.map.paneExpander?.reset();
		this.focusCurrentSlide();
	},

	/** For a menu at the pointer. */
	_menuPosElAt(this: PartsPreview, { clientX, clientY }: MouseEvent): HTMLElement {
		this._menuPosEl ??= DomUtil.createWithId('div', 'slide-context-menu-pos', this._container);
		const { left, top } = this._container.getBoundingClientRect();
		this._menuPosEl.style.left = `${clientX - left}px`;
		this._menuPosEl.style.top = `${clientY - top}px`;
		return this._menuPosEl;
	},

	_onClick(this: PartsPreview, event: MouseEvent): void {
		const target = event.target as Element;
		const isOnSlide = target.matches('.preview-img') || target.closest('.preview-avatars') !== null;
		const picture = isOnSlide ? this._previewTiles[this._findClickedPart(target) - 1] : undefined;
		if (picture) {
			this._tapAgain(picture);
			// Behind keys that still wait, which would lead on from here.
			const isFromShownSlide = event.shiftKey || event.ctrlKey;
			this.keySteps[isFromShownSlide ? 'fromShownSlide' : 'toSlide'](() => this._setPart(event));
			picture.focus({ preventScroll: true });
			this._openTile(picture, event);
		} else if (!app.file.fileBasedView && !this._partsPreviewCont.contains(document.activeElement)) {
			// Beside the slides: their keys work there, too.
			this.focusCurrentSlide(false);
		}
	},
};
