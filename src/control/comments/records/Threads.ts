/** All cards in their order, and which of them answer which. Every layout and every way through them follows it. */

import { app } from '../../../core/app';
import type { Comment } from '../Comment';

interface CardOrder {
	cards: Comment[];
	/** By the card that they answer. */
	replies: Map<Comment | undefined, Comment[]>;
}

export class Threads {
	private readonly byId = new Map<string, Comment>();
	private known?: CardOrder;

	/** As they came. */
	get all(): Iterable<Comment> {
		return this.byId.values();
	}

	/** In the order in which they are laid out. */
	get cards(): readonly Comment[] {
		return this.order.cards;
	}

	get(id: string): Comment | undefined {
		return this.byId.get(id);
	}

	put(card: Comment): void {
		this.byId.set(card.data.id, card);
	}

	take(card: Comment): void {
		this.byId.delete(card.data.id);
	}

	rename(card: Comment, id: string): void {
		this.take(card);
		card.setData({ ...card.data, id });
		this.put(card);
	}

	/** Forgets the order. Thousands may change at once, so it is worked out when somebody asks for it. */
	reorder(): void {
		this.known = undefined;
	}

	/** None for a comment that answers nothing, and for a reply whose comment isn't there. */
	parentOf(card: Comment): Comment | undefined {
		return this.get(card.data.parent);
	}

	/** The first card of its thread. */
	rootOf(card: Comment): Comment {
		const parent = this.parentOf(card);
		return parent ? this.rootOf(parent) : card;
	}

	/** The replies to a card, in their order. */
	repliesTo(card: Comment): readonly Comment[] {
		return this.order.replies.get(card) ?? [];
	}

	/** A card with all below it, each before its replies. */
	threadOf(card: Comment): Comment[] {
		return [card, ...this.repliesTo(card).flatMap((reply) => this.threadOf(reply))];
	}

	/**
	 * Threads by their places, from the top down, and in them the replies as they came. Elsewhere than in texts each card
	 * has its own place.
	 */
	private get order(): CardOrder {
		if (this.known) return this.known;
		const cards = [...this.byId.values()];
		const order = { cards, replies: Map.groupBy(cards, (card) => this.parentOf(card)) };
		this.known = order;
		const isText = app.map.isText();
		const places = new Map(
			cards.map(({ data }) => {
				const [x, y] = data.cellRange ?? data.rectangles[0];
				const page = data.part && !isText ? app.slidra.getIndexFromPart(data.part) : 0;
				return [data.id, [page, Math.abs(y), Math.abs(x)]];
			}),
		);
		cards.sort((a, b) => {
			const [first, second] = [places.get(a.data.id)!, places.get(b.data.id)!];
			return first[0] - second[0] || first[1] - second[1] || first[2] - second[2];
		});
		if (isText) {
			order.cards = cards.filter((card) => !this.parentOf(card)).flatMap((root) => this.threadOf(root));
		}
		return order;
	}
}
