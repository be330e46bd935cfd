/** Windows made of widgets. They may come before there is a document, as to ask for its password. */

import { onAnytime } from '../../app/connection/messageTable';
import { jsDialog } from '../../protocol/dialogs/windows';
import { MessageRouter } from './host/messageRouter';

export const jsDialogMessages = [
	onAnytime(jsDialog, (message, _line, _payload, callback) =>
		MessageRouter.processMessage(message, callback),
	),
];
