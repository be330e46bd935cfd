/** A proposed outline, as people change it. What they type is kept with the message. */

import { _ } from '../../../core/translate';
import { h } from '../../../dom/markup';
import type { AIChatMessage, DraftSlide, OutlineCard } from '../AIChatMessage';
import type { AIChatSidebar } from '../AIChatSidebar';
import { makeDesignPicker } from './designPicker';
import { draftOf } from './outlines';

/**
 * Only the first %1 is replaced, so each translated label carries its number once.
 */
const numbered = (text: string, number: number) => text.replace('%1', String(number));

/**
 * Ties one draft slide to the elements that show it, so renumbering, focusing and removal need no
 * search of the DOM.
 */
interface Row {
	slide: DraftSlide;
	element: HTMLElement;
	number: HTMLElement;
	title: HTMLInputElement;
	gist: HTMLTextAreaElement;
	remove: HTMLElement;
}

export class OutlineForm {
	readonly element: HTMLElement;
	/**
	 * Kept in the same order as card.slides: both grow at the end and lose the same slide in
	 * remove(). The visible numbers come from the position here.
	 */
	private rows: Row[] = [];
	private readonly list = (<ol class="aichat-outline-rows" />) as HTMLElement;
	private readonly approve: HTMLButtonElement;
	private readonly note = (
		<p class="aichat-outline-hint">{_('Give every added slide a title to approve.')}</p>
	) as HTMLElement;

	constructor(
		panel: AIChatSidebar,
		message: AIChatMessage,
		private readonly card: OutlineCard,
	) {
		this.approve = (
			<button
				type="button"
				class="ui-pushbutton aichat-approve-btn"
				onClick={() => panel.decideOutline(message, 'approve')}
			>
				{_('Approve')}
			</button>
		) as HTMLButtonElement;
		this.element = (
			<div class="aichat-outline-card">
				{card.offersDesigns && makeDesignPicker(panel, card)}
				{this.list}
				<button type="button" class="ui-pushbutton aichat-outline-add" onClick={() => this.add()}>
					<span aria-hidden="true">+ </span>
					{_('Add slide')}
				</button>
				<div class="aichat-approval-buttons">
					{this.approve}
					<button
						type="button"
						class="ui-pushbutton"
						aria-label={_('Reject outline')}
						onClick={() => panel.decideOutline(message, 'reject')}
					>
						{_('Reject')}
					</button>
				</div>
				{this.note}
			</div>
		) as HTMLElement;
		// These slides are on the card already, so addRow() only builds their rows; add() is what
		// puts a new slide on the card.
		for (const slide of card.slides) this.addRow(slide);
		this.number();
	}

	/** A description is as high as its lines. */
	attached(): void {
		// scrollHeight is 0 while an element is outside the document, so this has to run after the
		// form has been inserted.
		for (const { gist } of this.rows) grow(gist);
	}

	private add(): void {
		// Its proposed title is empty too, so there is nothing to fall back on and Approve stays
		// disabled until a title is typed.
		const slide = draftOf({ part: 'body', intent: 'bullets' });
		this.card.slides.push(slide);
		const { title } = this.addRow(slide);
		this.number();
		this.attached();
		title.focus();
	}

	private addRow(slide: DraftSlide): Row {
		const number = (<span class="aichat-outline-num" />) as HTMLElement;
		// The handler names row before it is declared below. That works because it runs on a
		// click, when addRow() has finished.
		const remove = (
			<button type="button" class="aichat-outline-delete" onClick={() => this.remove(row)}>
				×
			</button>
		) as HTMLElement;
		const title = (
			<input
				type="text"
				class="ui-edit-input"
				maxlength={200}
				placeholder={_('Slide title')}
				onInput={() => {
					// Edits go straight into the card's own slide object, which is where
					// decideOutline() reads them.
					slide.title = title.value;
					this.check();
				}}
			/>
		) as HTMLInputElement;
		title.value = slide.title;
		const gist = (
			<textarea
				class="ui-edit-input"
				rows={1}
				maxlength={300}
				placeholder={_('What this slide should cover')}
				onInput={() => {
					slide.gist = gist.value;
					grow(gist);
				}}
			/>
		) as HTMLTextAreaElement;
		gist.value = slide.gist;
		const element = (
			<li class="aichat-outline-row">
				<div class="aichat-outline-head">
					{number}
					<span class="aichat-outline-eyebrow">{`${slide.part} - ${slide.intent}`}</span>
					{remove}
				</div>
				{title}
				{gist}
			</li>
		) as HTMLElement;
		const row: Row = { slide, element, number, title, gist, remove };
		this.rows.push(row);
		this.list.append(element);
		return row;
	}

	/** Who works with the keyboard goes on with the next one. */
	private remove(row: Row): void {
		// Read before the splices, since the same index afterwards points at the row that
		// followed.
		const at = this.rows.indexOf(row);
		this.card.slides.splice(this.card.slides.indexOf(row.slide), 1);
		this.rows.splice(at, 1);
		row.element.remove();
		this.number();
		// With three rows, removing the second (at = 1) focuses the former third. Removing the
		// third (at = 2) finds nothing there and falls back to the new last row. An empty list
		// leaves the add button.
		const next = this.rows[at] ?? this.rows.at(-1);
		if (next) next.remove.focus();
		else this.element.querySelector<HTMLElement>('.aichat-outline-add')!.focus();
	}

	/**
	 * Runs after each change in the number of rows, and ends in check() because adding or removing
	 * a slide can also change whether approval is possible.
	 */
	private number(): void {
		for (const [i, { number, title, gist, remove }] of this.rows.entries()) {
			number.textContent = `${i + 1}.`;
			title.ariaLabel = numbered(_('Slide %1 title'), i + 1);
			gist.ariaLabel = numbered(_('Slide %1 description'), i + 1);
			remove.ariaLabel = numbered(_('Remove slide %1'), i + 1);
		}
		this.check();
	}

	private check(): void {
		const { slides } = this.card;
		// A cleared title counts as named while the proposal had one, matching the fallback in
		// decideOutline().
		const isUnnamed = slides.some(({ title, proposed }) => !title.trim() && !proposed.title.trim());
		// An empty outline disables approval as well, but without the hint, which speaks only of
		// missing titles.
		this.approve.disabled = !slides.length || isUnnamed;
		this.note.hidden = !isUnnamed;
	}
}

function grow(field: HTMLTextAreaElement): void {
	// scrollHeight is never less than the current height, so without this reset the field could
	// grow but not shrink when lines are deleted.
	field.style.height = 'auto';
	field.style.height = `${field.scrollHeight}px`;
}
