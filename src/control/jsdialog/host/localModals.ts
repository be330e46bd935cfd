/** The client's own windows take the road of the server's: they are messages too. */

import { app } from '../../../core/app';
import type { WidgetJSON } from '../../../protocol/dialogs/widgets';
import { type DialogMessage, jsDialog } from '../../../protocol/dialogs/windows';
import type { JSDialogBuilder } from '../builder/JSDialogBuilder';
import type { JSDialogCallback } from '../builder/widgetTypes';

/** The id of the window, and of its element, for the name that a caller gives. */
export function generateModalId(givenId: string): string {
	return `modal-dialog-${givenId}`;
}

/** The window stands when the call returns. */
export function sendJSON(message: DialogMessage, callback?: JSDialogCallback): void {
	app.socket?._onMessage({ textMsg: jsDialog.write(message), callback });
}

/** Changes the first line of an open modal. */
export function setMessageInModal(givenId: string, text: string): void {
	const control = { id: 'info-modal-label1', type: 'fixedtext', text };
	sendJSON({ id: generateModalId(givenId), jsontype: 'dialog', action: 'update', control });
}

export function enableButtonInModal(givenId: string, buttonId: string, enable: boolean): void {
	const data = { control_id: buttonId, action_type: enable ? 'enable' : 'disable' };
	sendJSON({ id: generateModalId(givenId), jsontype: 'dialog', action: 'action', data });
}

/** Lists leave it to their owner to confirm where people have gone. */
export function selectInModal(givenId: string, listId: string, position: number): void {
	const data = { control_id: listId, action_type: 'select', position };
	sendJSON({ id: generateModalId(givenId), jsontype: 'dialog', action: 'action', data });
}

/** Until the user has said that a modal needn't come again. */
export function shouldShowAgain(givenId: string): boolean {
	return window.prefs.getBoolean(`UIShowAgain_${givenId}`, true);
}

export function setShowAgain(givenId: string, state: boolean): void {
	window.prefs.set(`UIShowAgain_${givenId}`, state);
}

interface InfoModalOptions {
	title?: string;
	/** The first two show. */
	messages: string[];
	/** Only the first counts. */
	buttons?: { text?: string; callback?: () => unknown }[];
	withCancel?: boolean;
	focusId?: string;
}

export function showInfoModalWithOptions(givenId: string, options: InfoModalOptions): void {
	const { title, messages, buttons = [], withCancel, focusId } = options;
	const [{ text, callback } = {}] = buttons;
	app.map?.uiManager.showInfoModal(
		givenId,
		title,
		messages[0],
		messages[1],
		text,
		callback,
		withCancel,
		focusId,
	);
}

export function isWidgetInModalPopup(data?: WidgetJSON): boolean {
	for (let at = data; at; at = at.parent) if (at.type === 'modalpopup') return true;
	return false;
}

/** After a widget was used. A dialog that stays open keeps the keyboard, a menu gives it back. */
export function focusMapUnlessInDialog({ map, windowId }: JSDialogBuilder): boolean {
	if (!map || map.jsdialog?.dialogs.get(String(windowId))?.nonModal) return false;
	map.focus();
	return true;
}
