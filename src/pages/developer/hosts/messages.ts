/** Window messages of the editor to the pages that frame it. */

import type { Envelope } from '../../../protocol/windowMessages/hostMessages';

/** Nothing for what strangers send, and for what is no message. */
export function readMessage({ origin, data }: MessageEvent): Envelope | undefined {
	if (origin !== location.origin) return undefined;
	try {
		return JSON.parse(data) || undefined;
	} catch {
		return undefined;
	}
}

/** For logs: whoever reads a nonce could add links in the editor's name. */
export function describeMessage(message: Envelope): string {
	return JSON.stringify(message, (name, value) => (name === 'Nonce' ? '' : value));
}

/** The editor is in the page's first frame, and comes from the same server. */
export function post(message: Envelope): void {
	window.frames[0].postMessage(JSON.stringify(message), location.origin);
}

interface MentionedPerson {
	username: string;
	profile: string;
}

/** Once the question has been dealt with. */
export function answerMention(list: MentionedPerson[]): void {
	const message = { MessageId: 'Action_Mention', SendTime: Date.now(), Values: { list } };
	setTimeout(() => post(message));
}
