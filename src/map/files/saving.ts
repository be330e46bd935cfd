/** Saving the document, and getting it in other formats. The server makes the files (`downloads.ts`). */

import { app } from '../../core/app';
import { _ } from '../../core/translate';
import { downloadAs, save } from '../../protocol/files';
import { versionRequest } from '../../protocol/versionHistory';
import type { DocumentView } from '../DocumentView';

/** What the server does with a format on the way, as a table of typed values. */
export type ExportOptions = Record<string, { type: 'boolean' | 'string'; value: boolean | string }>;

export const saving = {
	/** Has the server store the document. `extendedData` is for its host. */
	save(this: DocumentView, keepCellEdit: boolean, skipUnmodified: boolean, extendedData?: string): void {
		const options = {
			keepcelledit: keepCellEdit,
			skipunmodified: skipUnmodified,
			extendeddata: extendedData,
		};
		app.socket.sendMessage(save.write(options));
	},

	/** Has the server make a file of the document. `id` says what it is for: "export", "print" or "slideshow". */
	downloadAs(
		this: DocumentView,
		filename: string,
		format: string,
		options?: ExportOptions,
		id = 'export',
	): void {
		const texts = options && JSON.stringify(options);
		app.socket.sendMessage(downloadAs.write({ filename, format, id, options: texts }));
	},

	print(this: DocumentView, options?: ExportOptions): void {
		this.showBusy(_('Downloading...'), false);
		this.downloadAs('print.pdf', 'pdf', options, 'print');
	},

	/** Asks the host, who knows how to name another document, and whom to show one. */
	openSaveAs(this: DocumentView, format?: string): void {
		this.fire('postMessage', { msgId: 'UI_SaveAs', args: { format } });
	},
	openShare(this: DocumentView): void {
		this.fire('postMessage', { msgId: 'UI_Share' });
	},
	/** Asks the host for earlier versions, or without one the server, which may have them itself. */
	openRevisionHistory(this: DocumentView): void {
		if (window.parent === window) app.socket.sendMessage(versionRequest.write({}));
		else this.fire('postMessage', { msgId: 'UI_RevisionHistory' });
	},
};
