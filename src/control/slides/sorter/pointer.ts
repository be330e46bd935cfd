/** The pointer in the list. Its frames come and go, so the list itself listens. */

import { app } from '../../../core/app';
import { DomUtil } from '../../../dom/DomUtil';
import type { PartsPreview } from '../PartsPreview';
import type { SlidePicture } from './SlidePicture';

export const pointer = {
	_followPointer(this: PartsPreview): void {
		const { signal, _container: container } = this;
		container.addEventListener('click', (event) => this._onClick(event), { signal });
		container.addEventListener(
			'focusin',
			(event) => this._previewTiles.includes(event.target as SlidePicture) && this._takeKeyboard(),
			{ signal },
		);
		document.addEventListener(
			'pointerdown',
			({ target }) => {
				if (!container.contains(target as Node)) this.partsFocused = false;
			},
			{ signal, capture: true },
		);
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
		const picture = event.target as SlidePicture;
		if (this._previewTiles.includes(picture)) {
			this._setPart(event);
			picture.focus({ preventScroll: true });
		} else if (!app.file.fileBasedView && !this._partsPreviewCont.contains(document.activeElement)) {
			// Beside the slides: their keys work there, too.
			this.focusCurrentSlide(false);
		}
	},
};
