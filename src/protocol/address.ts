/** The address under which a page reaches its document on the server. */

export const SOCKET_PATH = '/vexa/ws';

export interface SocketTarget {
	/** Scheme, host and path prefix: "ws://localhost:9980". */
	server: string;
	/** The document's address in the host's storage. */
	document: string;
	/** The access token and what else opens the document, by parameter name. */
	parameters: Record<string, string>;
}

export function writeSocketAddress({ server, document, parameters }: SocketTarget): string {
	const query = Object.entries({ WOPISrc: document, ...parameters });
	return `${server}${SOCKET_PATH}?${query.map((pair) => pair.map(encodeURIComponent).join('=')).join('&')}`;
}
