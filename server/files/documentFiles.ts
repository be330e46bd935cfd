/** Takes files in for a document over HTTP, and hands out what was made of it. */

import type { IncomingMessage, ServerResponse } from 'node:http';
import { readFileAddress } from '../../src/protocol/address';
import { escapeToken } from '../../src/protocol/forms';
import { type Library, LoadError } from '../Library';
import { log } from '../log';
import type { OpenDocument } from '../OpenDocument';
import { isOwnPage } from '../ownPage';
import { Refusal, readFormData } from '../readFormData';
import { characterFor } from '../text/pictures/pictures';
import type { Download } from './formats';
import { mediaAddress } from './Media';

/** The function says whether the request was one for it. */
export function serveDocumentFiles(library: Library) {
	return (request: IncomingMessage, response: ServerResponse): boolean => {
		const { pathname, searchParams } = new URL(request.url ?? '/', 'http://localhost');
		const target = readFileAddress(pathname);
		if (!target) return false;
		const answer = async () => {
			if (!isOwnPage(request)) throw new Refusal(403);
			const document = library.documentAt(target.document);
			if (target.download) {
				const media = document.media?.get(target.download);
				const file = media ?? document.downloads.get(target.download);
				if (!file) throw new Refusal(404);
				if (media) {
					// Players ask for it as for a file from elsewhere, or the graphics card wouldn't get its pictures.
					response.setHeader('Access-Control-Allow-Origin', '*');
					// Whoever has put it into the document says what it is, and that may be a page with scripts.
					response.setHeader('Content-Security-Policy', 'sandbox');
				}
				send(response, file, searchParams.get('attachment') !== '0', request.headers.range);
			} else if (request.method === 'POST') response.end(await takeIn(request, document));
			else throw new Refusal(405);
		};
		answer().catch((error) => {
			const status = error instanceof Refusal ? error.status : error instanceof LoadError ? 404 : 500;
			if (status === 500) log(`Request failed: ${error.stack}`);
			response.writeHead(status).end();
		});
		return true;
	};
}

/** `range` is what a player asks for of a file that it hasn't got whole: "bytes=1000-1999". */
function send(
	response: ServerResponse,
	{ filename, type, content }: Download,
	asAttachment: boolean,
	range?: string,
): void {
	const disposition = asAttachment ? 'attachment' : 'inline';
	const bytes = Buffer.from(content);
	const piece = range === undefined ? undefined : pieceIn(range, bytes.length);
	if (piece === 'outside') {
		response.writeHead(416, { 'Content-Range': `bytes */${bytes.length}` }).end();
		return;
	}
	response
		.writeHead(piece ? 206 : 200, {
			...(piece && { 'Content-Range': `bytes ${piece.first}-${piece.last}/${bytes.length}` }),
			'Accept-Ranges': 'bytes',
			'Content-Type': type,
			'Content-Disposition': `${disposition}; filename*=UTF-8''${escapeToken(filename)}`,
			'Cache-Control': 'no-store',
			'X-Content-Type-Options': 'nosniff',
		})
		.end(piece ? bytes.subarray(piece.first, piece.last + 1) : bytes);
}

/** Nothing for what asks for several pieces, or can't be read: that is answered with the whole. */
function pieceIn(range: string, length: number): { first: number; last: number } | 'outside' | undefined {
	const [, from = '', to = ''] = /^bytes=(\d*)-(\d*)$/.exec(range) ?? [];
	if (!from && !to) return undefined;
	// Without a beginning it is the end of the file, so many bytes long.
	const first = from ? Number(from) : Math.max(0, length - Number(to));
	const last = from && to ? Math.min(Number(to), length - 1) : length - 1;
	return first < length && first <= last ? { first, last } : 'outside';
}

/** Gives the name under which the document finds the file. All have a use for pictures, some for videos and sounds. */
async function takeIn(request: IncomingMessage, document: OpenDocument): Promise<string> {
	const form = await readFormData(request);
	const [file, url] = [form.get('file'), form.get('url')];
	const blob = typeof url === 'string' ? await fetchOwn(url, request) : file;
	if (!(blob instanceof Blob)) throw new Refusal(400);
	const bytes = new Uint8Array(await blob.arrayBuffer());
	const staged = characterFor(bytes) ?? (document.media && mediaAddress(bytes));
	if (!staged) throw new Refusal(415);
	return document.staged.put(staged);
}

/** Only files of this server: it would reach others that the sender of the address can't reach. */
async function fetchOwn(address: string, { headers: { host } }: IncomingMessage): Promise<Blob> {
	const server = `http://${host}`;
	// The file itself, written out.
	if (address.startsWith('data:')) return (await fetch(address)).blob();
	if (!URL.canParse(address, server) || new URL(address, server).origin !== new URL(server).origin) {
		log(`Fetched nothing from elsewhere: ${address}`);
		throw new Refusal(403);
	}
	const answer = await fetch(new URL(address, server), { redirect: 'error' });
	if (!answer.ok) throw new Refusal(404);
	return answer.blob();
}
