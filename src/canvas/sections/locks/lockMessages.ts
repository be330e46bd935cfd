/** The one message at the bottom of the page that tells how it stands about a text that two people want. */

import { app } from '../../../core/app';

const messageTime = 6000;
let messageText: string | undefined;

/** With -1 it stays until the user dismisses it. */
export function showMessage(text: string, timeout = messageTime): void {
	const { uiManager } = app.map;
	if (text === messageText && uiManager.hasSnackbar(text)) return;
	closeMessage();
	messageText = text;
	uiManager.showSnackbar(text, undefined, undefined, timeout, false, timeout < 0);
}

export function closeMessage(): void {
	if (messageText !== undefined) app.map.uiManager.closeSnackbarWithLabel(messageText);
	messageText = undefined;
}
