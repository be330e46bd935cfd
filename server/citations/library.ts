/**
 * A stand-in for the library of sources that people keep elsewhere. Its key is another one whenever the server starts,
 * and opens nothing but these samples.
 */

import { randomUUID } from 'node:crypto';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { isOwnPage } from '../ownPage';
import { notes, type Source, sources } from './samples';

export const LIBRARY_PATH = '/samples/library';
export const libraryKey = randomUUID();
const USER = 1;
const LARGEST_PAGE = 100;

/** The function says whether the request was one for it. */
export function serveLibrary(request: IncomingMessage, response: ServerResponse): boolean {
	// `request.url` holds just the path and the query, which `URL` can't read without a base. The
	// host in it has no effect.
	const { pathname, searchParams } = new URL(request.url ?? '/', 'http://localhost');
	// The slash keeps paths that merely begin with the same letters out. After false, nothing has
	// been written to the response, and the caller has to answer it.
	if (!pathname.startsWith(`${LIBRARY_PATH}/`)) return false;
	const isAllowed = isOwnPage(request) && request.headers['zotero-api-key'] === libraryKey;
	// False when the request isn't allowed, undefined when nothing is at the path: the first
	// becomes a 403, the second a 404. An empty list of items is still an answer, and a 200.
	const answer = isAllowed && answerFor(pathname.slice(LIBRARY_PATH.length), searchParams);
	if (!answer) {
		response.writeHead(isAllowed ? 404 : 403).end();
		return true;
	}
	// `Total-Results` counts what there is beyond this page too, so that a client knows when to
	// stop asking. An answer without a total is a single thing.
	response
		.writeHead(200, {
			'Content-Type': 'application/json',
			'Cache-Control': 'no-store',
			'Total-Results': String(answer.total ?? 1),
		})
		.end(JSON.stringify(answer.content));
	return true;
}

function answerFor(path: string, query: URLSearchParams): { content: unknown; total?: number } | undefined {
	if (path === '/keys/current') return { content: { userID: USER, username: 'sample' } };
	const items = itemsFor(path, query);
	if (!items) return undefined;
	// A start that is missing or no number becomes 0, such a limit 25. With start=50 and
	// limit=500, the limit is cut to 100, and of the 70 sources the last 20 are sent with a total
	// of 70.
	const start = Number(query.get('start')) || 0;
	const limit = Math.min(Number(query.get('limit')) || 25, LARGEST_PAGE);
	return { content: items.slice(start, start + limit), total: items.length };
}

/**
 * Undefined means that there is no such path, an empty list that nothing there fits.
 */
function itemsFor(path: string, query: URLSearchParams): object[] | undefined {
	const style = query.get('style') ?? 'apa';
	if (path === `/users/${USER}/items/top`) return sources.map((source) => describe(source, style));
	if (path !== `/users/${USER}/items`) return undefined;
	if (query.get('itemType') === 'note') {
		return notes.map(({ key, note }) => ({ key, data: { key, itemType: 'note', note } }));
	}
	// Without `itemKey` the set is empty and no source fits. What fits comes in the order of
	// `sources`, not of the keys asked for; unknown keys are passed over and repeated ones count
	// once.
	const keys = new Set(query.get('itemKey')?.split(','));
	return sources.filter(({ key }) => keys.has(key)).map((source) => describe(source, style));
}

function describe(source: Source, style: string): object {
	const { key, itemType, title, firstName, lastName, date } = source;
	const creators = [{ creatorType: 'author', firstName, lastName }];
	// The `!` holds as long as the map has an entry for 'apa'. `styles` is declared further down,
	// which works because this runs only once a request comes, after the module has loaded.
	const { citation, entry } = (styles.get(style) ?? styles.get('apa')!)(source);
	return {
		key,
		data: { key, itemType, title, creators, date },
		citation: `<span>${citation}</span>`,
		bib: `<div class="csl-bib-body"><div class="csl-entry">${entry}</div></div>`,
	};
}

type Style = (source: Source) => { citation: string; entry: string };

/**
 * Brings its own space and full stop, so that a source without a publisher leaves no gap: 'Walton'
 * becomes ' Walton.' and '' stays ''.
 */
const printer = ({ publisher }: Source) => (publisher ? ` ${publisher}.` : '');

/** By the names that the service has for them. Others come as the first. */
const styles = new Map<string, Style>([
	[
		'apa',
		(source) => ({
			citation: `(${source.lastName}, ${source.date})`,
			entry: `${source.lastName}, ${source.firstName[0]}. (${source.date}). <i>${source.title}</i>.${printer(source)}`,
		}),
	],
	[
		'chicago-author-date',
		(source) => ({
			citation: `(${source.lastName} ${source.date})`,
			entry: `${source.lastName}, ${source.firstName}. ${source.date}. <i>${source.title}</i>.${printer(source)}`,
		}),
	],
	[
		'modern-language-association',
		(source) => ({
			citation: `(${source.lastName})`,
			entry: `${source.lastName}, ${source.firstName}. <i>${source.title}</i>.${printer(source)} ${source.date}.`,
		}),
	],
	[
		'chicago-fullnote-bibliography',
		(source) => ({
			citation: `${source.firstName} ${source.lastName}, <i>${source.title}</i> (${source.date}).`,
			entry: `${source.lastName}, ${source.firstName}. <i>${source.title}</i>.${printer(source)} ${source.date}.`,
		}),
	],
]);
