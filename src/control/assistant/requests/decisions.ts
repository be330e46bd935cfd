/** Cards that ask before something is read, sent or changed. Each decides itself alone, and only while its request lives. */

import { app } from '../../../core/app';
import { _ } from '../../../core/translate';
import {
	type AssistantApproval,
	type AssistantChoices,
	assistantDecision,
} from '../../../protocol/assistant';
import type { AIChatMessage } from '../AIChatMessage';
import type { AIChatSidebar } from '../AIChatSidebar';
import { describeTransform } from './describeTransform';

export const decisions = {
	onAIChatApproval(this: AIChatSidebar, approval: AssistantApproval): void {
		if (!this.isCurrent(approval)) return;
		const { requestId, toolName } = approval;
		// These two tools are marked as changing the document; for others the card is not marked
		// so.
		const modifies = toolName === 'transform_document_structure' || toolName === 'set_cell_formula';
		// Makes the request timeout begin again instead of failing while the card is open.
		this.awaitingUserDecision = true;
		this.append({
			role: 'assistant',
			content: questionOf(approval, this.modelName),
			card: { kind: 'approval', requestId, modifies },
		});
	},

	decideApproval(this: AIChatSidebar, message: AIChatMessage, action: 'approve' | 'reject'): void {
		const { card } = message;
		// A second press, or one after the request has ended, finds the card decided and sends no
		// second answer.
		if (card?.kind !== 'approval' || card.decided) return;
		this.awaitingUserDecision = false;
		this.closeCard(message);
		app.socket.sendMessage(assistantDecision.write({ requestId: card.requestId, action }));
		if (action === 'approve') {
			this.progressText = _('Applying changes...');
			// The time spent on the decision doesn't count: the server gets the full timeout for
			// the change. The request itself goes on after either answer, until its result
			// arrives.
			this.startRequestTimeout();
		} else this.showHint(_('Change rejected'));
		this.screen.update();
	},

	/** Only its text is left. */
	closeCard(this: AIChatSidebar, message: AIChatMessage): void {
		// Can be called repeatedly for one message: endRequest and withdrawDiagnosis go over all
		// messages and rely on decided cards being skipped here.
		if (!message.card || message.card.decided) return;
		message.card.decided = true;
		this.screen.refresh(message);
	},

	// --- Cells that nobody has selected

	/** Nothing of it has left the page so far. */
	decideDiagnosis(this: AIChatSidebar, message: AIChatMessage, sends: boolean): void {
		const { card } = message;
		// Also refused while another request is being prepared or answered; the card stays open
		// then.
		if (card?.kind !== 'diagnosis' || card.decided || this.isProcessing) return;
		this.closeCard(message);
		if (sends) {
			// Must be lifted before the dispatch, which gathers the messages for the model
			// straight away. The empty string says that nothing was typed that would have to go
			// back into the box.
			card.request.withheld = false;
			this.dispatchRequest('');
		} else this.showHint(_('Nothing was sent.'));
	},

	/** People have asked something else instead. */
	withdrawDiagnosis(this: AIChatSidebar): void {
		for (const message of this.messages) if (message.card?.kind === 'diagnosis') this.closeCard(message);
	},

	// --- Sections to choose from

	onAIChatChoices(this: AIChatSidebar, choices: AssistantChoices): void {
		const isList = Array.isArray(choices.choices) && choices.choices.length > 0;
		// Only kept for now. The sections are offered under the answer once onAIChatResult has a
		// successful one; an empty list or something that is no list is ignored.
		if (this.isCurrent(choices) && isList) this.pendingChoices = choices;
	},

	sendChoice(this: AIChatSidebar, label: string): void {
		// A choice is an ordinary new question, for example "Use section: Budget". As it is passed
		// as a prompt, text in the box stays there.
		void this.sendMessage(`${_('Use section: ')}${label}`);
	},
};

function questionOf({ toolName, summary, transformJson }: AssistantApproval, model: string): string {
	// The model's name goes in through a function, so that a $ in it has no special meaning.
	const naming = (text: string) => text.replace('%1', () => model);
	switch (toolName) {
		case 'extract_document_structure':
			// A summary takes the place of the sentence that names the model.
			if (summary) return `${summary}\n\n${_('Do you want to proceed?')}`;
			return naming(_('%1 wants to inspect your document. Do you want to proceed?'));
		// The summary is what came with the request, and describeTransform adds what is counted
		// from the commands. That gives undefined when there is nothing to tell, and the filter
		// then keeps an empty paragraph out.
		case 'transform_document_structure':
			return [
				naming(_('%1 wants to modify your document:')),
				summary || _('Modify document structure'),
				describeTransform(transformJson),
				_('Do you want to apply this change?'),
			]
				.filter(Boolean)
				.join('\n\n');
		case 'set_cell_formula':
			return [
				naming(_('%1 wants to set a formula in your spreadsheet:')),
				summary || _('Set cell formula'),
				_('Do you want to apply this change?'),
			].join('\n\n');
		default:
			return naming(_('%1 wants to perform an action. Do you want to proceed?'));
	}
}
