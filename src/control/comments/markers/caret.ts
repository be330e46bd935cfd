/** Whoever goes into commented words has what is said of them before them. */

import type { SimpleRectangle } from '../../../geometry/SimpleRectangle';
import type { CommentSection } from '../CommentSection';

export const caret = {
	/** What others write pushes the caret without taking anybody anywhere. */
	followCaret(this: CommentSection, caret: SimpleRectangle, isOwnMove: boolean): void {
		const isSamePlace = this._caret?.equals(caret.toArray());
		this._caret = caret.clone();
		if (!isOwnMove || isSamePlace || this.cursorMovedByRemove) return;
		const { x1: x, y1: y } = caret;
		const roots = new Set<CommentSection['selectedComment']>();
		for (const { card, area } of this.placesInOrder().between(y, y + 1)) {
			// Also at the end of the last word.
			if (x >= area[0] && x <= area[0] + area[2] && this.isCardShown(card)) roots.add(this.getRoot(card));
		}
		if (this.selectedComment && roots.has(this.selectedComment)) return;
		const [root] = roots;
		if (root) this.select(root);
		else this.unselect();
	},
};
