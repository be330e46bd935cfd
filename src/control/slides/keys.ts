/** Keys of the list of slides or pages. It has the keyboard from a press there until something else is typed. */

import type { KeyTaker } from '../../app/keyTable';
import { app } from '../../core/app';
import { holdsNothing, keyCodes } from '../../map/handler/keyTables';
import type { PartsPreview } from './PartsPreview';

const { BACKSPACE, DELETE, ENTER, PAGEUP, DOWN, UP, LEFT, HOME, END } = keyCodes;

/** Keys that don't leave the list: the user is about to press more, or opens a menu there. */
const modifierKeys = new Set(['Meta', 'Alt', 'AltGraph', 'CapsLock', 'NumLock', 'ContextMenu']);

const clipboardKeys = new Set<number>([keyCodes.C, keyCodes.V, keyCodes.X]);

export function slideListKeys(list: PartsPreview): KeyTaker {
	return {
		hasKeyboard: () => list.hasKeyboard(),
		ownKey: (event) => pressInList(list, event),
		besideDocument: (event) => pressBesideDocument(list, event),
	};
}

function pressBesideDocument({ keySteps }: PartsPreview, event: KeyboardEvent): boolean {
	const { map } = app;
	const isNewSlide = event.keyCode === keyCodes.M && !event.shiftKey && map.keyboard._isCtrlKey(event);
	if (!isNewSlide || map.getDocType() !== 'presentation') return false;
	keySteps.next(insertPart);
	return true;
}

/** Any key that means nothing there takes the keyboard to the document. */
function pressInList(list: PartsPreview, event: KeyboardEvent): void {
	const { map } = app;
	const { keyCode, shiftKey, altKey } = event;
	const command = event.ctrlKey || event.metaKey;
	const extend = shiftKey && !command && !altKey ? rangeKeys.get(keyCode) : undefined;
	const isDelete = keyCode === DELETE || keyCode === BACKSPACE;
	// A title begins with a capital letter.
	const isExtending = shiftKey && event.key.length > 1;
	const isOfList = isDelete || (keyCode >= PAGEUP && keyCode <= DOWN);
	const { keySteps } = list;
	if (extend) {
		event.preventDefault();
		keySteps.fromShownSlide(() => extend(list, lastPart()));
	} else if (holdsNothing(event) && isOfList) {
		event.preventDefault();
		if (isDelete) deleteSelected(list);
		else keySteps.fromShownSlide(() => selectPart(keyCode));
	} else if (command && !altKey && (keyCode === HOME || keyCode === END)) {
		keySteps.fromShownSlide(() => map.setPart(keyCode === HOME ? 0 : lastPart()));
	} else if (command && !altKey && !shiftKey && (keyCode === UP || keyCode === DOWN)) {
		event.preventDefault();
		keySteps.fromShownSlide(() => list._moveByKey(keyCode === UP ? 'UP' : 'DOWN'));
	} else if (command && !altKey && clipboardKeys.has(keyCode)) {
		if (keyCode === keyCodes.C) map._clip.setTextSelectionType('slide');
	} else if (holdsNothing(event) && keyCode === ENTER) {
		event.preventDefault();
		keySteps.next(insertPart);
	} else if (list._gridMode && !command) {
		// The grid hides the document: nobody writes there.
	} else if ((!command || altKey) && !isExtending && !isOfList && !modifierKeys.has(event.key)) {
		list.partsFocused = false;
		map._clip.clearSelection();
		map.focus();
		// A shortcut such as that for a comment on the slide.
		if (command && map.hasFocus()) map.keyboard._onKeyDown(event);
	}
}

/** Of those that are there: others may have been asked for behind this key. */
const lastPart = () => app.map._docLayer._parts - 1;

/** A slide or page behind the selected one. */
function insertPart(): void {
	if (mayChangeSlides()) app.map.insertPage();
}

/** Where several seem to be selected, people are asked, and whether they still are is known only after the keys before it. */
function deleteSelected({ keySteps }: PartsPreview): void {
	const isForSeveral = app.slidra.getSelectedSlidesCount() > 1;
	const remove = () => mayChangeSlides() && app.dispatcher?.dispatch('deletepage');
	if (isForSeveral) keySteps.fromShownSlide(remove);
	else keySteps.next(remove);
}

function mayChangeSlides(): boolean {
	return app.map.isEditMode() && !app.file.fileBasedView && !app.map.jsdialog?.hasDialogOpened();
}

function selectPart(keyCode: number): void {
	const { map } = app;
	const last = lastPart();
	const isBack = keyCode === UP || keyCode === LEFT || keyCode === PAGEUP;
	const next = Math.max(0, Math.min(map.getCurrentPartNumber() + (isBack ? -1 : 1), last));
	const index = keyCode === HOME ? 0 : keyCode === END ? last : next;
	map.deselectAll();
	if (index !== map.getCurrentPartNumber()) map.setPart(index);
	// Who only reads has all slides one below the other.
	if (app.file.fileBasedView) map._docLayer._preview?._scrollViewToPartPosition(index);
}

/** With Shift; `last` is the index of the last slide. */
const rangeKeys = new Map<number, (list: PartsPreview, last: number) => void>([
	[UP, (list) => list._modifySelectedPartRange('UP')],
	[DOWN, (list) => list._modifySelectedPartRange('DOWN')],
	[HOME, (list) => list._selectPartRange(undefined, 0)],
	[END, (list, last) => list._selectPartRange(undefined, last)],
]);
