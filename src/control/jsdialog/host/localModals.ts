/** The client's own windows take the road of the server's: they are messages too. */

import { app } from '../../../core/app';
import type { DialogMessage } from '../../../protocol/dialogs/windows';
import { jsDialog } from '../../../protocol/dialogs/windows';
import type { JSDialogCallback } from '../builder/widgetTypes';

/** The id of the window, and of its element, for the name that a caller gives. */
export function generateModalId(givenId: string): string {
	return `modal-dialog-${givenId}`;
}

/** The window stands when the call returns. */
export function sendJSON(message: DialogMessage, callback?: JSDialogCallback): void {
	app.socket?._onMessage({ textMsg: jsDialog.write(message), callback });
}
