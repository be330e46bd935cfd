/** What comes back for the request that is on its way. What is for another one counts no more. */

import { app } from '../../../core/app';
import { _ } from '../../../core/translate';
import type { AssistantProgress, AssistantResult } from '../../../protocol/assistant';
import type { AIChatMessage } from '../AIChatMessage';
import type { AIChatSidebar } from '../AIChatSidebar';
import { timeoutErrorMessage, translateChatError, translateDisplay, translateProgress } from './answerTexts';

export const answers = {
	isCurrent(this: AIChatSidebar, { requestId }: { requestId: string }): boolean {
		// Between requests currentRequestId is empty, so without the first test a message with an
		// empty id would pass as current.
		const isCurrent = requestId !== '' && requestId === this.currentRequestId;
		if (!isCurrent) app.console.warn('Skipped what the assistant says to an old request:', requestId);
		return isCurrent;
	},

	onAIChatResult(this: AIChatSidebar, result: AssistantResult): void {
		if (!this.isCurrent(result)) return;
		// Has to be read before endRequest, which clears it. After a failure the sections are not
		// offered.
		const choices = result.success ? this.pendingChoices : undefined;
		// Comes before the answer is appended, so that the screen is drawn with the request
		// already over and its open cards closed.
		this.endRequest();
		const message = messageOf(result);
		this.append(message);
		if (choices) this.screen.offerChoices(message, choices.choices);
	},

	onAIChatProgress(this: AIChatSidebar, progress: AssistantProgress): void {
		if (!this.isCurrent(progress)) return;
		this.progressText = translateProgress(progress);
		this.startRequestTimeout();
		this.screen.update();
	},

	/** From now on nothing that is said to it counts, and its cards can't be decided any more. */
	endRequest(this: AIChatSidebar): void {
		app.timerRegistry.clearTimeout(this.requestTimer);
		// Kept before the field is emptied below, since the loop still needs it to find the cards
		// of this request.
		const { currentRequestId: requestId } = this;
		this.isProcessing = this.awaitingUserDecision = false;
		this.currentRequestId = this.progressText = '';
		// Dropping the preparation is what stops a message still being gathered: prepare finds its
		// symbol gone and never returns to its caller.
		this.pendingChoices = this.preparation = undefined;
		for (const message of this.messages) {
			const { card } = message;
			if (card && 'requestId' in card && card.requestId === requestId) this.closeCard(message);
		}
		// Clears the hint and redraws the screen, so it stands after all changes of state.
		this.showHint('');
	},

	/** Begins again with each sign of life. */
	startRequestTimeout(this: AIChatSidebar): void {
		app.timerRegistry.clearTimeout(this.requestTimer);
		const { currentRequestId: requestId } = this;
		// While a card waits for people the clock just starts over, so thinking about it can't
		// fail the request. Otherwise the failure takes the same way as an answer from the server,
		// including the check that the request is still the current one.
		const end = () => {
			if (this.awaitingUserDecision) this.startRequestTimeout();
			else this.onAIChatResult({ requestId, success: false, error: timeoutErrorMessage() });
		};
		this.requestTimer = app.timerRegistry.setTimeout('assistant', end, this.map.aiRequestTimeout * 1000);
	},

	/** The answer went with the connection. */
	onLineBack(this: AIChatSidebar): void {
		const { currentRequestId: requestId } = this;
		// The id is empty while a selection is still being fetched or a first-use question is
		// open, so neither is ended here.
		if (requestId) this.onAIChatResult({ requestId, success: false, errorCode: 'networkError' });
	},
};

/**
 * A failure comes first, then a picture, then text. For text, content is what later requests send
 * to the model, and displayContent, if set, is a wording for people.
 */
function messageOf(result: AssistantResult): AIChatMessage {
	if (!result.success) {
		const error = translateChatError(result, _('AI request failed'));
		return { role: 'assistant', content: `${_('Error: ')}${error}`, isError: true };
	}
	if (result.imageData) {
		return { role: 'assistant', content: _('Generated image'), imageData: result.imageData };
	}
	return { role: 'assistant', content: result.content ?? '', displayContent: translateDisplay(result) };
}
