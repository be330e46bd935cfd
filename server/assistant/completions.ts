/**
 * The stand-in as a provider: with `AI_URL` leading here and the key "test", requests take the road to a real one, and
 * nobody else is needed to try it.
 */

import type { IncomingMessage, ServerResponse } from 'node:http';
import { isOwnPage } from '../ownPage';
import { answerPlainly } from './plainAnswers';
import type { Completion, ProviderMessage } from './provider';
import { AssistantError } from './Request';

const PATH = '/browser/dist/ai/v1/chat/completions';
const MODELS = '/browser/dist/ai/v1/models';
const KEY = 'test';

/** The function says whether the request was one for it. */
export function serveCompletions(request: IncomingMessage, response: ServerResponse): boolean {
	const { pathname } = new URL(request.url ?? '/', 'http://localhost');
	if (pathname === MODELS) {
		const isKnown = request.headers.authorization === `Bearer ${KEY}`;
		response.writeHead(isKnown ? 200 : 401).end(JSON.stringify({ data: [{ id: 'stand-in' }] }));
		return true;
	}
	if (pathname !== PATH) return false;
	if (request.method !== 'POST' || !isOwnPage(request)) response.writeHead(403).end();
	else if (request.headers.authorization !== `Bearer ${KEY}`) response.writeHead(401).end();
	else void complete(request, response);
	return true;
}

async function complete(request: IncomingMessage, response: ServerResponse): Promise<void> {
	const left = new AbortController();
	response.once('close', () => left.abort());
	try {
		const chunks = await request.toArray();
		const { messages } = JSON.parse(Buffer.concat(chunks).toString()) as { messages: ProviderMessage[] };
		const content = await answerPlainly({ messages, signal: left.signal });
		const completion: Completion = { choices: [{ message: { content } }] };
		response.writeHead(200, { 'Content-Type': 'application/json' }).end(JSON.stringify(completion));
	} catch (error) {
		response.writeHead(error instanceof AssistantError ? 429 : 400).end();
	}
}
