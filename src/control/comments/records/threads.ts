/** The order of the cards, and which of them answer which. Every layout and every way through them follows it. */

import { app } from '../../../core/app';
import { Comment } from '../Comment';
import type { CommentSection } from '../CommentSection';
import type { CommentData } from './CommentData';

export interface CardOrder {
	cards: Comment[];
	/** By the card that they answer. */
	replies: Map<Comment | undefined, Comment[]>;
}

export const threads = {
	add(this: CommentSection, data: CommentData): Comment {
		const card = this.putCard(data);
		this.orderCommentList();
		this.map.fire('insertannotation');
		return card;
	},

	/** Makes a card. Whoever makes several orders them afterwards. */
	putCard(this: CommentSection, data: CommentData): Comment {
		const card = new Comment(data, this);
		this.cardsById.set(data.id, card);
		return card;
	},

	removeItem(this: CommentSection, id: string): void {
		const card = this.getComment(id);
		if (card) {
			this.takeCard(card);
			this.orderCommentList();
		}
		this.map.fire('deleteannotation');
	},

	takeCard(this: CommentSection, card: Comment): void {
		if (this.selectedComment === card) this.unselect();
		this.cardsById.delete(card.data.id);
		if (this.openCard === card) this.openCard = undefined;
		if (!card.draft) this.passFocusOn();
		card.removeElements();
	},

	rename(this: CommentSection, card: Comment, id: string): void {
		this.cardsById.delete(card.data.id);
		card.setData({ ...card.data, id });
		this.cardsById.set(id, card);
	},

	getComment(this: CommentSection, id: string): Comment | undefined {
		return this.cardsById.get(id);
	},

	/** None for a comment that answers nothing, and for a reply whose comment isn't there. */
	parentOf(this: CommentSection, card: Comment): Comment | undefined {
		return this.getComment(card.data.parent);
	},

	/** The first card of its thread. */
	getRoot(this: CommentSection, card: Comment): Comment {
		const parent = this.parentOf(card);
		return parent ? this.getRoot(parent) : card;
	},

	/** A card with all below it, each before its replies. */
	threadOf(this: CommentSection, card: Comment): Comment[] {
		return [card, ...card.children.flatMap((reply) => this.threadOf(reply))];
	},

	/** Forgets the order. Thousands may change at once, so it is worked out when somebody asks for it. */
	orderCommentList(this: CommentSection): void {
		this._order = undefined;
	},

	/**
	 * Threads by their places, from the top down, and in them the replies as they came. Elsewhere than in texts each card
	 * has its own place.
	 */
	inOrder(this: CommentSection): CardOrder {
		if (this._order) return this._order;
		const cards = [...this.cardsById.values()];
		const order = { cards, replies: Map.groupBy(cards, (card) => this.parentOf(card)) };
		this._order = order;
		const places = new Map(
			cards.map(({ data }) => {
				const [x, y] = data.cellRange ?? data.rectangles[0];
				const page = data.part && !this.map.isText() ? app.slidra.getIndexFromPart(data.part) : 0;
				return [data.id, [page, Math.abs(y), Math.abs(x)]];
			}),
		);
		cards.sort((a, b) => {
			const [first, second] = [places.get(a.data.id)!, places.get(b.data.id)!];
			return first[0] - second[0] || first[1] - second[1] || first[2] - second[2];
		});
		if (this.map.isText()) {
			order.cards = cards.filter((card) => card.isRootComment()).flatMap((root) => this.threadOf(root));
		}
		return order;
	},
};
