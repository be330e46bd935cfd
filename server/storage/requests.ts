/** The test storage over HTTP: pages that open documents as a host does list them here, and upload more. */

import type { IncomingMessage, ServerResponse } from 'node:http';
import { DOCUMENTS_PATH } from '../../src/protocol/storage';
import type { Library } from '../Library';
import { log } from '../log';
import { isOwnPage } from '../ownPage';
import { Refusal, readFormData } from '../readFormData';

const LARGEST_UPLOAD = 20_000_000;

/** Says whether the request was one for it. */
export function serveStorage(request: IncomingMessage, response: ServerResponse, library: Library): boolean {
	const { pathname } = new URL(request.url ?? '/', 'http://localhost');
	if (pathname !== DOCUMENTS_PATH) return false;
	const answer = async () => {
		if (!isOwnPage(request)) throw new Refusal(403);
		if (request.method === 'POST') await takeUpload(request, library);
		else if (request.method !== 'GET') throw new Refusal(405);
		const headers = { 'Content-Type': 'application/json', 'Cache-Control': 'no-store' };
		response.writeHead(200, headers).end(JSON.stringify(library.list()));
	};
	answer().catch((error) => {
		if (!(error instanceof Refusal)) log(`Request failed: ${error.stack}`);
		response.writeHead(error instanceof Refusal ? error.status : 500).end();
	});
	return true;
}

async function takeUpload(request: IncomingMessage, library: Library): Promise<void> {
	// The form around the file takes some bytes too.
	const file = (await readFormData(request, LARGEST_UPLOAD + 10_000)).get('file');
	if (!(file instanceof File) || /^\.{0,2}$|\//.test(file.name)) throw new Refusal(400);
	if (file.size > LARGEST_UPLOAD) throw new Refusal(413);
	library.upload(file.name, new Uint8Array(await file.arrayBuffer()));
}
