/** The keyboard's way through the cards: those of the shown part, also where they are out of sight. */

import { CSections } from '../../../canvas/CSections';
import { app } from '../../../core/app';
import type { FocusRegion } from '../../../map/view/focusRing';
import type { Comment } from '../Comment';
import type { CommentSection } from '../CommentSection';
import type { CardStop } from '../card/keys';
import { anchorOf } from '../records/CommentData';

export const keys = {
	/** The cards that keys lead to: in a sheet only those beside a cell. */
	getNavigableComments(this: CommentSection): Comment[] {
		const cards = this.map._docLayer.isTavlo() ? this.cellCards.shown : this.commentList;
		return cards.filter((card) => !card.isLocal && this.isCardShown(card));
	},

	getAdjacentComment(this: CommentSection, card: Comment, direction: 1 | -1): Comment | undefined {
		const cards = this.getNavigableComments();
		const at = cards.indexOf(card);
		return at < 0 ? undefined : cards[at + direction];
	},

	/** The first card of a thread: from a reply back to that of its own. */
	getAdjacentThread(this: CommentSection, card: Comment, direction: 1 | -1): Comment | undefined {
		const cards = this.getNavigableComments();
		const rootAt = (index: number) => cards[index] && this.threads.rootOf(cards[index]);
		let at = cards.indexOf(card) + direction;
		while (cards[at] && rootAt(at) === rootAt(at - 1)) at += direction;
		return cards[at];
	},

	/** Leads to a card, which must have its place before it can take the focus. */
	focusComment(this: CommentSection, card: Comment, stop: CardStop): void {
		this.select(card);
		this.scrollCommentIntoView(card);
		card.focusTabStop(stop);
	},

	/** Leads who is at a card that goes to the next one, or else into the document. */
	passFocusOn(this: CommentSection): void {
		if (!document.activeElement?.closest('.vexa-annotation')) return;
		const { commentList: cards } = this;
		const at = cards.findIndex((card) => card.isMade && card.container.contains(document.activeElement));
		const isThere = (card: Comment) => this.threads.get(card.data.id) && this.isCardShown(card);
		if (at < 0 || isThere(cards[at])) return;
		(document.activeElement as HTMLElement).blur();
		const next = cards.slice(at).find(isThere) ?? cards.slice(0, at).findLast(isThere);
		if (next && !this.map._docLayer.isTavlo()) this.focusComment(next, 'body');
		else this.leaveCards();
	},

	/** Goes from the last card of a slide on to the next slide that has any, and back. */
	focusNextPart(this: CommentSection, direction: 1 | -1): void {
		if (!this.map._docLayer.isSlidra() || !this.goToPartWithComment(direction)) return;
		const next = this.getNavigableComments().at(direction === 1 ? 0 : -1);
		if (next) this.focusComment(next, 'body');
	},

	/** Leads to where people were among the comments, or beside the place in view. */
	focusCommentRegion(this: CommentSection): boolean {
		if (this.openCard) {
			this._leadTo(this.openCard);
			return true;
		}
		const cards = this.getNavigableComments();
		const top = app.activeDocument.activeLayout.viewedRectangle.y1;
		const card =
			[this.expandedComment, this.selectedComment].find((known) => known && cards.includes(known)) ??
			cards.find(({ data }) => anchorOf(data)[1] >= top) ??
			cards[0];
		if (!card) return this.scrollAnnotation?.focus() ?? false;
		this.focusComment(card, 'body');
		return true;
	},

	/** Leads to a card's first button, as the engine asks for it. */
	focusCommentButton(this: CommentSection, card: Comment): void {
		this.focusComment(card, 'first');
	},

	/** Leads back to the card that somebody writes in, which says how to go on. */
	navigateAndFocusComment(this: CommentSection, card: Comment): void {
		this._leadTo(card);
		card.showHint();
	},
};

const listNow = () => app.sectionContainer.getSectionWithName<CommentSection>(CSections.CommentList.name);

/** For F6. */
export const regionOfComments: FocusRegion = {
	available() {
		const list = listNow();
		if (!list || list.map._docLayer.isTavlo()) return false;
		return Boolean(list.openCard ?? list.scrollAnnotation ?? list.getNavigableComments()[0]);
	},
	hasFocus: () => document.activeElement?.closest('.vexa-annotation') != null,
	focus: () => listNow()?.focusCommentRegion() ?? false,
};
