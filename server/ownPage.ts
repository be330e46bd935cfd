/** Who may talk to this server: its own pages. */

import type { IncomingMessage } from 'node:http';
import { log } from './log';

/**
 * Pages of other sites could read and change the documents of whoever opens them, also a site whose own name
 * leads to this machine.
 */
export function isOwnPage({ headers: { origin, host = '' } }: IncomingMessage): boolean {
	const isLocal = /^(localhost|127\.0\.0\.1)(:\d+)?$/i.test(host);
	const own = isLocal && (!origin || (URL.canParse(origin) && new URL(origin).host === host));
	if (!own) log(`Refused a connection to ${host} from a page of ${origin}`);
	return own;
}
