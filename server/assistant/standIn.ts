/** Answers without a model, by words in the question: enough to try all that people can do with the assistant. */

import { setTimeout as sleep } from 'node:timers/promises';
import { type Answer, AssistantError, type Request } from './Request';

type Answerer = (request: Request) => Answer | Promise<Answer>;

/** The first one whose word is in the question. */
const answerers: [word: RegExp, answer: Answerer][] = [
	[/\bconcise\b/i, (request) => ({ content: firstSentence(selectionOf(request)) })],
	[
		/\bsummarize\b/i,
		(request) => {
			const text = selectionOf(request);
			return { content: `${firstSentence(text)} (${text.split(/\s+/).length} words)` };
		},
	],
	[/\bexpand\b/i, (request) => ({ content: `${selectionOf(request)} And there is more to say on it.` })],
	[/\bgrammar\b/i, (request) => ({ content: selectionOf(request).replace(/ {2,}/g, ' ') })],
	[/\bwait\b/i, waitLong],
	[
		/\bfail\b/i,
		() => {
			throw new AssistantError('apiRateLimited');
		},
	],
];

export async function answerOffline(request: Request): Promise<Answer> {
	const { question } = request;
	const wish = question.split('```]').at(-1)!.trim();
	const found = answerers.find(([word]) => word.test(wish));
	if (found) return found[1](request);
	return { content: `This is the stand-in for a model. You have asked: ${wish}` };
}

function selectionOf({ question }: Request): string {
	return /```\n([\s\S]*)\n```\]/.exec(question)?.[1].trim() ?? '';
}

function firstSentence(text: string): string {
	return /^[\s\S]*?[.!?](?=\s|$)/.exec(text)?.[0] ?? text;
}

async function waitLong(request: Request): Promise<Answer> {
	for (let second = 0; second < 20; second++) {
		request.progress('working');
		await sleep(1000, undefined, { signal: request.signal });
	}
	return { content: 'Thank you for waiting.' };
}
