/** The list of slides or pages beside the document. There is none yet, so nothing in it is ever out of sight. */

import { Control } from '../Control';

export class PartsPreview extends Control {
	/** The keyboard is in the list. */
	partsFocused = false;

	override onAdd(): void {}

	/** Whether the frame of the part at that index is in sight. */
	_isPreviewVisible(_index: number): boolean {
		return true;
	}

	/** Brings the selected part's frame into sight. */
	_scrollToPart(): void {}
}
