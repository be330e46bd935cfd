/** What hosts and those who watch over servers ask: whether this one runs, and what it can open. */

import type { IncomingMessage, ServerResponse } from 'node:http';
import type { Library } from '../Library';
import { FILES, SERVER_VERSION } from '../page';

const openedTypes = ['txt', 'csv', 'slides', 'drawing'];

type Page = [type: string, write: (library: Library, server: string) => string];

const pages: Record<string, Page> = {
	'/livez': ['text/plain', () => 'ok\n'],
	'/readyz': ['text/plain', () => 'ok\n'],
	'/hosting/capabilities': [
		'application/json',
		() => JSON.stringify({ productName: 'Vexa', productVersion: SERVER_VERSION }),
	],
	'/hosting/discovery': [
		'text/xml',
		(_library, server) => {
			const address = `${server}${FILES}/vexa.html?`;
			const actions = openedTypes.map((type) => `<action name="edit" ext="${type}" urlsrc="${address}"/>`);
			return `<wopi-discovery><net-zone name="external-http"><app name="Vexa">${actions.join('')}</app></net-zone></wopi-discovery>`;
		},
	],
	'/vexa/getMetrics': [
		'text/plain',
		({ documents }) => {
			const views = documents.reduce((count, document) => count + document.views.size, 0);
			const { rss } = process.memoryUsage();
			return `documents ${documents.length}\nviews ${views}\nmemory_bytes ${rss}\nuptime_seconds ${Math.round(process.uptime())}\n`;
		},
	],
};

/** Says whether the request was one for it. */
export function serveAboutServer(
	request: IncomingMessage,
	response: ServerResponse,
	library: Library,
): boolean {
	const { pathname } = new URL(request.url ?? '/', 'http://localhost');
	if (!Object.hasOwn(pages, pathname)) return false;
	const [type, write] = pages[pathname];
	const headers = { 'Content-Type': `${type}; charset=utf-8`, 'X-Content-Type-Options': 'nosniff' };
	// The name of the host is whatever a browser was told to call this machine.
	const host = /^[\w.:-]+$/.exec(request.headers.host ?? '')?.[0] ?? 'localhost';
	response.writeHead(200, headers).end(write(library, `http://${host}`));
	return true;
}
