/** What the user asks of the engine by name. */

import { app } from '../../core/app';
import { vyx } from '../../protocol/input';
import type { DocumentView } from '../DocumentView';

/** Commands that change nothing in the document, and so run in a view that doesn't edit. */
const readingCommands = new Set([
	'.vyx:SelectAll',
	'.vyx:Copy',
	'.vyx:OpenHyperlink',
	'.vyx:ExecuteSearch',
	'.vyx:JumpToPrevTable',
	'.vyx:JumpToNextTable',
	// What the view shows, and beside it
	'.vyx:NormalMultiPaneGUI',
	'.vyx:NotesMode',
	'.vyx:ShowTrackedChanges',
	'.vyx:GridVisible',
	'.vyx:SidebarShow',
	'.vyx:SidebarHide',
	// The document as a file
	'.vyx:ExportToPDF',
	'.vyx:ExportDirectToPDF',
	'.vyx:ExportToEPUB',
	// Files, windows and tabs of the desktop apps
	'.vyx:Open',
	'.vyx:CloseWin',
	'.vyx:PreviousDocumentTab',
	'.vyx:NextDocumentTab',
	'.vyx:RecentlyUsedDocumentTab',
]);

export const engineCommands = {
	/**
	 * Runs an engine command such as ".vyx:Bold", with its arguments as `{ Name: { type, value } }`. A view
	 * that doesn't edit sends only what changes nothing, unless `force` is given.
	 */
	sendVyxCommand(this: DocumentView, command: string, args?: object, force = false): void {
		const name = command.split(/[ ?]/, 1)[0];
		if (!force && !this.isEditMode() && !readingCommands.has(name)) return;
		this._sendUserAction(vyx.write({ command, arguments: args }));
	},

	/** A click may still wait to see whether it becomes a double click; what the user did after it goes after it. */
	_sendUserAction(this: DocumentView, message: string | Blob): void {
		app.activeDocument?.mouseControl?.flushPendingClick();
		app.socket.sendMessage(message);
	},
};
