/**
 * Dialog windows that the server paints, loaded with the first of them. They may come before there is a document, as to
 * ask for its password.
 */

import { onAnytime } from '../../app/connection/messageTable';
import { app } from '../../core/app';
import { dialogWindow, windowPaint } from '../../protocol/dialogs/paintedWindows';
import { takeDialogPicture } from './dialogPictures';
import { QfkDialog } from './QfkDialog';

export const messages = [
	// An event's own type would hide that of the window.
	onAnytime(dialogWindow, (change) => app.map.fire('window', { ...change, winType: change.type })),
	onAnytime(windowPaint, (paint, _line, png) => takeDialogPicture(paint, png)),
];

declare global {
	interface Window {
		/** What `src/publish.ts` offers to extensions and the console; this comes later. */
		K: { Control: object; control: object };
	}
}

export function startPaintedDialogs(): void {
	Object.assign(window.K.Control, { QfkDialog });
	Object.assign(window.K.control, { qfkDialog: (options?: object) => new QfkDialog(options) });
	app.map.dialog = new QfkDialog().addTo(app.map);
}
