/** What people ask the assistant. One request of a view is answered at a time. */

import {
	type AssistantRequest,
	assistantCancel,
	assistantDecision,
	assistantRequest,
	assistantResult,
} from '../../src/protocol/assistant';
import { log } from '../log';
import { on } from '../messages/handler';
import type { View } from '../View';
import { AssistantError, Request } from './Request';
import { answerFor } from './standIn';

/**
 * Keeps the latest request of each view and leads the messages of its page there: a question
 * starts a request, a cancel stops it, a decision is handed on to it. Whatever comes of a
 * question, answer() turns into a result with its id. The map is weak, so it doesn't keep a view
 * alive.
 */
const requests = new WeakMap<View, Request>();

export const assistant = [
	on(assistantRequest, (view, asked) => void answer(view, asked)),
	on(assistantCancel, (view, id) => {
		// A cancel may come in after the next question has replaced the request; comparing the ids
		// keeps it from stopping the new one.
		if (requests.get(view)?.id === id) requests.get(view)!.stop();
	}),
	on(assistantDecision, (view, decision) => {
		const request = requests.get(view);
		if (request?.id === decision.requestId) request.onDecision(decision);
	}),
];

/** Nobody would hear the answer. */
export function stopAssistant(view: View): void {
	requests.get(view)?.stop();
}

async function answer(view: View, asked: AssistantRequest): Promise<void> {
	// This has to come before the entry is overwritten: afterwards nothing here could reach the
	// earlier request.
	stopAssistant(view);
	const request = new Request(view, asked);
	requests.set(view, request);
	const { requestId } = asked;
	try {
		if (!asked.messages.length) throw new AssistantError('noMessages');
		const result = await answerFor(request);
		request.send(assistantResult.write({ requestId, success: true, ...result }));
	} catch (error) {
		const isKnown = error instanceof AssistantError;
		// Stopping makes what is awaited fail as well, so an unexpected error is logged only if
		// the request wasn't aborted.
		if (!isKnown && !request.signal.aborted) log(`The assistant failed: ${(error as Error).message}`);
		const { code, detail, text } = isKnown ? error : new AssistantError('noResponse');
		request.send(
			assistantResult.write({
				requestId,
				success: false,
				errorCode: code,
				error: request.say(text),
				errorArg: detail,
			}),
		);
	}
}
