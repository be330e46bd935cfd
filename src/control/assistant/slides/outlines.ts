/** Slides from a sentence: the assistant proposes them, people go over them, and only then they are made. */

import { app } from '../../../core/app';
import { _ } from '../../../core/translate';
import { type AssistantOutline, assistantDecision, type OutlineSlide } from '../../../protocol/assistant';
import type { AIChatMessage, DraftSlide } from '../AIChatMessage';
import type { AIChatSidebar } from '../AIChatSidebar';
import { askEngine } from '../document/askEngine';
import type { DesignTemplate } from './templates';

/**
 * Outline fields come from the engine, so anything that is not a string becomes an empty one and
 * later calls to trim() cannot fail.
 */
const text = (value: unknown) => (typeof value === 'string' ? value : '');

export function draftOf({ part, intent, title, gist }: Partial<OutlineSlide>): DraftSlide {
	// The strings are put in twice: on the slide itself, where the form changes them, and under
	// proposed, which stays as it was and serves as the fallback for emptied fields.
	const proposed = { title: text(title), gist: text(gist) };
	return { part: text(part), intent: text(intent), ...proposed, proposed };
}

export const outlines = {
	/** Whoever opens the assistant beside an empty presentation will probably want them. */
	prepareDesigns(this: AIChatSidebar): void {
		// Starts the request early. The promise is kept by fetchDesignTemplates(), so a picker
		// built later shares it instead of asking again.
		const { map } = this;
		if (map.getDocType() === 'presentation' && map.getNumberOfParts() <= 1) void this.fetchDesignTemplates();
	},

	/** Once. Without an answer there are none. */
	fetchDesignTemplates(this: AIChatSidebar): Promise<DesignTemplate[]> {
		// The promise itself is stored, so callers during a pending request share it. A failure is
		// stored as an empty list and not tried again. Entries without a name are dropped, because
		// the name is both the label and the value sent.
		this.templateCatalog ??= askEngine<{ templates?: DesignTemplate[] }>(
			this.map,
			'.vyx:GetDesignTemplates',
		).then(
			(values) => (Array.isArray(values?.templates) ? values.templates.filter(({ name }) => name) : []),
			() => [],
		);
		return this.templateCatalog;
	},

	onAIChatOutline(this: AIChatSidebar, outline: AssistantOutline): void {
		// An outline that does not belong to the current request is dropped before any state
		// changes.
		if (!this.isCurrent(outline)) return;
		const { requestId, title, slides } = outline;
		this.awaitingUserDecision = true;
		// Slides become drafts here, and anything but an array gives an empty outline. Designs are
		// offered only while the panel has no designTemplate yet.
		this.append({
			role: 'assistant',
			content: _(
				'Here is a proposed outline. Edit the titles or descriptions, remove slides you do not want, then approve to build the deck:',
			),
			card: {
				kind: 'outline',
				requestId,
				title: text(title),
				slides: Array.isArray(slides) ? slides.map(draftOf) : [],
				offersDesigns: this.designTemplate === undefined,
			},
		});
	},

	decideOutline(this: AIChatSidebar, message: AIChatMessage, action: 'approve' | 'reject'): void {
		const { card } = message;
		// Narrows the card to an outline, and keeps a card that is already decided from sending a
		// second answer.
		if (card?.kind !== 'outline' || card.decided) return;
		const { requestId, title, design } = card;
		// Emptied fields return to the proposal: a title of two spaces with a proposed "Intro" is
		// sent as "Intro". The proposed copy itself is left out of what is sent.
		const slides = card.slides.map(({ part, intent, proposed, ...edited }) => ({
			part,
			intent,
			gist: edited.gist.trim() || proposed.gist,
			title: edited.title.trim() || proposed.title,
		}));
		this.awaitingUserDecision = false;
		if (action === 'approve') {
			// Without a pick on this card an earlier template stays in place, and the message
			// below then names no designTemplate.
			this.designTemplate = design ?? this.designTemplate;
			const decision = { requestId, action, outline: { title, slides } };
			app.socket.sendMessage(
				assistantDecision.write(design ? { ...decision, designTemplate: design } : decision),
			);
			// Only approval leads to more work by the engine, so only this branch shows progress
			// and starts the timeout.
			this.progressText = _('Building slides...');
			this.startRequestTimeout();
			const told = _('Outline approved - building %1 slides.');
			message.content = told.replace('%1', () => String(slides.length));
		} else {
			app.socket.sendMessage(assistantDecision.write({ requestId, action }));
			message.content = _('Outline rejected.');
		}
		this.closeCard(message);
		this.screen.update();
	},
};
