/** Cards come and go. */

import { Comment } from '../Comment';
import type { CommentSection } from '../CommentSection';
import type { CommentData } from '../records/CommentData';

export const cards = {
	add(this: CommentSection, data: CommentData): Comment {
		const card = this.putCard(data);
		this.threads.reorder();
		this.map.fire('insertannotation');
		return card;
	},

	/** Makes a card. Whoever makes several orders them afterwards. */
	putCard(this: CommentSection, data: CommentData): Comment {
		const card = new Comment(data, this);
		this.threads.put(card);
		return card;
	},

	removeItem(this: CommentSection, id: string): void {
		const card = this.threads.get(id);
		if (card) {
			this.takeCard(card);
			this.threads.reorder();
		}
		this.map.fire('deleteannotation');
	},

	/** Takes a card away, and leads on who was at it. The order still has its place then. */
	takeCard(this: CommentSection, card: Comment): void {
		if (this.selectedComment === card) this.unselect();
		if (this.expandedComment === card) this.expandedComment = undefined;
		this.threads.take(card);
		if (this.openCard === card) this.openCard = undefined;
		if (!card.draft) this.passFocusOn();
		card.removeElements();
	},
};
