/** Controls and buttons that show a picture. People put another one there, or take it away. */

import { RenderManager } from '../../app/tiles/RenderManager';
import { _ } from '../../core/translate';
import type { FormControl } from '../../protocol/vectors/formControls';
import { imageScaleMode } from '../../vector/text/formControls';
import type { FormControlLayer } from './VectorFormControlLayer';

/** By the scale mode; all others are stretched. */
const fits = ['none', 'contain'];

/**
 * The layer is `this` in these methods, which is how they reach _send and the handling of open
 * parts.
 */
export const images = {
	_makeImageControl(
		this: FormControlLayer,
		id: number,
		wrapper: HTMLElement,
		{ checksum, disabled, readOnly }: FormControl,
	): void {
		const mayChange = !disabled && !readOnly;
		const openMenu = () => {
			// A second press closes the menu instead of opening another, since _closeOpenPart
			// tells whether one was open.
			if (!mayChange || this._closeOpenPart(wrapper)) return;
			const entries = [
				{ text: _('Insert Image...') },
				{ text: _('Delete'), isEnabled: checksum !== undefined },
			];
			this._openEntries(wrapper, 'menu', entries, (index) =>
				this._send(id, 'image', ['pick', 'clear'][index]),
			);
		};
		// Added before the return below, so that a control that may not be changed also keeps back
		// the browser's menu; openMenu then does nothing.
		wrapper.addEventListener('contextmenu', (event) => {
			event.preventDefault();
			event.stopPropagation();
			openMenu();
		});
		if (!mayChange) return;
		const element = wrapper.firstElementChild as HTMLElement;
		element.ariaHasPopup = 'menu';
		takeClicks(element, openMenu);
		wrapper.addEventListener('dblclick', ({ target }) => {
			// An open menu lies inside the wrapper, so double clicks on its rows arrive here as
			// well and must not pick a picture.
			if (!(target as Element).closest('.vector-form-open-part')) this._send(id, 'image', 'pick');
		});
	},

	_makeImageButton(
		this: FormControlLayer,
		id: number,
		wrapper: HTMLElement,
		{ disabled }: FormControl,
	): void {
		if (disabled) return;
		const press = () => this._send(id, 'press');
		takeClicks(wrapper.firstElementChild as HTMLElement, press);
		// The picture is put beside the element, not into it, so the wrapper is what hears clicks
		// on either.
		wrapper.addEventListener('click', press);
	},

	/** The page leaves out live controls, so their pictures stand in them. */
	_showImageOf(this: FormControlLayer, wrapper: HTMLElement, model: FormControl): void {
		const { kind, checksum } = model;
		if ((kind !== 'imageControl' && kind !== 'imageButton') || checksum === undefined) return;
		// May be called again for the same wrapper without adding a second picture.
		if (wrapper.querySelector('.vector-form-image')) return;
		const image = RenderManager.imageFor(checksum);
		// Its arrival has the page drawn again.
		if (!image?.naturalWidth) return;
		// A node can stand in just one place, and controls may share a checksum, so each gets its
		// own copy.
		const copy = image.cloneNode() as HTMLImageElement;
		copy.className = 'vector-form-image';
		copy.alt = '';
		// Mode 0 gives 'none' and 1 gives 'contain'; 2, for example, finds nothing in the list and
		// becomes 'fill'.
		copy.style.objectFit = fits[imageScaleMode(model)] ?? 'fill';
		wrapper.append(copy);
	},
};

/** With the keys, as a button is clicked. */
function takeClicks(element: HTMLElement, click: () => void): void {
	element.classList.add('vector-form-image-box');
	element.role = 'button';
	// Can be focused by script, but the browser's own Tab order passes it by.
	element.tabIndex = -1;
	element.addEventListener('keydown', (event) => {
		const { key, ctrlKey, altKey, metaKey } = event;
		if ((key !== 'Enter' && key !== ' ') || ctrlKey || altKey || metaKey) return;
		// Keeps the space key from scrolling.
		event.preventDefault();
		click();
	});
}
