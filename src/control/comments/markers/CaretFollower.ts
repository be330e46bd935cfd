/** Whoever goes into commented words has what is said of them before them. */

import { app } from '../../../core/app';
import type { MapEvents } from '../../../map/events';
import type { CommentSection } from '../CommentSection';

export class CaretFollower {
	constructor(private readonly list: CommentSection) {}

	/** What others write pushes the caret without taking anybody anywhere. */
	follow({ isOwn, hasMoved }: MapEvents['caretreported']): void {
		const { list } = this;
		if (!isOwn || !hasMoved || list.cursorMovedByRemove) return;
		const { x1: x, y1: y } = app.file.textCursor.rectangle;
		const roots = new Set<CommentSection['selectedComment']>();
		for (const { card, area } of list.marks.places.between(y, y + 1)) {
			// Also at the end of the last word.
			const isAtCaret = x >= area[0] && x <= area[0] + area[2];
			// The card of a change says what stands in the text, and would cover what is being written there.
			const wouldCover = card.data.trackchange && list.cardLayout.isOverText;
			if (isAtCaret && !wouldCover && list.isCardShown(card)) roots.add(list.threads.rootOf(card));
		}
		if (list.selectedComment && roots.has(list.selectedComment)) return;
		const [root] = roots;
		if (root) list.select(root);
		else list.unselect();
	}
}
