/** Saving the document, and getting it in other formats. The server makes the files (`downloads.ts`). */

import { app } from '../../core/app';
import { _ } from '../../core/translate';
import { downloadAs, save } from '../../protocol/files';
import { versionRequest } from '../../protocol/versionHistory';
import type { DocumentView } from '../DocumentView';

/** What the server does with a format on the way, as a table of typed values. */
export type ExportOptions = Record<string, { type: 'boolean' | 'string'; value: boolean | string }>;

export const saving = {
	/** `extendedData` is for the document's host. */
	save(this: DocumentView, keepCellEdit: boolean, skipUnmodified: boolean, extendedData?: string): void {
		const options = {
			keepcelledit: keepCellEdit,
			skipunmodified: skipUnmodified,
			extendeddata: extendedData,
		};
		app.socket.sendMessage(save.write(options));
	},

	/** `id` says what the file is for: "export", "print" or "slideshow". */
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

	/** Whoever keeps the documents knows how to name another, and whom to show one. */
	openSaveAs(this: DocumentView, format?: string): void {
		this.fire('postMessage', { msgId: 'UI_SaveAs', args: { format } });
	},
	openShare(this: DocumentView): void {
		this.fire('postMessage', { msgId: 'UI_Share' });
	},
	/** Without such a keeper, the server may have earlier versions itself. */
	openRevisionHistory(this: DocumentView): void {
		if (window.parent === window) app.socket.sendMessage(versionRequest.write({}));
		else this.fire('postMessage', { msgId: 'UI_RevisionHistory' });
	},
};
