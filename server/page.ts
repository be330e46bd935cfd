/** Serves the built page and its files over HTTP. */

import { readFile } from 'node:fs/promises';
import type { IncomingMessage, RequestListener, ServerResponse } from 'node:http';
import { join } from 'node:path';
import sirv from 'sirv';
import { log } from './log';

/** The files lie under "/browser/" and their version. */
const VERSION_PATH = 'dist';
const FILES = `/browser/${VERSION_PATH}`;
const PAGE = `${FILES}/vexa.html`;
/** A form with an access token is far smaller. */
const LARGEST_FORM = 100_000;

/** The address of the page that opens a document. */
export function pageFor(document: string): string {
	return `${PAGE}?WOPISrc=${encodeURI(document)}`;
}

export function servePage(folder: string, firstDocument: string): RequestListener {
	const serveFile = sirv(folder, {
		// Looks for the files anew each time: a build may have replaced them.
		dev: true,
		// The build puts compressed files beside the others.
		brotli: true,
		gzip: true,
		setHeaders(response, path) {
			// Another content has another name.
			if (path.startsWith('/assets/')) {
				response.setHeader('Cache-Control', 'public, max-age=31536000, immutable');
			}
		},
	});
	return async (request, response) => {
		try {
			const { pathname, searchParams } = new URL(request.url ?? '/', 'http://localhost');
			if (pathname === '/') response.writeHead(302, { Location: pageFor(firstDocument) }).end();
			else if (pathname === PAGE) {
				const form = request.method === 'POST' ? await readForm(request) : searchParams;
				await sendPage(response, folder, valuesFor(request, form));
			} else if (pathname.startsWith(`${FILES}/`)) {
				request.url = request.url!.slice(FILES.length);
				serveFile(request, response, () => void response.writeHead(404).end());
			} else response.writeHead(404).end();
		} catch (error) {
			log(`Request failed: ${(error as Error).message}`);
			if (!response.headersSent) response.writeHead(500);
			response.end();
		}
	};
}

/** What stands for the placeholders of the template. */
function valuesFor(
	request: IncomingMessage,
	form: URLSearchParams,
): Record<string, string | null | undefined> {
	return {
		ACCESS_TOKEN: form.get('access_token'),
		ACCESS_TOKEN_TTL: form.get('access_token_ttl'),
		HOST: request.headers.host,
		VERSION_PATH,
		BRAND_PRODUCT_NAME: 'Vexa',
		TILE_SIZE: '256',
	};
}

async function sendPage(
	response: ServerResponse,
	folder: string,
	values: ReturnType<typeof valuesFor>,
): Promise<void> {
	const template = await readFile(join(folder, 'vexa.html'), 'utf8');
	// A placeholder that there is nothing for becomes empty.
	const page = template.replace(/%([A-Z_]+)%/g, (_, name) => escapeAttribute(values[name] ?? ''));
	response
		.writeHead(200, { 'Content-Type': 'text/html; charset=utf-8', 'Cache-Control': 'no-store' })
		.end(page);
}

function escapeAttribute(text: string): string {
	return text.replace(/[&<>"']/g, (character) => `&#${character.charCodeAt(0)};`);
}

async function readForm(request: IncomingMessage): Promise<URLSearchParams> {
	let body = '';
	for await (const chunk of request.setEncoding('utf8')) {
		body += chunk;
		if (body.length > LARGEST_FORM) throw new Error('the form is too large');
	}
	return new URLSearchParams(body);
}
