/** Hands out over HTTP what was made of a document. */

import type { IncomingMessage, ServerResponse } from 'node:http';
import { readFileAddress } from '../../src/protocol/address';
import { escapeToken } from '../../src/protocol/forms';
import { type Library, LoadError } from '../Library';
import { log } from '../log';
import { isOwnPage } from '../ownPage';
import type { Download } from './formats';

/** The function says whether the request was one for it. */
export function serveDocumentFiles(library: Library) {
	return (request: IncomingMessage, response: ServerResponse): boolean => {
		const { pathname, searchParams } = new URL(request.url ?? '/', 'http://localhost');
		const target = readFileAddress(pathname);
		if (!target) return false;
		const { document: address, download } = target;
		try {
			const document = library.documentAt(address);
			const file = download && document.downloads.get(download);
			if (!isOwnPage(request)) response.writeHead(403).end();
			else if (file) send(response, file, searchParams.get('attachment') !== '0');
			else response.writeHead(404).end();
		} catch (error) {
			if (!(error instanceof LoadError)) log(`Request failed: ${(error as Error).stack}`);
			response.writeHead(error instanceof LoadError ? 404 : 500).end();
		}
		return true;
	};
}

function send(response: ServerResponse, { filename, type, content }: Download, asAttachment: boolean): void {
	const disposition = asAttachment ? 'attachment' : 'inline';
	response
		.writeHead(200, {
			'Content-Type': type,
			'Content-Disposition': `${disposition}; filename*=UTF-8''${escapeToken(filename)}`,
			'Cache-Control': 'no-store',
			'X-Content-Type-Options': 'nosniff',
		})
		.end(content);
}
