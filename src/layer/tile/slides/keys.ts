/** Keys that mean something else on master pages, and on the page that shows all slides. */

import type { KeyTaker } from '../../../app/keyTable';
import { app } from '../../../core/app';

/** They take no text. A selected object can be deleted there. */
const onMasterPage: KeyTaker = ({ key }) => {
	if (app.map.stateChangeHandler.getItemValue('.vyx:SlideMasterPage') !== 'true') return false;
	const deletesObject = /^(Delete|Backspace)$/.test(key) && !app.file.textCursor.visible;
	return !(deletesObject && app.definitions.graphicSelection.hasActiveSelection());
};

/** A slide is edited in its place there. */
const inPreview: KeyTaker = (event) => {
	const { previewEditMode, previewShapeSelection: shape } = app.slidra;
	const { type, key, ctrlKey, altKey, shiftKey, metaKey } = event;
	if (type !== 'keydown' || !previewEditMode.active || ctrlKey || altKey || shiftKey || metaKey) return false;
	// Escape ends what is written or selected in the slide first.
	const isBusy = app.file.textCursor.visible || app.definitions.graphicSelection.hasActiveSelection();
	if (shape && /^(Delete|Backspace)$/.test(key)) app.map.sendVyxCommand('.vyx:DeletePreviewShape');
	else if (key === 'Escape' && (shape || !isBusy)) app.map.sendVyxCommand('.vyx:LeavePreviewEdit');
	else return false;
	return true;
};

export const slideKeys = [onMasterPage, inPreview];
