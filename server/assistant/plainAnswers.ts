/** Texts in place of those of a model, by words in the question. They need nothing of the document but what is selected. */

import { setTimeout as sleep } from 'node:timers/promises';
import { AssistantError } from './Request';

export interface Question {
	/** With what was selected. */
	question: string;
	signal: AbortSignal;
	/** Each second, while people are to wait. */
	onWait?: () => void;
}

type Answerer = (selection: string, question: Question) => string | Promise<string>;

/** The first one whose word is in the question. */
const answerers: [word: RegExp, answer: Answerer][] = [
	[/\bconcise\b/i, firstSentence],
	[/\bsummarize\b/i, (text) => `${firstSentence(text)} (${text.split(/\s+/).filter(Boolean).length} words)`],
	[/\bexpand\b/i, (text) => `${text} And there is more to say on it.`],
	[/\bgrammar\b/i, (text) => text.replace(/(?<=\S) {2,}/g, ' ')],
	[/\bwait\b/i, waitLong],
	[
		/\bfail\b/i,
		() => {
			throw new AssistantError('apiRateLimited');
		},
	],
];

export async function answerPlainly(question: Question): Promise<string> {
	const wish = wishIn(question.question);
	const [, answer] = answerers.find(([word]) => word.test(wish)) ?? [];
	return answer
		? answer(selectionIn(question.question), question)
		: `This is the stand-in for a model. You have asked: ${wish}`;
}

/** What people have written themselves, without the selection and how the model is to read that. */
export function wishIn(question: string): string {
	return question
		.split('```]')
		.at(-1)!
		.replace(/^.*\[B2\]\(cell:\/\/B2\)\.$/m, '')
		.trim();
}

function selectionIn(question: string): string {
	return /```\n([\s\S]*)\n```\]/.exec(question)?.[1].trim() ?? '';
}

export function firstSentence(text: string): string {
	return /^[\s\S]*?[.!?](?=\s|$)/.exec(text)?.[0] ?? text;
}

async function waitLong(_selection: string, { signal, onWait }: Question): Promise<string> {
	for (let second = 0; second < 20; second++) {
		onWait?.();
		await sleep(1000, undefined, { signal });
	}
	return 'Thank you for waiting.';
}
