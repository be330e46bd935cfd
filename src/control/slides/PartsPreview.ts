/** The list of slides or pages beside the document. There is none yet, so nothing in it is ever out of sight. */

import { keyTakers } from '../../app/keyTable';
import { ViewLayoutFileBased } from '../../app/view/ViewLayoutFileBased';
import { app } from '../../core/app';
import { isTextField } from '../../dom/textFields';
import { Control } from '../Control';
import { slideListKeys } from './keys';

export class PartsPreview extends Control {
	/** The keyboard is in the list, also after it was built anew and the focus has gone. */
	partsFocused = false;

	override onAdd(): void {
		keyTakers.add('slideList', slideListKeys(this), this.signal);
	}

	/** The document takes it back with the focus. */
	hasKeyboard(): boolean {
		if (app.map.hasFocus() || isTextField(document.activeElement)) return false;
		return this.partsFocused || this.hasSlideFocus();
	}

	/** Whether the frame of the part at that index is in sight. */
	_isPreviewVisible(_index: number): boolean {
		return true;
	}

	/** Brings the selected part's frame into sight. */
	_scrollToPart(): void {}

	/** Where all parts are in one stack, shows the one at that index. */
	_scrollViewToPartPosition(index: number): void {
		const { activeLayout } = app.activeDocument;
		if (activeLayout instanceof ViewLayoutFileBased) activeLayout.scrollToPart(index, true);
	}

	/** Whether the focus is on the frame of a slide. */
	hasSlideFocus(): boolean {
		return false;
	}

	/** Moves the end of the selected slides that isn't held. */
	_modifySelectedPartRange(_direction: 'UP' | 'DOWN'): void {}

	/** Selects all slides from one to the other; without a start, from the selected one. */
	_selectPartRange(_from: number | undefined, _to: number): void {}
}
