/** One message of the conversation, with what people can do with it. */

import { QFUtil } from '../../../app/QFUtil';
import { app } from '../../../core/app';
import { _ } from '../../../core/translate';
import { h } from '../../../dom/markup';
import type { AIChatMessage } from '../AIChatMessage';
import type { AIChatSidebar } from '../AIChatSidebar';
import { renderMarkdown } from '../document/markdown';
import { OutlineForm } from '../slides/OutlineForm';
import { markChoices } from './choiceLinks';
import { COPY_FEEDBACK_DURATION_MS } from './conversation';

/** Letters of a selection that are shown with its question. The model gets all of it, which may be a book. */
const MOST_CONTEXT = 20_000;

/**
 * The element is built once from the message. Later changes come through closeCard() and
 * offerChoices(); a change to the message itself does not show until the body is filled again.
 */
export class MessageView {
	readonly element: HTMLElement;
	private readonly body = (<div class="aichat-msg-text" />) as HTMLElement;
	private card?: HTMLElement;
	private outline?: OutlineForm;

	constructor(
		private readonly panel: AIChatSidebar,
		private readonly message: AIChatMessage,
	) {
		const { role, selectedText, isError, card } = message;
		// Only an approval can be marked as changing the document; the other kinds of card never
		// are.
		const modifies = card?.kind === 'approval' && card.modifies;
		this.element = (
			<article
				class={`aichat-msg aichat-msg-${role} ${isError ? 'aichat-msg-error' : ''} ${modifies ? 'aichat-msg-modify' : ''}`}
				aria-label={labelOf(message)}
			>
				{role === 'assistant' && !isError && this.mark()}
				{selectedText && <div class="aichat-context">{renderMarkdown(beginningOf(selectedText))}</div>}
				{this.body}
			</article>
		) as HTMLElement;
		this.fillBody();
		// At most one of the three is added. An undecided card goes first, then the retry of an
		// error, then the actions of a plain answer. A decided card, or a question without an
		// error, gets none.
		if (card && !card.decided) this.addCard();
		else if (isError) this.addRetry();
		else if (role === 'assistant' && !card) this.addActions();
	}

	/** Now it has a size. */
	attached(): void {
		// Only an outline has to know this; for other messages nothing happens.
		this.outline?.attached();
	}

	/** The mark of the assistant, by which people know whose words these are. */
	private mark(): HTMLElement {
		const image = (<img class="aichat-sparkle" alt="" />) as HTMLImageElement;
		QFUtil.setImage(image, 'lc_aichat_sparkle.svg', this.panel.map);
		return image;
	}

	/**
	 * Text of people and of errors is set as plain text, so "**a**" keeps its asterisks; answers
	 * are rendered as Markdown. A picture goes before any text.
	 */
	private fillBody(): void {
		const { role, content, displayContent, imageData, isError } = this.message;
		const text = displayContent || content;
		if (imageData) {
			const source = `data:image/png;base64,${imageData}`;
			this.body.replaceChildren(
				(<img class="aichat-generated-image" src={source} alt={_('AI generated image')} />) as HTMLElement,
			);
		} else if (role === 'user' || isError) this.body.textContent = text;
		else this.body.replaceChildren(renderMarkdown(text));
	}

	// --- Questions

	private addCard(): void {
		const { panel, message } = this;
		const { card } = message;
		// What is neither an outline nor a diagnosis is treated as an approval, so a new kind of
		// card needs a branch of its own here.
		if (card?.kind === 'outline') {
			this.outline = new OutlineForm(panel, message, card);
			this.card = this.outline.element;
		} else if (card?.kind === 'diagnosis') {
			// The first text is what the button shows, the second is its name for screen readers.
			this.card = buttons(
				[_('Send'), _('Send these cells'), () => panel.decideDiagnosis(message, true)],
				[
					_('Cancel'),
					// People call buttons by what they read on them.
					`${_('Cancel')}: ${_('Do not send these cells')}`,
					() => panel.decideDiagnosis(message, false),
				],
			);
		} else {
			this.card = buttons(
				[_('Approve'), _('Approve action'), () => panel.decideApproval(message, 'approve')],
				[_('Reject'), _('Reject action'), () => panel.decideApproval(message, 'reject')],
			);
		}
		this.element.append(this.card);
	}

	/**
	 * Filling the body again shows what the decision has changed in the message. It also drops any
	 * choice buttons that were put into the old body.
	 */
	closeCard(): void {
		this.card?.remove();
		this.fillBody();
	}

	/**
	 * Works on the body as it is drawn now, so it has to come after the last fillBody().
	 */
	offerChoices(choices: readonly { label: string }[]): void {
		markChoices(this.body, choices, (label) => this.panel.sendChoice(label));
	}

	// --- Answers

	private addRetry(): void {
		const retry = () => this.panel.retry(this.message);
		this.element.append(
			(
				<button type="button" class="ui-pushbutton aichat-retry" onClick={retry}>
					{_('Retry')}
				</button>
			) as HTMLElement,
		);
	}

	private addActions(): void {
		const { panel, message } = this;
		const { content, displayContent, imageData } = message;
		const actions = (<div class="aichat-actions" />) as HTMLElement;
		// Nobody has a use for a question in the document, nor for what the assistant says of its work.
		if (imageData || !(displayContent || /\?\s*$/.test(content))) {
			const insert = this.action('lc_aichat_insert.svg', _('Insert at cursor'), _('Insert'), () => {
				if (imageData) panel.insertImageAtCursor(imageData);
				else panel.insertAtCursor(content);
				// Inserting reports no result, so the check mark follows as soon as the call
				// returns.
				return true;
			});
			insert.classList.add('aichat-insert');
			actions.append(insert);
		}
		// Both ways of copying tell whether they worked; on false the icon stays as it is.
		const copy = () => (imageData ? panel.copyImage(imageData) : panel.copyText(content));
		actions.append(this.action('lc_copy.svg', _('Copy to clipboard'), '', copy));
		this.element.append(actions);
	}

	/** Shows for a moment that it has worked. */
	private action(
		icon: string,
		label: string,
		text: string,
		run: () => boolean | Promise<boolean>,
	): HTMLButtonElement {
		const image = (<img alt="" />) as HTMLImageElement;
		const show = (name: string) => QFUtil.setImage(image, name, this.panel.map);
		show(icon);
		// Kept for this one button. A second press clears the first timer, or that would take the
		// new check mark away too early.
		let timer: number | undefined;
		const press = async () => {
			if (!(await run())) return;
			show('lc_donemobile.svg');
			app.timerRegistry.clearTimeout(timer);
			timer = app.timerRegistry.setTimeout('assistantcopied', () => show(icon), COPY_FEEDBACK_DURATION_MS);
		};
		return (
			<button
				type="button"
				class="aichat-icon-button"
				aria-label={label}
				data-vexatip={label}
				onClick={() => void press()}
			>
				{image}
				{text}
			</button>
		) as HTMLButtonElement;
	}
}

/**
 * A text of 20,000 letters is shown whole; one of 20,001 loses its last letter and gets an
 * ellipsis.
 */
const beginningOf = (text: string) => (text.length > MOST_CONTEXT ? `${text.slice(0, MOST_CONTEXT)}…` : text);

type CardButton = [text: string, label: string, press: () => void];

function buttons(...list: CardButton[]): HTMLElement {
	return (
		<div class="aichat-approval-buttons">
			{list.map(([text, label, press]) => (
				<button type="button" class="ui-pushbutton" aria-label={label} onClick={press}>
					{text}
				</button>
			))}
		</div>
	) as HTMLElement;
}

/**
 * The order decides: a question is "Your message" whatever else it has, and an outline passes the
 * card check to be named as an answer. The label is set once, so a decided card keeps the name of
 * an action.
 */
function labelOf({ role, card, isError }: AIChatMessage): string {
	if (role === 'user') return _('Your message');
	if (card && card.kind !== 'outline') return _('Action requiring approval');
	return isError ? _('Error message') : _('AI response');
}
