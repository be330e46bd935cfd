/** What the dialog messages of the server become on the document view's event bus; the client fires them too. */

import type {
	WindowAction,
	WindowClosing,
	WindowDescription,
	WindowUpdate,
} from '../../protocol/dialogs/windows';
import type { JSDialogCallback } from './builder/widgetTypes';

/** A popup of the client's own may name the element itself beside which it opens. */
export interface OpenedWindow extends Omit<WindowDescription, 'popupParent'> {
	popupParent?: string | HTMLElement;
}

export interface DialogEvents {
	/** A window opens or closes. The callback hears what people do in it. */
	jsdialog: { data: OpenedWindow | WindowClosing; callback?: JSDialogCallback };
	/** A widget of an open window, bar or panel has changed. The callback takes the place of the window's. */
	jsdialogupdate: { data: WindowUpdate; callback?: JSDialogCallback };
	jsdialogaction: { data: WindowAction };
}
