/**
 * What the desktop app brings along, for pages that run without it ("app=desktop" in the address): its first script,
 * templates for new documents and a place for these, and how much room earlier versions take.
 */

import { readdirSync, readFileSync } from 'node:fs';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { basename, extname, join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { type Library, LoadError, readAlone } from '../Library';
import { log } from '../log';
import { isOwnPage } from '../ownPage';
import { previewOf } from './previews';

const folder = fileURLToPath(new URL('templates', import.meta.url));
const appScript = readFileSync(new URL('app.js', import.meta.url), 'utf8');
const LARGEST_DRAFT = 20_000_000;

const templateTypes: Record<string, string> = {
	'.txt': 'pennar',
	'.csv': 'tavlo',
	'.slides': 'slidra',
	'.drawing': 'sketo',
};

/** Nothing is in these: what a document of their type begins with. */
const blankFiles = ['Document.txt', 'Spreadsheet.csv', 'Presentation.slides', 'Drawing.drawing'];

/** Puts the app's script ahead of all others. */
export function asDesktopPage(page: string): string {
	return page.replace('<head>', () => `<head>\n<script>\n${appScript}</script>`);
}

/** `files` is the address below which the client's files lie. The function says whether the request was one for it. */
export function serveDesktop(library: Library, files: string) {
	return (request: IncomingMessage, response: ServerResponse): boolean => {
		const { pathname, searchParams } = new URL(request.url ?? '/', 'http://localhost');
		if (pathname === `${files}/drafts`) {
			takeDraft(request, response, searchParams.get('name') ?? '', library).catch((error) => {
				if (!(error instanceof LoadError)) log(`Took no draft: ${error.message}`);
				response.writeHead(error instanceof LoadError ? 415 : 500).end();
			});
			return true;
		}
		if (pathname === `${files}/kept-versions`) {
			answerOfVersions(request, response, searchParams.get('most'), library);
			return true;
		}
		if (!pathname.startsWith(`${files}/templates/`)) return false;
		sendTemplate(response, pathname.slice(`${files}/templates/`.length));
		return true;
	};
}

function sendTemplate(response: ServerResponse, path: string): void {
	const names = readdirSync(folder);
	const name = names.find((each) => encodeURIComponent(each) === path);
	const pictured = names.find((each) => `${encodeURIComponent(each)}.png` === path);
	response.setHeader('X-Content-Type-Options', 'nosniff');
	if (path === 'index.json') {
		const all = [...blankFiles.map(describeBlank), ...names.map(describe)];
		response.setHeader('Content-Type', 'application/json').end(JSON.stringify(all));
	} else if (pictured) {
		const document = readAlone(pictured, readFileSync(join(folder, pictured), 'utf8'));
		response.setHeader('Content-Type', 'image/png').end(previewOf(document));
	} else if (name) {
		response.setHeader('Content-Type', 'text/plain; charset=utf-8').end(readFileSync(join(folder, name)));
	} else response.writeHead(404).end('Not found');
}

/** Addresses are those from the page. */
function describe(file: string) {
	const name = basename(file, extname(file));
	const path = `templates/${encodeURIComponent(file)}`;
	const type = templateTypes[extname(file)];
	const id = `template-${name.toLowerCase().replace(/\W+/g, '-')}`;
	return { id, name, type, path, preview: `${path}.png`, basename: file, searchText: name.toLowerCase() };
}

function describeBlank(file: string) {
	const { preview: _, ...template } = describe(file);
	return { ...template, id: `blank-${template.type}`, path: 'data:,', isBlank: true };
}

/** Answers the address of the new document. */
async function takeDraft(
	request: IncomingMessage,
	response: ServerResponse,
	name: string,
	library: Library,
): Promise<void> {
	if (!isOwnPage(request) || request.method !== 'POST') {
		response.writeHead(403).end();
		return;
	}
	const chunks: Buffer[] = [];
	let size = 0;
	for await (const chunk of request) {
		size += chunk.length;
		if (size <= LARGEST_DRAFT) chunks.push(chunk);
	}
	if (size > LARGEST_DRAFT) response.writeHead(413).end();
	else response.end(library.add(name, Buffer.concat(chunks).toString('utf8')));
}

/**
 * Answers how many bytes the earlier versions of all documents take. Who says how many are to be left has the oldest
 * deleted.
 */
function answerOfVersions(
	request: IncomingMessage,
	response: ServerResponse,
	most: string | null,
	library: Library,
): void {
	const isOrder = request.method === 'POST' && /^\d+$/.test(most ?? '');
	if (!isOwnPage(request) || (request.method !== 'GET' && !isOrder)) {
		response.writeHead(403).end();
		return;
	}
	if (isOrder) library.leaveVersions(Number(most));
	response.setHeader('Content-Type', 'application/json').end(JSON.stringify(library.sizeOfVersions));
}
