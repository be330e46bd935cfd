/** A comment with its answers, as one element of the column. It is made when it first comes near the view. */

import { _, _n } from '../../../core/translate';
import { h } from '../../../dom/markup';
import { CommentLayoutStatus } from '../../../protocol/comments';
import type { Comment } from '../Comment';
import { makeFace } from '../card/elements';
import { NO_PARENT } from '../records/CommentData';
import type { Standing } from './arrangement';

/** CSS pixels, of cards that nobody has seen yet. */
const HEAD = 62;
const LINE = 20;
const MOST_LINES = 4;
const LETTERS_IN_LINE = 32;

export class Thread implements Standing {
	/** CSS pixels from the top of the view's extent. */
	anchor = 0;
	/** Only its first author's face shows. */
	isFace = false;
	element?: HTMLElement;
	private shown: readonly Comment[] = [];
	private measured?: number;

	constructor(readonly root: Comment) {}

	get height(): number {
		if (this.isFace) return FACE_HEIGHT;
		return this.measured ?? this.shown.reduce((sum, card) => sum + usualHeight(card), 0);
	}

	/** True when it is news. */
	noteHeight(height: number): boolean {
		if (this.isFace || !height || height === this.measured) return false;
		this.measured = height;
		return true;
	}

	/** Those of its cards that show. */
	get cards(): readonly Comment[] {
		return this.shown;
	}

	set cards(cards: readonly Comment[]) {
		const isSame = cards.length === this.shown.length && cards.every((card, at) => card === this.shown[at]);
		this.shown = cards;
		if (this.element && !isSame) this.fill(this.element);
	}

	make(): HTMLElement {
		if (!this.element) {
			this.element = (
				<div class="annotation-thread">
					<button type="button" class="annotation-face" onClick={() => this.open()}>
						{makeFace(this.root)}
						<span class="annotation-badge" />
					</button>
				</div>
			);
			this.fill(this.element);
		}
		return this.element;
	}

	/** The cards that are there stay where they are: somebody may write in them. */
	private fill(element: HTMLElement): void {
		const shown = new Set(this.shown.map(({ container }) => container));
		for (const container of element.querySelectorAll<HTMLElement>(':scope > .vexa-annotation'))
			if (!shown.has(container)) container.remove();
		const [face] = element.children;
		let last = face;
		for (const container of shown) {
			if (last.nextElementSibling !== container) last.after(container);
			last = container;
		}
		this.updateBadge();
	}

	/** How many answers there are, or that somebody hasn't finished theirs. */
	updateBadge(): void {
		const face = this.element?.firstElementChild;
		if (!face) return;
		const answers = this.shown.filter(
			({ data }) =>
				data.parent !== NO_PARENT && !data.resolved && data.layoutStatus !== CommentLayoutStatus.DELETED,
		);
		const isOpen = this.shown.some(({ draft }) => draft);
		const count = _n('%n comment', '%n comments', this.shown.length);
		face.ariaLabel = `${this.root.data.author}: ${count}${isOpen ? `, ${_('not finished')}` : ''}`;
		// The style sheet writes it: the label says the same in words.
		const badge = face.lastElementChild as HTMLElement;
		badge.dataset.count = isOpen ? '!' : answers.length ? String(answers.length) : '';
	}

	private open(): void {
		const { list } = this.root;
		list.select(this.root);
		list.layout();
		this.shown[0].focus();
	}

	/** Somebody reads or writes in it. */
	get isBusy(): boolean {
		return this.shown.some((card) => card.draft) || Boolean(this.element?.contains(document.activeElement));
	}
}

/** CSS pixels. */
const FACE_HEIGHT = 32;

function usualHeight({ data }: Comment): number {
	return HEAD + LINE * Math.min(MOST_LINES, Math.ceil(data.text.length / LETTERS_IN_LINE));
}
