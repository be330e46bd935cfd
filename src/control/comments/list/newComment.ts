/** A comment on what is selected: its card opens beside it, and the server hears of it when it is saved. */

import { app } from '../../../core/app';
import { SimpleRectangle } from '../../../geometry/SimpleRectangle';
import { Comment } from '../Comment';
import type { CommentSection } from '../CommentSection';
import { type CommentData, NEW, NO_PARENT } from '../records/CommentData';

export const newComment = {
	insertComment(this: CommentSection, threaded = false): void {
		const open = Comment.isAnyEdit();
		if (open) {
			this.modify(open);
			return;
		}
		if (!app.isCommentEditingAllowed()) return;
		if (!this.show) this.setView(true);
		this.modify(this.add({ ...this._recordHere(), threaded }));
	},

	_recordHere(this: CommentSection): CommentData {
		const { map } = this;
		const layer = map._docLayer;
		const { x: column, y: row } = app.tavlo.cellCursor.address;
		return {
			id: NEW,
			parent: NO_PARENT,
			author: map.getViewName(layer._viewId ?? -1) ?? '',
			dateTime: new Date().toISOString(),
			text: '',
			html: '',
			resolved: false,
			threaded: false,
			trackchange: false,
			hasArea: false,
			part: layer.isTavlo() ? undefined : layer.getSelectedPart(),
			tab: layer.isTavlo() ? layer._selectedPart : undefined,
			cellRange: layer.isTavlo() ? [column, row, column, row] : undefined,
			rectangles: [placeHere().toArray()],
		};
	},
};

/** The selected text, the selected object, or where the caret stands. */
function placeHere(): SimpleRectangle {
	const { graphicSelection } = app.definitions;
	if (graphicSelection.hasActiveSelection() && graphicSelection.rectangle) return graphicSelection.rectangle;
	const [first] = app.activeDocument.activeView.rectangles;
	return first ? new SimpleRectangle(...first) : app.file.textCursor.rectangle;
}
