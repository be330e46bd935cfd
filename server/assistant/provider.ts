/**
 * Asks a model elsewhere. The key is in the header of the request and nowhere else: what the provider says of a failure, or
 * what the connection does, may quote it, and so only codes of our own go on from here.
 */

import type { AssistantRequest } from '../../src/protocol/assistant';
import { log } from '../log';
import { AssistantError } from './Request';

export interface Provider {
	/** Below it is "/chat/completions". */
	address: string;
	model: string;
	key: string;
}

export interface ProviderMessage {
	role: 'system' | AssistantRequest['messages'][0]['role'];
	content: string;
}

/** What of the answer is read. */
export interface Completion {
	choices?: { message?: { content?: unknown }; finish_reason?: string }[];
}

/** Milliseconds. Pages give up then, too. */
const LONGEST_WAIT = 300_000;

const codes = new Map([
	[400, 'apiInvalidRequest'],
	[401, 'apiInvalidKey'],
	[402, 'apiQuotaExceeded'],
	[403, 'apiKeyPermissions'],
	[413, 'requestTooLarge'],
	[429, 'apiRateLimited'],
	[503, 'apiServiceUnavailable'],
]);

/** Gives the text of the answer. Aborting the signal ends the request. */
export async function askProvider(
	{ address, model, key }: Provider,
	messages: readonly ProviderMessage[],
	signal: AbortSignal,
): Promise<string> {
	const timeLimit = AbortSignal.timeout(LONGEST_WAIT);
	let status: number;
	let body: string;
	try {
		const response = await fetch(`${address.replace(/\/+$/, '')}/chat/completions`, {
			method: 'POST',
			headers: { 'Content-Type': 'application/json', Authorization: `Bearer ${key}` },
			body: JSON.stringify({ model, messages }),
			// Another address isn't to get the key, nor the document.
			redirect: 'manual',
			signal: AbortSignal.any([signal, timeLimit]),
		});
		status = response.status;
		body = await response.text();
	} catch {
		throw new AssistantError(timeLimit.aborted ? 'requestTimeout' : 'connectionFailed');
	}
	if (status !== 200) {
		log(`The provider of the assistant has answered with status ${status}`);
		const code = codes.get(status) ?? (status >= 500 ? 'apiServerError' : 'apiError');
		throw new AssistantError(code, String(status));
	}
	return readCompletion(body);
}

function readCompletion(body: string): string {
	let completion: Completion | null;
	try {
		completion = JSON.parse(body);
	} catch {
		throw new AssistantError('aiBadResponse');
	}
	const choice = Array.isArray(completion?.choices) ? completion.choices[0] : undefined;
	const content = choice?.message?.content;
	if (typeof content === 'string' && content.trim()) return content;
	if (!choice?.message || (content && typeof content !== 'string')) throw new AssistantError('aiBadResponse');
	throw new AssistantError(choice.finish_reason === 'length' ? 'outOfTokens' : 'emptyResponse');
}

/** From the variables of the process, which loses the key by this: nothing that it starts later gets it. */
export function takeProvider(variables: NodeJS.ProcessEnv): Provider | undefined {
	const { AI_URL: address, AI_MODEL: model, AI_KEY: key } = variables;
	delete variables.AI_KEY;
	if (!address && !model && !key) return undefined;
	if (!address || !model || !key) {
		throw new Error('AI_URL, AI_MODEL and AI_KEY belong together: set all three, or none.');
	}
	if (!URL.canParse(address) || !/^https?:$/.test(new URL(address).protocol)) {
		throw new Error('AI_URL has to be an address such as "https://provider.example/v1".');
	}
	if (!/^[\x21-\x7e]+$/.test(key))
		throw new Error('AI_KEY has a blank or another sign that keys never have.');
	return { address, model, key };
}
