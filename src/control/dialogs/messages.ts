/** Dialog windows that the server paints. They may come before there is a document, as to ask for its password. */

import { onAnytime } from '../../app/connection/messageTable';
import { app } from '../../core/app';
import { dialogWindow, windowPaint } from '../../protocol/dialogs/paintedWindows';
import { takeDialogPicture } from './dialogPictures';

export const dialogMessages = [
	// An event's own type would hide that of the window.
	onAnytime(dialogWindow, (change) => app.map.fire('window', { ...change, winType: change.type })),
	onAnytime(windowPaint, (paint, _line, png) => takeDialogPicture(paint, png)),
];
