/** Documents and files that the open document links to. */

import { _ } from '../../../core/translate';
import { escapeToken } from '../../../protocol/forms';
import type { CanvasTileLayer } from '../CanvasTileLayer';

export const linkedFiles = {
	/** "openlinkeddocument:": the app opens it in a window of its own, and in a browser the host does. */
	_onOpenLinkedDocumentMsg(
		this: CanvasTileLayer,
		{ url, id, section }: { url?: string; id?: string; section?: string },
	): void {
		if (!window.ThisIsAnApp) {
			const args = { RelativePath: id ?? '', SectionName: section };
			if (id) this._map.fire('postMessage', { msgId: 'UI_OpenLinkedDocument', args });
		} else if (url) {
			const path = id ? ` id=${escapeToken(id)}` : '';
			window.postMobileMessage?.(`opendoc file=${escapeToken(url)}${path}`);
		}
	},

	/** "linkedfiles:": an app may have to ask for the folder that they are in. The offer is made once. */
	_onLinkedFilesMsg(this: CanvasTileLayer, files: { readable: boolean }[] = []): void {
		if (!window.ThisIsAnApp || window.ThisIsTheWindowsApp || this._linkedFilesOffered) return;
		const links = files.filter(({ readable }) => readable === false);
		if (!links.length) return;
		this._linkedFilesOffered = true;
		this._map.uiManager.showSnackbar(
			_('This document links to files in a folder the app may not read.'),
			_('Allow access'),
			() => window.postMobileMessage?.(`GRANTLINKEDFILES ${JSON.stringify({ links })}`),
			-1,
			false,
			true,
		);
	},
};
