/** From the local copy to the server: from here on the page is like one in a browser. */

import type { DocumentView } from '../../map/DocumentView';
import { serverOf } from './bridge';

export function switchToServerMode(map: DocumentView): void {
	const { collab, _druvRemoteInfo: remote, accessToken } = window;
	if (collab) collab.switchedToServer = true;
	// The page of the engine inside it comes from the server, and has its address already.
	if (remote) {
		window.host = remote.vexaServer.replace(/^http/, 'ws');
		window.serviceRoot = serverOf(remote).slice(remote.vexaServer.length);
		Object.assign(map.options, {
			server: window.host,
			doc: remote.wopiSrc,
			docParams: { access_token: accessToken || remote.accessToken },
			wopi: true,
			wopiSrc: encodeURIComponent(remote.wopiSrc),
		});
	}
	// As long as it is there, the shell's connection is taken again.
	window.socket = undefined;
	map.loadDocument();
}
