/**
 * What becomes of a message when the line drops on its way. The server counts what a page tells it. When the page
 * comes back, the status says how much has arrived, and the page sends the rest again: nothing is lost or doubled.
 * So it goes with every message whose form says nothing else.
 */

import { leadingWord } from './forms';

export type Importance =
	/** Changes something, as most messages do. People are told when it may be missing. */
	| 'work'
	/** Only moves about in the document, or changes how it is seen. */
	| 'view'
	/** Says what the page has taken in: the user has done nothing. What they do next is meant by it. */
	| 'receipt'
	/** Asks something on behalf of the user, who asks again when no answer comes. */
	| 'question'
	/** Asks for what the page shows, whatever the user does, and anew in each session. */
	| 'request';

/** By their first word. */
export const exceptions = new Map<string, Importance | ((line: string) => Importance)>();

/** Wraps the form of a client's message, or a message that is always the same, where that is declared. */
export function sentAs<Message extends string | { prefix: string }>(
	importance: Importance | ((line: string) => Importance),
	message: Message,
): Message {
	exceptions.set(leadingWord(typeof message === 'string' ? message : message.prefix), importance);
	return message;
}

/** Both ends ask this, and so count the same. Questions and requests aren't sent again. */
export function isCounted(line: string): boolean {
	return ['work', 'view', 'receipt'].includes(importanceOf(line));
}

export function importanceOf(line: string): Importance {
	const importance = exceptions.get(leadingWord(line)) ?? 'work';
	return typeof importance === 'string' ? importance : importance(line);
}

// Lines for the server's log
sentAs('request', 'DEBUG');
sentAs('request', 'ERROR');
