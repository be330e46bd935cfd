/** A request to the assistant while it is answered. It can ask people back, and ends when they stop it. */

import {
	type AssistantDecision,
	type AssistantRequest,
	type AssistantResult,
	assistantApproval,
	assistantOutline,
	assistantProgress,
	type OutlineSlide,
} from '../../src/protocol/assistant';
import { failures } from '../scripts/failures';
import { Translator } from '../translation/Translator';
import type { View } from '../View';

/** Without the request and its success, which it has when it is given. */
export type Answer = Omit<AssistantResult, 'requestId' | 'success'>;

/** Has a code that the page has words for, or else says it in English. */
export class AssistantError extends Error {
	constructor(
		readonly code: string,
		readonly detail = '',
		readonly text = code,
	) {
		super(`${code} ${detail}`.trim());
	}
}

/** What people hear who have said no. */
export const REJECTED = 'Change rejected';

export class Request {
	private readonly ended = new AbortController();
	private decide?: (decision: AssistantDecision) => void;

	constructor(
		readonly view: View,
		readonly asked: AssistantRequest,
	) {}

	/** Aborted when people stop it. */
	get signal(): AbortSignal {
		return this.ended.signal;
	}

	get id(): string {
		return this.asked.requestId;
	}

	/** What it is about: the last message, with what was selected. */
	get question(): string {
		return this.asked.messages.at(-1)?.content ?? '';
	}

	stop(): void {
		this.ended.abort();
	}

	/** In the language of the page, as far as it has the text. */
	say(text: string): string {
		return Translator.say(this.view.language, text);
	}

	/** Nothing is asked of people who couldn't have it. */
	checkRight(): void {
		const { history, isReadOnly } = this.view;
		if (history.mayWrite && !isReadOnly) return;
		throw new AssistantError('documentReadOnly', '', failures.readOnly);
	}

	progress(statusKey: string, ...statusArgs: number[]): void {
		this.send(assistantProgress.write({ requestId: this.id, statusKey, statusArgs }));
	}

	/** Whether people agree to it. */
	async approve(toolName: string, summary: string, transformJson?: string): Promise<boolean> {
		this.send(assistantApproval.write({ requestId: this.id, toolName, summary, transformJson }));
		return (await this.decision()).action === 'approve';
	}

	async outline(title: string, slides: OutlineSlide[]): Promise<AssistantDecision> {
		this.send(assistantOutline.write({ requestId: this.id, title, slides }));
		return this.decision();
	}

	private decision(): Promise<AssistantDecision> {
		return new Promise((resolve) => {
			this.decide = resolve;
		});
	}

	onDecision(decision: AssistantDecision): void {
		this.decide?.(decision);
		this.decide = undefined;
	}

	send(line: string): void {
		if (!this.signal.aborted) this.view.client.send(line);
	}
}
