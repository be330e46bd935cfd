/** Texts in place of those of a model, by words in the question. They need nothing of the document but what is selected. */

import { setTimeout as sleep } from 'node:timers/promises';
import { AssistantError } from './Request';

/** The page says it, too. */
export const NOTHING_SELECTED = 'Select the content you want the assistant to work on first.';

export interface Question {
	/** The last one has the question, and the latest selection stands in one of them. */
	messages: readonly { content: string }[];
	/** What it is to do, if that isn't just the last message. */
	wish?: string;
	signal: AbortSignal;
	/** Each second, while people are to wait. */
	onWait?: () => void;
}

/** The first one whose word is in the question. */
const forTexts: [word: RegExp, answer: (selection: string) => string][] = [
	[/\bconcise\b/i, firstSentence],
	[/\bsummarize\b/i, (text) => `${firstSentence(text)} (${text.split(/\s+/).filter(Boolean).length} words)`],
	[/\bexpand\b/i, (text) => `${text} And there is more to say on it.`],
	[/\bgrammar\b/i, (text) => text.replace(/(?<=\S) {2,}/g, ' ')],
];

const answererFor = (wish: string) => forTexts.find(([word]) => word.test(wish))?.[1];

/** Whatever else it speaks of: "Summarize these slides" asks for none. */
export const isAboutText = (wish: string): boolean => answererFor(wish) !== undefined;

export async function answerPlainly({ messages, signal, onWait, ...question }: Question): Promise<string> {
	const asked = wishIn(messages.at(-1)?.content ?? '');
	const { wish = asked } = question;
	const answer = answererFor(wish);
	if (answer) {
		// What has been sent once isn't sent again.
		const selection = messages.map(({ content }) => selectionIn(content)).findLast(Boolean);
		return selection ? answer(selection) : NOTHING_SELECTED;
	}
	if (/\bfail\b/i.test(wish)) throw new AssistantError('apiRateLimited');
	if (/\bwait\b/i.test(wish)) {
		for (let second = 0; second < 20; second++) {
			onWait?.();
			await sleep(1000, undefined, { signal });
		}
		return 'Thank you for waiting.';
	}
	return `This is the stand-in for a model. You have asked: ${asked}`;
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
