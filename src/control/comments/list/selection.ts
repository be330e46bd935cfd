/** One thread is selected at a time: its cards stand out, and its words are marked. */

import type { Comment } from '../Comment';
import type { CommentSection } from '../CommentSection';

export const selection = {
	select(this: CommentSection, card: Comment): void {
		const root = this.getRoot(card);
		if (root === this.selectedComment) return;
		this.unselect();
		this.selectedComment = root;
		for (const each of this.threadOf(root)) each.container.classList.add('annotation-active');
		this.update();
	},

	unselect(this: CommentSection): void {
		const { selectedComment: root } = this;
		if (!root) return;
		this.selectedComment = undefined;
		for (const each of this.threadOf(root)) each.container.classList.remove('annotation-active');
		this.update();
	},
};
