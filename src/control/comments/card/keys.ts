/** Keys in a card: none of them reaches the document. */

import type { Comment } from '../Comment';

export const keys = {
	onCommentKeyDown(this: Comment, event: KeyboardEvent): void {
		event.stopPropagation();
		if (!this.draft) return;
		if (event.key === 'Escape') this.cancelEdit();
		else if (event.key === 'Enter' && event.ctrlKey) this.saveText();
	},
};
