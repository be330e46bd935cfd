/**
 * The files of extensions: `extensions/` has those that everybody gets, `preset/<id>/extensions/` those that an
 * administrator adds. Their pages are strangers on the editor's own server, so the browser shuts them off from it.
 */

import type { IncomingMessage, ServerResponse } from 'node:http';
import { posix } from 'node:path';
import sirv from 'sirv';

const headers = {
	'Access-Control-Allow-Origin': '*',
	'X-Content-Type-Options': 'nosniff',
	// Also for files opened by themselves. Pictures in SVG run scripts, too.
	'Content-Security-Policy': 'sandbox allow-scripts allow-forms allow-popups allow-popups-to-escape-sandbox',
};

/** Gives false for an address that isn't theirs. `request.url` begins below the client's files. */
export function serveExtensions(
	folder: string,
): (request: IncomingMessage, response: ServerResponse) => boolean {
	// No other file stands for one that is missing.
	const serveFile = sirv(folder, { dev: true, extensions: [] });
	return (request, response) => {
		const path = /^\/(?:preset\/[^/]+\/)?extensions\/(.*)$/i.exec(filePathOf(request.url!))?.[1];
		if (path === undefined) return false;
		for (const [name, value] of Object.entries(headers)) response.setHeader(name, value);
		const fail = () => void response.writeHead(404).end('Not found');
		serveFile(request, response, () => {
			// What all their pages load lies beside the extensions, and only once.
			if (path.includes('/') || path === 'index.json') return fail();
			request.url = `/extensions/${path}`;
			serveFile(request, response, fail);
		});
		return true;
	};
}

/** However somebody writes an address, it leads to the same file. */
function filePathOf(url: string): string {
	const [path] = url.split(/[?#]/);
	try {
		return posix.normalize(decodeURIComponent(path).replaceAll('\\', '/'));
	} catch {
		return posix.normalize(path);
	}
}
