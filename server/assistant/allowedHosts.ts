/** Which providers the server calls for people: it reaches machines that they don't. */

import { chosenProvider } from './settings';

/** With their ports: those in `AI_HOSTS`, and the server itself, which has a stand-in. */
const hosts = new Set<string>();

export function allowHosts(...names: string[]): void {
	for (const name of names) hosts.add(name.toLowerCase());
}

export function allowsHost(address: string): boolean {
	if (!URL.canParse(address)) return false;
	const { protocol, host, username } = new URL(address);
	const provider = chosenProvider();
	const isKnown = hosts.has(host) || (provider !== undefined && new URL(provider.address).host === host);
	return /^https?:$/.test(protocol) && !username && isKnown;
}
