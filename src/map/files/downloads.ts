/** What happens with a file that the server has made of the document. */

import { DOWNLOAD_PATH } from '../../protocol/address';
import { escapeToken } from '../../protocol/forms';
import type { DocumentView } from '../DocumentView';

export interface ReadyFile {
	id: string;
	downloadid: string;
	filename?: string;
}

export function takeDownload(map: DocumentView, { id, downloadid, filename }: ReadyFile): void {
	const address = (query?: string) => {
		const { urlPrefix, doc } = map.options;
		return window.makeHttpUrlWopiSrc(`/${urlPrefix}/`, doc, DOWNLOAD_PATH + escapeToken(downloadid), query);
	};
	map.hideBusy();
	if (map.wopi.DownloadAsPostMessage) {
		const args = { Type: id, URL: address(), filename };
		map.fire('postMessage', { msgId: 'Download_As', args });
	} else if (id === 'print' && !map.options.print) {
		// The browser's own viewer prints it.
		window.open(forHost(address('attachment=0'), 'print'), '_blank');
	} else if (id === 'print') {
		map.fire('filedownloadready', { url: forHost(address(), 'print') });
	} else if (id === 'slideshow') {
		map.fire('slidedownloadready', { url: address() });
	} else if (id === 'export') {
		map._fileDownloader.src = forHost(address(), 'export');
	}
}

/** A page around the editor may have the file go another way. */
export function forHost(url: string, type: 'print' | 'export' | 'insertfile'): string {
	return window.processVexaUrl?.({ url, type }) ?? url;
}
