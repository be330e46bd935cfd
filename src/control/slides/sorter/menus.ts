/** Opens the menus of the list. */

import { loadPart } from '../../../app/loadPart';
import { app } from '../../../core/app';
import { openOwnMenu } from '../../jsdialog/dropdown/ownMenu';
import type { PartsPreview } from '../PartsPreview';

export const menus = {
	/** By the right button, or by the key for menus. The browser's own never opens. */
	_onContextMenu(this: PartsPreview, event: MouseEvent): void {
		const picture = this._previewTiles[this._findClickedPart(event.target as Element) - 1];
		event.preventDefault();
		if (!picture) return;
		const onSlide = event.target === picture;
		// On a Mac the Control key makes a click this one.
		if (onSlide && !this._isSelected(picture)) this._setPart(event, true);
		const isAbove = event.clientY < picture.getBoundingClientRect().top;
		picture.focus({ preventScroll: true });
		// The names of all commands belong to them, for which the first slide would wait.
		loadPart(() => import('./menuEntries'))
			.then(({ entriesFor }) => {
				const entries = entriesFor(this, picture, onSlide, isAbove);
				const id = onSlide ? 'slide-img-menu' : 'slide-frame-menu';
				if (entries.length) openOwnMenu(id, this._menuPosElAt(event), entries);
			})
			.catch(app.console.error);
	},
};
