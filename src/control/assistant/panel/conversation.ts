/** The panel itself: how it comes and goes, and what stands in the conversation. */

import { app } from '../../../core/app';
import { _ } from '../../../core/translate';
import type { AssistantTask } from '../../../protocol/assistant';
import { giveRoomBack, makeRoomFor } from '../../docks/takeTurns';
import type { AIChatMessage } from '../AIChatMessage';
import type { AIChatSidebar } from '../AIChatSidebar';
import { nothingSelectedHint } from '../requests/sending';

/** Milliseconds for which a small success is told. */
export const COPY_FEEDBACK_DURATION_MS = 1500;

export const conversation = {
	isVisible(this: AIChatSidebar): boolean {
		return this.screen.wrapper.classList.contains('visible');
	},

	/** People go on in its message box. */
	show(this: AIChatSidebar): void {
		const { map, screen } = this;
		if (!this.isVisible()) {
			map._docLayer.recalculateZoomOnResize();
			screen.wrapper.classList.add('visible');
			makeRoomFor(screen.wrapper);
			this.prepareDesigns();
		}
		screen.update();
		screen.focusInput();
	},

	/** The conversation stays, and so does what is on its way. */
	hide(this: AIChatSidebar): void {
		const { map, screen } = this;
		if (!this.isVisible()) return;
		map._docLayer.recalculateZoomOnResize();
		const hadFocus = screen.hasFocus();
		screen.wrapper.classList.remove('visible');
		giveRoomBack(screen.wrapper);
		if (hadFocus) this.backToDocument();
	},

	backToDocument(this: AIChatSidebar): void {
		this.map.fire('editorgotfocus');
		this.map.focus();
	},

	// --- Messages

	append(this: AIChatSidebar, message: AIChatMessage): void {
		this.messages.push(message);
		this.screen.append(message);
		this.screen.update();
	},

	/** Up to the last one, unless `end` is the first that stays. */
	removeMessages(this: AIChatSidebar, start: number, end = Number.POSITIVE_INFINITY): void {
		if (start < 0) return;
		const removed = this.messages.splice(start, end - start);
		if (removed.some(({ selectedText }) => selectedText)) this.lastSentSelectedText = '';
		this.screen.removeOld();
	},

	/** An answer that is still on its way belongs to nobody then. */
	clearConversation(this: AIChatSidebar): void {
		this.endRequest();
		this.messages = [];
		this.lastSentSelectedText = this.pendingFormulaContext = '';
		this.designTemplate = this.pendingTask = undefined;
		this.screen.text = '';
		this.screen.removeOld();
		if (this.screen.hasFocus()) this.screen.focusInput();
	},

	onDocumentGone(this: AIChatSidebar): void {
		if (!this.isVisible()) return;
		this.hide();
		this.voices.forgetForNow();
		this.tones.labelChip();
		this.clearConversation();
	},

	// --- One line above the box

	showHint(this: AIChatSidebar, text: string): void {
		this.hintText = text;
		this.screen.update();
	},

	/** A newer one is left alone. */
	showTransientHint(this: AIChatSidebar, text: string): void {
		this.showHint(text);
		const clear = () => this.hintText === text && this.showHint('');
		app.timerRegistry.setTimeout('assistanthint', clear, COPY_FEEDBACK_DURATION_MS);
	},

	// --- What buttons elsewhere begin

	/** Says what can be written into the box. */
	promptFor(this: AIChatSidebar, hint: string, task: AssistantTask): void {
		this.show();
		if (this.isProcessing) return;
		this.pendingTask = task;
		this.showHint(hint);
	},

	createSlides(this: AIChatSidebar): void {
		this.promptFor(
			_(
				'Describe the slides you want to create. For example: "A 5-slide overview of renewable energy" or "An introduction to our team".',
			),
			'slides',
		);
	},

	generateImage(this: AIChatSidebar): void {
		this.promptFor(
			_(
				'Describe the image you want to generate. For example: "A watercolour of a mountain lake at sunrise".',
			),
			'image',
		);
	},

	generateSpeakerNotes(this: AIChatSidebar): void {
		this.show();
		void this.sendMessage(_('Write speaker notes for the current slide.'));
	},

	/** The selection goes along even if the model has just read it. */
	runOnSelection(this: AIChatSidebar, prompt: string): void {
		this.show();
		if (!this.hasSelectionToSend()) {
			this.showHint(nothingSelectedHint());
			return;
		}
		this.lastSentSelectedText = '';
		void this.sendMessage(prompt, { needsSelection: true });
	},
};
