/** Where the pages of developers find the documents of the server, and how these lie to each other. */

import { DOCUMENTS_PATH, type DocumentList, FILES_PATH } from '../../../protocol/storage';

/** A server may lie below a path of its own: "/prefix" for "/prefix/browser/dist/debug.html". */
export function serverRoot(page: string): string {
	return page.replace(/\/browser\/[^/]+\/[^/]+$/, '');
}

export const documentsUrl = () => serverRoot(location.pathname) + DOCUMENTS_PATH;

/** Gives the answer of a request that went well. */
export async function ask(address: string, options?: RequestInit): Promise<Response> {
	const answer = await fetch(address, options);
	if (!answer.ok) throw new Error(`the server answered ${answer.status}`);
	return answer;
}

export async function fetchDocuments(): Promise<DocumentList> {
	return (await ask(documentsUrl())).json();
}

/** The address of a document for the editor, which unescapes it once before the server reads it. */
export function storageAddress(origin: string, path: string): string {
	const escaped = encodeURIComponent(path.replace(/^\//, ''));
	// Else a name would end there.
	return origin + FILES_PATH + escaped.replace(/%(?=23|25|3F|5C)/g, '%25');
}

/** "/a/b.odt" for an address of the storage, empty for another one. */
export function pathInStorage(address: string): string {
	const start = address.indexOf(FILES_PATH);
	if (start < 0) return '';
	const path = address.slice(start + FILES_PATH.length);
	try {
		return `/${decodeURIComponent(path)}`;
	} catch {
		return `/${path}`;
	}
}

/** How one document names another, by the folder that it lies in. */
export function relativePath(from: string, to: string): string {
	const folders = from.split('/').slice(0, -1);
	const target = to.split('/');
	const most = Math.min(folders.length, target.length - 1);
	let common = 0;
	while (common < most && folders[common] === target[common]) common++;
	return '../'.repeat(folders.length - common) + target.slice(common).join('/');
}

export function resolvePath(from: string, relative: string): string {
	const segments = from.split('/').slice(0, -1);
	for (const segment of relative.split('/')) {
		if (segment === '..') segments.pop();
		else if (segment && segment !== '.') segments.push(segment);
	}
	return segments.join('/');
}
