/** Turns what people ask into a request. */

import { app } from '../../../core/app';
import { _ } from '../../../core/translate';
import { TextSelections } from '../../../layer/TextSelections';
import { type AssistantTask, assistantCancel, assistantRequest } from '../../../protocol/assistant';
import type { AIChatMessage } from '../AIChatMessage';
import { isForModel } from '../AIChatMessage';
import type { AIChatSidebar } from '../AIChatSidebar';
import { cellReferenceInstructions } from '../document/formulaTexts';
import { AIFirstUseNotice } from '../firstUse/AIFirstUseNotice';

const MAX_API_MESSAGES = 50;
export const MAX_MESSAGE_LENGTH = 100_000;
const SELECTION_FETCH_TIMEOUT_MS = 5000;

export const complexSelectionHint = () =>
	_('The selection contains images or other non-text content that cannot be sent as context.');

export const nothingSelectedHint = () => _('Select the content you want the assistant to work on first.');

interface Wishes {
	/** Without one the prompt makes no sense. */
	needsSelection?: boolean;
	task?: AssistantTask;
}

export const sending = {
	isRequestInProgress(this: AIChatSidebar): boolean {
		return this.isProcessing;
	},

	/** What stands in the box; or a prompt, which leaves the box as it is. */
	async sendMessage(
		this: AIChatSidebar,
		prompt?: string,
		{ needsSelection = false, task }: Wishes = {},
	): Promise<void> {
		const { screen } = this;
		const typed = prompt === undefined ? screen.text : '';
		const text = (prompt ?? typed).trim();
		if (!text || this.isProcessing) return;
		if (text.length > MAX_MESSAGE_LENGTH) {
			this.showHint(_('Message is too long. Please shorten it and try again.'));
			return;
		}
		this.withdrawDiagnosis();
		const message = await this.prepare(() => this.buildUserMessage(text, needsSelection));
		if (!message) {
			this.isProcessing = false;
			screen.update();
			return;
		}
		if (message.selectedText) this.lastSentSelectedText = message.selectedText;
		message.task = task ?? (prompt === undefined ? this.pendingTask : undefined);
		this.pendingTask = undefined;
		this.pendingFormulaContext = '';
		if (typed) screen.text = '';
		this.append(message);
		this.dispatchRequest(typed);
	},

	/**
	 * Nothing else can be asked until it is there. Once people have pressed Stop, or begun a new conversation, whoever waits
	 * for it never goes on.
	 */
	async prepare<Found>(this: AIChatSidebar, gather: () => Promise<Found>): Promise<Found> {
		const preparation = Symbol();
		this.preparation = preparation;
		this.isProcessing = true;
		this.showHint('');
		try {
			return await gather();
		} finally {
			if (this.preparation !== preparation) await new Promise(() => {});
		}
	},

	/** Nothing when the selection can't be sent, or has no text where that is needed. */
	async buildUserMessage(
		this: AIChatSidebar,
		text: string,
		needsSelection: boolean,
	): Promise<AIChatMessage | undefined> {
		const message: AIChatMessage = { role: 'user', content: text, displayContent: text };
		let selected = '';
		if (this.hasSelectionToSend()) {
			try {
				selected = await this.fetchSelectedMarkdown();
				if (!selected.trim() && needsSelection) {
					this.showHint(nothingSelectedHint());
					return undefined;
				}
			} catch (error) {
				if (this.map._clip._selectionType === 'complex') {
					this.showHint(complexSelectionHint());
					return undefined;
				}
				app.console.warn('The assistant is asked without the selection:', error);
			}
		}
		if (selected && selected !== this.lastSentSelectedText) {
			const instructions =
				this.map.getDocType() === 'spreadsheet' ? `${cellReferenceInstructions()}\n\n` : '';
			message.content = `${asContext(selected)}${instructions}${text}`;
			message.selectedText = selected;
		} else message.content = `${this.pendingFormulaContext}${text}`;
		return message;
	},

	/** The cell of the cursor counts, too, where it has a formula; and so do objects on slides, which may have text. */
	hasSelectionToSend(this: AIChatSidebar): boolean {
		if (TextSelections.isActive()) return true;
		switch (this.map.getDocType()) {
			case 'spreadsheet':
				return /^\{?=/.test((this.map._docLayer as { _lastFormula?: string })._lastFormula ?? '');
			case 'presentation':
			case 'drawing':
				return app.definitions.graphicSelection.hasActiveSelection();
			default:
				return false;
		}
	},

	fetchSelectedMarkdown(this: AIChatSidebar): Promise<string> {
		const isSheet = this.map.getDocType() === 'spreadsheet';
		const format = isSheet ? 'application/x-quenfield-markdown-annotated' : 'text/markdown;charset=utf-8';
		const tooLate = new Promise<never>((_resolve, reject) => {
			const fail = () => reject(new Error(_('Selection fetch timeout')));
			app.timerRegistry.setTimeout('assistantselection', fail, SELECTION_FETCH_TIMEOUT_MS);
		});
		return Promise.race([this.map._clip.getSelectedText(format), tooLate]);
	},

	/** What was typed comes back into the box if it isn't sent after all. */
	dispatchRequest(this: AIChatSidebar, typed: string): void {
		this.isProcessing = true;
		if (AIFirstUseNotice.isDue()) {
			AIFirstUseNotice.ask(
				() => this.dispatchRequest(''),
				() => this.abandonRequest(typed),
			);
			return;
		}
		const requestId = `aichat-${Date.now().toString(36)}-${Math.random().toString(36).slice(2, 8)}`;
		this.currentRequestId = requestId;
		const { designTemplate } = this;
		const asked = this.messages.filter(isForModel).slice(-MAX_API_MESSAGES);
		const task = asked.at(-1)?.task;
		app.socket.sendMessage(
			assistantRequest.write({
				messages: asked.map(({ role, content }) => ({ role, content })),
				requestId,
				docType: this.map.getDocType()!,
				...this.voices.asked,
				...(designTemplate && { designTemplate }),
				...(task && { task }),
			}),
		);
		this.startRequestTimeout();
		this.screen.update();
	},

	/** The question stays, for who wants to ask it again. */
	stopRequest(this: AIChatSidebar): void {
		if (this.currentRequestId) app.socket.sendMessage(assistantCancel.write(this.currentRequestId));
		this.endRequest();
	},

	/** Takes a question back that didn't get as far as the server, and puts what was typed into the box again. */
	abandonRequest(this: AIChatSidebar, typed: string): void {
		this.endRequest();
		this.removeMessages(this.messages.findLastIndex(({ role }) => role === 'user'));
		if (typed) this.screen.text = typed;
	},

	/** Asks what has failed once more, with the selection as it is now. What was said since then stays. */
	retry(this: AIChatSidebar, failed: AIChatMessage): void {
		const failedAt = this.messages.indexOf(failed);
		const askedAt = this.messages.slice(0, failedAt).findLastIndex(({ role }) => role === 'user');
		if (askedAt < 0 || this.isProcessing) return;
		const { displayContent, content, task } = this.messages[askedAt];
		const question = displayContent ?? content;
		this.removeMessages(askedAt, failedAt + 1);
		// What can't be sent is in the box then; but not in the place of what somebody is writing there.
		const isBoxFree = !this.screen.text;
		if (isBoxFree) this.screen.text = question;
		void this.sendMessage(isBoxFree ? undefined : question, { task });
	},
};

/** How the model is told of what is selected. */
export function asContext(markdown: string): string {
	return `[Selected text from document:\n\`\`\`\n${markdown}\n\`\`\`]\n\n`;
}
