/** The addresses under which a page reaches its document on the server. */

import { unescapeToken } from './forms';

export const SOCKET_PATH = '/vexa/ws';

export interface SocketTarget {
	/** Scheme, host and path prefix: "ws://localhost:9980". */
	server: string;
	/** The document's address in the host's storage. */
	document: string;
	/** The access token and what else opens the document, by parameter name. */
	parameters: Record<string, string>;
	/** By which a controller finds the server that has the document. */
	route?: string;
}

export function writeSocketAddress({ server, document, parameters, route }: SocketTarget): string {
	return `${server}${SOCKET_PATH}?${writeQuery({ WOPISrc: document, ...parameters, ...(route && { RouteToken: route }) })}`;
}

export function writeQuery(parameters: Record<string, string>): string {
	return Object.entries(parameters)
		.map((pair) => pair.map(encodeURIComponent).join('='))
		.join('&');
}

/** Files go into a document and come out of it at "/vexa/", the escaped document, and one of these. */
export const INSERT_PATH = '/insertfile';
export const DOWNLOAD_PATH = '/download/';

export interface FileTarget {
	document: string;
	/** Which of the document's files is wanted; nothing for one that is to go in. */
	download?: string;
}

/** Nothing for an address of another kind. */
export function readFileAddress(path: string): FileTarget | undefined {
	const [, document, id] = /^\/vexa\/([^/]+)(?:\/insertfile|\/download\/([^/]+))$/.exec(path) ?? [];
	if (document) return { document: unescapeToken(document), download: id && unescapeToken(id) };
}
