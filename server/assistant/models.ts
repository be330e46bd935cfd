/** Which models a provider has, for who sets up their own. */

import { allowsHost } from './allowedHosts';

const LONGEST_WAIT = 15_000;

interface ModelList {
	status: number;
	/** JSON, or what the provider says of the failure. */
	content: string;
}

export async function fetchModels(address: string, key: string): Promise<ModelList> {
	if (!allowsHost(address)) return { status: 421, content: '' };
	try {
		const answer = await fetch(`${address.replace(/\/+$/, '')}/models`, {
			headers: { Authorization: `Bearer ${key}` },
			// Another address isn't to get the key.
			redirect: 'error',
			signal: AbortSignal.timeout(LONGEST_WAIT),
		});
		const text = await answer.text();
		// It may quote the key.
		if (!answer.ok)
			return {
				status: answer.status,
				content: text.includes('insufficient_quota') ? 'insufficient_quota' : '',
			};
		const { data } = JSON.parse(text) as { data?: { id?: unknown }[] };
		const models = Array.isArray(data) ? data.flatMap(({ id }) => (typeof id === 'string' ? [id] : [])) : [];
		return { status: 200, content: JSON.stringify({ models }) };
	} catch (error) {
		// What answers, but not with JSON, is no provider.
		return { status: error instanceof SyntaxError ? 404 : 503, content: '' };
	}
}
