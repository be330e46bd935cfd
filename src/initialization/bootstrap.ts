/**
 * The first script of the page. It is small, so that the connection to the server is on its way while the
 * client still loads.
 */

import { loadLanguage } from '../core/language';
import { writeSocketAddress } from '../protocol/address';
import { documentToOpen } from './documentToOpen';
import { isInShell } from './nativeShell';
import { lockPageScroll } from './pageElements';
import { setPageGlobals } from './pageGlobals';
import { startTaskWorkers } from './taskWorkers';

setPageGlobals();

const { url, parameters } = documentToOpen();
if (isInShell()) {
	// The shell has the connection, and waits for this before it loads the document.
	if (window.docURL) window.postMobileMessage?.('HULLO');
	if (!window.vexaParams.get('starterMode')) window.taskWorkers = startTaskWorkers();
} else if (url && window.host) {
	const server = window.host + window.serviceRoot;
	const route = window.indirectSocket ? window.routeToken : undefined;
	try {
		window.socket = new WebSocket(writeSocketAddress({ server, document: url, parameters, route }));
	} catch {
		// The browser refuses the address. The client will meet the same, and then the page says so.
	}
	window.taskWorkers = startTaskWorkers();
}
lockPageScroll();

// The browser fetches the client meanwhile. It begins only then, as its modules make texts while they load.
const speaking = loadLanguage(window.langParam || window.vexaParams.get('lang'));

speaking
	.then(() => import('../main'))
	.catch((error) => {
		console.error(error);
		const notice = document.createElement('p');
		notice.className = 'start-failure';
		notice.setAttribute('role', 'alert');
		notice.textContent = 'The editor could not start. Please reload the page.';
		document.body.append(notice);
	});
