/** The order of the cards, and which of them answer which. Every layout and every way through them follows it. */

import { app } from '../../../core/app';
import { Comment } from '../Comment';
import type { CommentSection } from '../CommentSection';
import { anchorOf, type CommentData, NEW, NO_PARENT } from './CommentData';

export const threads = {
	/** Takes the place of a card with the same id. */
	add(this: CommentSection, data: CommentData): Comment {
		if (this.getComment(data.id)) this.removeItem(data.id);
		const card = new Comment(data, this);
		app.sectionContainer.addSection(card);
		this.commentList.push(card);
		this.linkToParent(card);
		this.orderCommentList();
		if (data.id !== NEW && card.isAuthor()) this.select(card);
		this.map.fire('insertannotation');
		return card;
	},

	/** Replies that have lost their card start threads of their own. */
	removeItem(this: CommentSection, id: string): void {
		const card = this.getComment(id);
		if (card) {
			const siblings = this.getComment(card.data.parent)?.children;
			siblings?.splice(siblings.indexOf(card), 1);
			for (const reply of card.children) reply.data.parent = NO_PARENT;
			if (this.selectedComment === card) this.unselect();
			this.commentList.splice(this.commentList.indexOf(card), 1);
			this.cardsById.delete(id);
			app.sectionContainer.removeSection(card.name);
		}
		this.map.fire('deleteannotation');
	},

	getComment(this: CommentSection, id: string): Comment | undefined {
		return this.cardsById.get(id);
	},

	/** The first card of its thread. */
	getRoot(this: CommentSection, card: Comment): Comment {
		const parent = this.getComment(card.data.parent);
		return parent ? this.getRoot(parent) : card;
	},

	/** A card with all below it, each before its replies. */
	threadOf(this: CommentSection, card: Comment): Comment[] {
		return [card, ...card.children.flatMap((reply) => this.threadOf(reply))];
	},

	/** A reply waits as a thread of its own until its parent comes. */
	linkToParent(this: CommentSection, card: Comment): void {
		this.cardsById.set(card.data.id, card);
		const { parent } = card.data;
		if (parent !== NO_PARENT) {
			const above = this.getComment(parent);
			if (above) above.children.unshift(card);
			else {
				app.console.warn(`No parent comment ${parent} to attach comment ${card.data.id} to.`);
				card.awaitedParent = parent;
				card.data.parent = NO_PARENT;
			}
		}
		for (const reply of this.commentList) {
			if (reply.awaitedParent !== card.data.id) continue;
			reply.awaitedParent = undefined;
			reply.data.parent = card.data.id;
			card.children.push(reply);
		}
	},

	/** Threads by their places, from the top down. Elsewhere than in texts each card has its own. */
	orderCommentList(this: CommentSection): void {
		const places = new Map(this.commentList.map((card) => [card, anchorOf(card.data)]));
		const byPlace = this.commentList.toSorted((a, b) => {
			const [[ax, ay], [bx, by]] = [places.get(a)!, places.get(b)!];
			return Math.abs(ay) - Math.abs(by) || Math.abs(ax) - Math.abs(bx);
		});
		this.commentList = this.map.isText()
			? byPlace.filter((card) => card.isRootComment()).flatMap((root) => this.threadOf(root))
			: byPlace;
	},
};
