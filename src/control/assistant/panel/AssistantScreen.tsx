/**
 * What the panel shows. Its frame is made once and changed in place, and messages are added to those that there are: people
 * go on typing and reading whatever comes.
 */

import { QFUtil } from '../../../app/QFUtil';
import { _ } from '../../../core/translate';
import { h } from '../../../dom/markup';
import { TextSelections } from '../../../layer/TextSelections';
import { panes } from '../../../map/view/focusRing';
import { addDockFrame, regionOf } from '../../docks/dockFrame';
import { addColumn } from '../../docks/takeTurns';
import { Tooltip } from '../../tooltips/Tooltip';
import type { AIChatMessage } from '../AIChatMessage';
import type { AIChatSidebar } from '../AIChatSidebar';
import { followCellLinks } from '../document/cellLinks';
import { MAX_MESSAGE_LENGTH } from '../requests/sending';
import { makeGreeting, questionFor } from './greeting';
import { MessageView } from './MessageView';
import { hasMoreCards, promptCards } from './promptCards';
import { makeRating, type Rating } from './rating';
import './assistant.css';

/** Of the longest message, from where on people are told. */
const NEARLY = 0.9;

/** Messages. */
const GROUP_SIZE = 20;

/**
 * Draws the state that the panel holds and hands presses and keys back to it. The messages belong
 * to the panel; here there is one view for a message that has been appended, and update() brings
 * the rest in line.
 */
export class AssistantScreen {
	readonly wrapper = document.getElementById('aichat-dock-wrapper')!;
	/**
	 * Found by the message object itself, not by its content. A message that is replaced by a copy
	 * loses its view at the next removeOld().
	 */
	private readonly views = new Map<AIChatMessage, MessageView>();
	private showsAllCards = false;
	/**
	 * The state at the last update(), by which it sees that a request has begun or ended.
	 */
	private wasProcessing = false;

	private readonly log = (
		<div id="aichat-messages-area" role="log" aria-live="polite" aria-label={_('Chat messages')} />
	) as HTMLElement;
	private readonly progress = (<div id="aichat-loading-dots" role="status" />) as HTMLElement;
	private readonly hint = (<div id="aichat-hint" role="status" />) as HTMLElement;
	/** For what opens above the box. */
	readonly pickers = (<div id="aichat-pickers" />) as HTMLElement;
	private readonly context = (
		<div id="aichat-selection-context">✦ {_('Using selected text as context')}</div>
	) as HTMLElement;
	readonly input = (
		<textarea
			id="aichat-input"
			rows={1}
			placeholder={_('Ask AI, or type / for a saved prompt...')}
			aria-label={_('Message input')}
		/>
	) as HTMLTextAreaElement;
	/** For buttons below the box. */
	readonly chips = (<div id="aichat-input-chips" />) as HTMLElement;
	/**
	 * One button for two tasks. The press decides by isProcessing, the same state from which
	 * update() takes its icon and label.
	 */
	private readonly send = iconButton('aichat-send-btn', () => {
		if (this.panel.isProcessing) this.panel.stopRequest();
		else void this.panel.sendMessage();
	});
	private readonly clear = iconButton('aichat-clear-btn', () => this.panel.clearConversation());
	private readonly rating: Rating = makeRating();

	/**
	 * Needs the elements 'aichat-dock-wrapper' and 'aichat-panel' in the page already; without
	 * them this throws.
	 */
	constructor(private readonly panel: AIChatSidebar) {
		const { map } = panel;
		const content = (
			<div id="aichat-main">
				{this.log}
				{this.progress}
				{this.hint}
				{this.pickers}
				<div id="aichat-input-container">
					{this.context}
					{this.input}
					<div id="aichat-input-toolbar">
						{this.chips}
						{this.send}
					</div>
				</div>
				{this.rating.element}
			</div>
		) as HTMLElement;
		document.getElementById('aichat-panel')!.append(content);
		const heading = addDockFrame(map, this.wrapper, content, () => panel.hide());
		const sparkle = (<img class="aichat-sparkle" alt="" />) as HTMLImageElement;
		QFUtil.setImage(sparkle, 'lc_aichat_sparkle.svg', map);
		heading.replaceChildren(sparkle, _('AI Assistant'));
		heading.after(this.clear);
		this.dress(this.clear, 'lc_aichat_trash.svg', _('New conversation'));
		addColumn(this.wrapper, { close: () => panel.hide() });
		panes.push(regionOf(this.wrapper, content));
		Tooltip.attachToContents(content, map);
		followCellLinks(this.log, map);
		this.input.addEventListener('input', () => this.onInput());
		this.input.addEventListener('keydown', (event) => this.onKey(event));
		// So that it scrolls with the keyboard, too.
		this.log.tabIndex = 0;
		// There are no views yet, so this only draws the greeting if the conversation is empty,
		// and does the first update.
		this.removeOld();
	}

	private dress(button: HTMLElement, icon: string, label: string): void {
		// update() runs with each input, so an unchanged button is left alone. The label alone is
		// compared: a new icon under the same label would not show.
		if (button.dataset.vexatip === label) return;
		button.ariaLabel = button.dataset.vexatip = label;
		QFUtil.setImage(button.querySelector('img')!, icon, this.panel.map);
	}

	hasFocus(): boolean {
		return this.wrapper.contains(document.activeElement);
	}

	// --- The box

	get text(): string {
		return this.input.value;
	}

	/**
	 * Setting the value from code fires no input event, so the warning, the height and the buttons
	 * are brought up to date here.
	 */
	set text(text: string) {
		this.input.value = text;
		this.onInput();
	}

	/**
	 * The box is read-only during a request, so the focus goes to the button that can stop it.
	 */
	focusInput(): void {
		this.fitInput();
		(this.panel.isProcessing ? this.send : this.input).focus();
	}

	private onInput(): void {
		const { input, panel } = this;
		const warning = _('Approaching message length limit');
		// With a limit of 10,000, for example, the warning would come from 9,001 letters on.
		if (input.value.length > MAX_MESSAGE_LENGTH * NEARLY) panel.showHint(warning);
		else if (panel.hintText === warning) panel.showHint('');
		this.fitInput();
		this.update();
	}

	/** It grows with its lines, or with those of its hint, up to where its style has it scroll. */
	private fitInput(): void {
		const { input } = this;
		// The old height has to go first: scrollHeight is never less than the height of the
		// element, so the box could grow but not shrink.
		input.style.height = 'auto';
		// A box that is not displayed measures 0. It keeps 'auto' then, and focusInput() measures
		// again.
		if (input.scrollHeight) input.style.height = `${input.scrollHeight}px`;
	}

	/** What is open above the box has had the key already. */
	private onKey(event: KeyboardEvent): void {
		// While text is being composed, as in Japanese, Enter confirms the word and must not send
		// the message.
		if (event.defaultPrevented || event.isComposing) return;
		// Shift+Enter is left to the browser, which starts a new line.
		if (event.key !== 'Enter' || event.shiftKey) return;
		event.preventDefault();
		void this.panel.sendMessage();
	}

	// --- What changes around the messages

	update(): void {
		const { panel, send, input, progress, hint } = this;
		const { isProcessing, map } = panel;
		// While people have a question to decide, the request still runs, but it is they who are
		// waited for. A progress text goes before "Thinking..." in any case.
		const isThinking = isProcessing && !panel.awaitingUserDecision;
		progress.textContent = panel.progressText || (isThinking ? _('Thinking...') : '');
		hint.textContent = panel.hintText;
		this.context.hidden = !TextSelections.isActive();
		this.clear.disabled = !panel.messages.length;
		input.readOnly = isProcessing;
		for (const chip of this.chips.children) (chip as HTMLButtonElement).disabled = isProcessing;
		if (isProcessing) this.dress(send, 'lc_aichat_stop.svg', _('Stop generating'));
		else this.dress(send, 'lc_aichat_send.svg', _('Send message'));
		// During a request this is the stop button, which must work with an empty box too.
		// Otherwise blanks alone cannot be sent.
		send.disabled = !isProcessing && !input.value.trim();
		this.rating.update(map);
		this.log.classList.toggle('aichat-reading', !map.isEditMode());
		// Who writes in the document goes on there.
		if (this.wasProcessing !== isProcessing && this.hasFocus()) this.focusInput();
		this.wasProcessing = isProcessing;
	}

	// --- Messages

	append(message: AIChatMessage): void {
		// Before the first message the log holds the greeting and its cards, which make way now.
		if (!this.views.size) this.log.replaceChildren();
		const view = new MessageView(this.panel, message);
		this.views.set(message, view);
		// The view has to be in the page before it is told that it is attached, since it may need
		// its size.
		this.groupForNext().append(view.element);
		view.attached();
		// Runs in the next frame and again when a picture has loaded. Load events do not bubble,
		// so that listener has to capture.
		const showEnd = () => this.log.scrollTo({ top: this.log.scrollHeight, behavior: 'smooth' });
		// To ask for its height at once would lay the conversation out twice.
		requestAnimationFrame(showEnd);
		// Pictures have their height only then.
		view.element.addEventListener('load', showEnd, true);
	}

	/** The browser goes through all that stands in one element with each change there. */
	private groupForNext(): Element {
		// Messages 1 to 20 share a group; the 21st finds it full, marks it as past and opens the
		// next. After a removal the last group has room again and is filled up first.
		const last = this.log.lastElementChild;
		if (last && last.childElementCount < GROUP_SIZE) return last;
		last?.classList.add('aichat-past');
		const group = (<div class="aichat-group" />) as HTMLElement;
		this.log.append(group);
		return group;
	}

	/** A card has been decided. Who has pressed its button goes on. */
	refresh(message: AIChatMessage): void {
		// Asked before the card goes: when a focused button is removed, the browser drops the
		// focus, and afterwards nobody could tell that it was here.
		const hadFocus = this.hasFocus();
		this.views.get(message)?.closeCard();
		if (hadFocus && !this.hasFocus()) this.focusInput();
	}

	offerChoices(message: AIChatMessage, choices: readonly { label: string }[]): void {
		this.views.get(message)?.offerChoices(choices);
	}

	/** Who has pressed a button of what is gone now goes on in the box. */
	removeOld(): void {
		const { messages } = this.panel;
		const hadFocus = this.hasFocus();
		// A Map allows entries to be deleted while it is gone through, so no copy is needed.
		for (const [message, view] of this.views) {
			if (messages.includes(message)) continue;
			view.element.remove();
			this.views.delete(message);
		}
		if (!messages.length) this.drawBeginning();
		this.update();
		if (hadFocus && !this.hasFocus()) this.focusInput();
	}

	private drawBeginning(): void {
		const { panel, showsAllCards } = this;
		const { map } = panel;
		const cards = promptCards(panel, showsAllCards).map(({ id, text, icon, run }) => {
			const image = (<img alt="" />) as HTMLImageElement;
			QFUtil.setImage(image, icon, map);
			return (
				<li>
					<button type="button" id={id} class="aichat-chip" onClick={run}>
						{image}
						{text}
					</button>
				</li>
			);
		});
		// Redrawing replaces the button that was pressed, so the focus goes to its successor,
		// found by its id. The new drawing gets a new toggle with the opposite state.
		const toggle = () => {
			this.showsAllCards = !showsAllCards;
			this.drawBeginning();
			document.getElementById('aichat-see-more')?.focus();
		};
		this.log.replaceChildren(
			makeGreeting(map),
			(<p class="aichat-question">{questionFor(map)}</p>) as HTMLElement,
			(
				<ul id="aichat-chips">
					{cards}
					{hasMoreCards(panel) && (
						<li>
							<button type="button" id="aichat-see-more" class="ui-link" onClick={toggle}>
								{showsAllCards ? _('See less') : _('See more')}
							</button>
						</li>
					)}
				</ul>
			) as HTMLElement,
		);
	}
}

function iconButton(id: string, press: () => void): HTMLButtonElement {
	return (
		<button type="button" id={id} class="aichat-icon-button" onClick={press}>
			<img alt="" />
		</button>
	) as HTMLButtonElement;
}
