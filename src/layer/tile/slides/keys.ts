/** Keys of slides, and what they mean on master pages and on the page that shows all slides. */

import type { KeyTaker } from '../../../app/keyTable';
import { RenderManager } from '../../../app/tiles/RenderManager';
import { app } from '../../../core/app';
import { VYXKey } from '../../../protocol/keys';
import { VYXModifier } from '../../../protocol/modifiers';

export const slideKeys: KeyTaker = {
	command(key) {
		if (key !== (VYXModifier.CTRL | VYXModifier.SHIFT | VYXKey.L)) return false;
		app.map.sendVyxCommand('.vyx:DefaultBullet');
		return true;
	},
	plainKey: (event) => isOfMasterPage(event) || takenInPreview(event),
	/** Slides that the client draws by itself can be turned at once, from the one that the server has the view on. */
	move(key) {
		const isPageKey = key === VYXKey.PAGEUP || key === VYXKey.PAGEDOWN;
		if (!isPageKey || RenderManager.kind() !== 'slides' || app.file.textCursor.visible) return false;
		// What was pressed before may turn them, too.
		if (app.socket.outbox.isInputDue) return false;
		app.map.deselectAll();
		app.map.setPart(key === VYXKey.PAGEUP ? 'prev' : 'next');
		return true;
	},
};

/** They take no text. A selected object can be deleted there. */
function isOfMasterPage({ key }: KeyboardEvent): boolean {
	if (!app.map.stateChangeHandler.statusOf('.vyx:SlideMasterPage').isOn) return false;
	const deletesObject = /^(Delete|Backspace)$/.test(key) && !app.file.textCursor.visible;
	return !(deletesObject && app.definitions.graphicSelection.hasActiveSelection());
}

/** A slide is edited in its place there. */
function takenInPreview(event: KeyboardEvent): boolean {
	const { previewEditMode, previewShapeSelection: shape } = app.slidra;
	const { type, key, ctrlKey, altKey, shiftKey, metaKey } = event;
	if (type !== 'keydown' || !previewEditMode.active || ctrlKey || altKey || shiftKey || metaKey) return false;
	// Escape ends what is written or selected in the slide first.
	const isBusy = app.file.textCursor.visible || app.definitions.graphicSelection.hasActiveSelection();
	if (shape && /^(Delete|Backspace)$/.test(key)) app.map.sendVyxCommand('.vyx:DeletePreviewShape');
	else if (key === 'Escape' && (shape || !isBusy)) app.map.sendVyxCommand('.vyx:LeavePreviewEdit');
	else return false;
	return true;
}
