/**
 * The files of extensions: `extensions/` has those that everybody gets, `preset/<id>/extensions/` those that an
 * administrator adds. Their pages are strangers on the editor's own server, so the browser shuts them off from it.
 */

import { readFileSync } from 'node:fs';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { join, posix } from 'node:path';
import sirv from 'sirv';

const headers = {
	'Access-Control-Allow-Origin': '*',
	'X-Content-Type-Options': 'nosniff',
	// Also for files opened by themselves. Pictures in SVG run scripts, too.
	'Content-Security-Policy': 'sandbox allow-scripts allow-forms allow-popups allow-popups-to-escape-sandbox',
};

/** A person's own extensions, which stand beside those of the administrator's preset as one of its name. */
interface OwnExtensions {
	/** Nothing for a preset that is nobody's. */
	folderOf(preset: string): string | undefined;
	/** That of the administrator. */
	preset?: string;
}

/** Gives false for an address that isn't theirs. `request.url` begins below the client's files. */
export function serveExtensions(
	folder: string,
	own?: OwnExtensions,
): (request: IncomingMessage, response: ServerResponse) => boolean {
	// No other file stands for one that is missing.
	const serveFrom = (folder: string) => sirv(folder, { dev: true, extensions: [] });
	const serveFile = serveFrom(folder);
	return (request, response) => {
		const [, preset, path] =
			/^\/(?:preset\/([^/]+)\/)?extensions\/(.*)$/i.exec(filePathOf(request.url!)) ?? [];
		if (path === undefined) return false;
		for (const [name, value] of Object.entries(headers)) response.setHeader(name, value);
		// Add-ons have no manifest of ours. It is asked for first, and browsers report what is missing as an error.
		const status = path.endsWith('/manifest.json') ? 204 : 404;
		const fail = () => void response.writeHead(status).end();
		const serveShared = () => {
			serveFile(request, response, () => {
				// What all their pages load lies beside the extensions, and only once.
				if (path.includes('/') || path === 'index.json') return fail();
				request.url = `/extensions/${path}`;
				serveFile(request, response, fail);
			});
		};
		const ownFolder = preset && own?.folderOf(preset);
		if (!ownFolder) {
			serveShared();
			return true;
		}
		const shared = own?.preset && `preset/${own.preset}/extensions`;
		if (path === 'index.json') {
			const ids = [ownFolder, ...(shared ? [join(folder, shared)] : [])].flatMap(readIndex);
			response.setHeader('Content-Type', 'application/json').end(JSON.stringify([...new Set(ids)]));
			return true;
		}
		request.url = `/${path}`;
		serveFrom(ownFolder)(request, response, () => {
			request.url = `/${shared || 'extensions'}/${path}`;
			serveShared();
		});
		return true;
	};
}

function readIndex(folder: string): string[] {
	try {
		return JSON.parse(readFileSync(join(folder, 'index.json'), 'utf8'));
	} catch {
		return [];
	}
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
