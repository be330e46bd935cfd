/** Keys of presentations and drawings: those of the slide list, and of views in which nothing is typed. */

import type { PartsPreview } from '../../control/slides/PartsPreview';
import { app } from '../../core/app';
import { isTextField } from '../../dom/textFields';
import type { Keyboard } from './Keyboard';
import { holdsNothing, keyCodes } from './keyTables';

const { BACKSPACE, DELETE, ENTER, PAGEUP, DOWN, UP, LEFT, HOME, END } = keyCodes;

/** Keys that may follow without leaving the list: the user is about to press more. */
const modifierKeys = new Set(['Meta', 'Alt', 'AltGraph', 'CapsLock', 'NumLock']);

export const slideKeys = {
	/** Whether the slide list has the keyboard. The document takes it back with the focus. */
	_slideSorterFocused(this: Keyboard): boolean {
		const sorter = this._map._docLayer?._preview;
		if (!sorter || this._map.hasFocus() || isTextField(document.activeElement)) return false;
		return sorter.partsFocused || sorter.hasSlideFocus();
	},

	/** A key goes down in the slide list. Any that means nothing there takes the keyboard to the document. */
	_handleSlideSorterKey(this: Keyboard, event: KeyboardEvent): void {
		const { _map: map } = this;
		const { keyCode, shiftKey, altKey } = event;
		const command = event.ctrlKey || event.metaKey;
		const sorter = map._docLayer._preview!;
		const last = map.getNumberOfParts() - 1;
		const extend = shiftKey && !command && !altKey ? rangeKeys.get(keyCode) : undefined;
		const isDelete = keyCode === DELETE || keyCode === BACKSPACE;
		const isOfList = isDelete || (keyCode >= PAGEUP && keyCode <= DOWN);
		if (extend) {
			event.preventDefault();
			extend(sorter, last);
		} else if (holdsNothing(event) && isOfList) {
			event.preventDefault();
			if (!isDelete) this._selectPartForKey(keyCode);
			else if (this._mayChangeSlides()) app.dispatcher?.dispatch('deletepage');
		} else if (command && !altKey && (keyCode === HOME || keyCode === END)) {
			map.setPart(keyCode === HOME ? 0 : last);
		} else if (command && !altKey && keyCode === keyCodes.C) {
			// The browser's own copy follows.
			map._clip.setTextSelectionType('slide');
		} else if (holdsNothing(event) && keyCode === ENTER) {
			this._insertPart(event);
		} else if (!command && !shiftKey && !isOfList && !modifierKeys.has(event.key)) {
			sorter.partsFocused = false;
			map._clip.clearSelection();
			map.focus();
		}
	},

	/** A slide or page behind the selected one. */
	_insertPart(this: Keyboard, event: KeyboardEvent): void {
		event.preventDefault();
		if (this._mayChangeSlides()) this._map.insertPage();
	},

	_mayChangeSlides(this: Keyboard): boolean {
		return this._map.isEditMode() && !app.file.fileBasedView && !this._map.jsdialog?.hasDialogOpened();
	},

	_selectPartForKey(this: Keyboard, keyCode: number): void {
		const { _map: map } = this;
		map.deselectAll();
		if (keyCode === HOME) map.setPart(0);
		else if (keyCode === END) map.setPart(map.getNumberOfParts() - 1);
		else map.setPart(keyCode === UP || keyCode === LEFT || keyCode === PAGEUP ? 'prev' : 'next');
	},
};

/** With Shift; `last` is the index of the last slide. */
const rangeKeys = new Map<number, (sorter: PartsPreview, last: number) => void>([
	[UP, (sorter) => sorter._modifySelectedPartRange('UP')],
	[DOWN, (sorter) => sorter._modifySelectedPartRange('DOWN')],
	[HOME, (sorter) => sorter._selectPartRange(undefined, 0)],
	[END, (sorter, last) => sorter._selectPartRange(undefined, last)],
]);
