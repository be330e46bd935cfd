/**
 * A group that holds only a gallery. Folded, its button opens the gallery's own dropdown. The gallery stays in its
 * place, unseen, and goes on taking updates.
 */

import type { GalleryElement } from '../gallery/notebookbarGallery';
import type { WidgetElement } from '../jsdialog/builder/widgetTypes';
import { CloseDropdown } from '../jsdialog/dropdown/openDropdowns';
import type { ToolButton } from '../toolButtons/toolButton';
import { Fold } from './Fold';

export class GalleryFold extends Fold {
	constructor(
		group: HTMLElement,
		content: HTMLElement,
		bottom: HTMLElement,
		button: ToolButton,
		private readonly _gallery: GalleryElement,
	) {
		super(group, content, bottom, button);
		const { container } = button;
		(container as WidgetElement)._onDropDown = (opened) => this._showOpened(opened);
		container.addEventListener('click', () => {
			if (!container.hasAttribute('disabled')) _gallery.openFoldedDropdown(container, group);
		});
	}

	protected override _stow(): void {
		CloseDropdown(this._gallery.id);
		const { label } = this._button;
		// The gallery may have named the group anew.
		if (label) label.textContent = this._bottom.textContent;
		this._setHidden(true);
	}

	protected override _bringBack(isFocused: boolean): void {
		CloseDropdown(this._gallery.id, isFocused);
		this._setHidden(false);
	}

	private _setHidden(isHidden: boolean): void {
		for (const element of [this._content, this._bottom]) element.classList.toggle('hidden', isHidden);
	}
}
