/**
 * The questions, notices and errors that the client raises by itself. They are windows like those of the server, and
 * take the same road; what kinds there are is in `modalKinds.ts` beside this.
 */

import { app } from '../../core/app';
import type { WidgetJSON } from '../../protocol/dialogs/widgets';
import type { JSDialogCallback } from '../jsdialog/builder/widgetTypes';
import type { OpenedWindow } from '../jsdialog/events';
import { generateModalId, sendJSON } from '../jsdialog/host/localModals';
import { MessageRouter } from '../jsdialog/host/messageRouter';
import type { UIManager } from '../shell/UIManager';

/** Runs when a widget reports something; without a type, whatever it is. */
export interface ModalCallback {
	id: string;
	type?: string;
	func?: (objectType: string, eventType: string, object: { id?: string }, data: unknown) => unknown;
}

/** What reports that the user has closed a modal by Escape, beside it, or in its title bar. */
export const DISMISSED = '__POPOVER__';

export const modals = {
	/**
	 * The window stands when the call returns, if its widgets are those that the page begins with. Callbacks for one
	 * widget run in their order. After them, the cancel button and a dismissal close the modal.
	 */
	showModal(
		this: UIManager,
		json: OpenedWindow,
		callbacks: ModalCallback[] = [],
		cancelButtonId = 'response-cancel',
	): void {
		const close = () => this.closeModal(String(json.id));
		const all = [...callbacks, { id: cancelButtonId, func: close }, { id: DISMISSED, func: close }];
		const callback: JSDialogCallback = (objectType, eventType, object, data) => {
			// What was typed may be a password.
			app.console.debug(`modal action: ${objectType} id: ${object.id} event: ${eventType}`);
			for (const { id, type, func } of all) {
				if (id === object.id && (!type || type === eventType)) func?.(objectType, eventType, object, data);
			}
			return true;
		};
		const { popupParent } = json;
		if (typeof popupParent === 'object') MessageRouter.processMessage(json, callback);
		else sendJSON({ ...json, popupParent }, callback);
	},

	/** By the id of its element. `focusHandled` is for who moves the focus elsewhere. */
	closeModal(this: UIManager, dialogId: string, focusHandled?: boolean): void {
		sendJSON({ id: dialogId, jsontype: 'dialog', action: 'close', focusHandled: focusHandled === true });
	},

	closeAll(this: UIManager): void {
		app.map.jsdialog?.closeAll();
	},

	isAnyDialogOpen(this: UIManager): boolean {
		return Boolean(app.map.jsdialog?.hasDialogOpened() || this.mobileWizard?.isOpen());
	},

	generateModalId(this: UIManager, givenId: string): string {
		return generateModalId(givenId);
	},

	/** The window around the widgets of a modal. Its form has the given id, by which callers find it. */
	_modalDialogJSON(
		this: UIManager,
		id: string,
		title: string | undefined,
		cancellable: boolean,
		widgets: WidgetJSON[],
		focusId?: string,
		clickToDismiss?: boolean,
	): OpenedWindow {
		return {
			id: generateModalId(id),
			dialogid: id,
			type: 'modalpopup',
			title,
			hasClose: title !== undefined,
			hasOverlay: true,
			cancellable,
			jsontype: 'dialog',
			init_focus_id: focusId,
			clickToDismiss,
			children: [{ id: 'info-modal-container', type: 'container', vertical: true, children: widgets }],
		};
	},
};
