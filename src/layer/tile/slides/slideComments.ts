/** The comments on slides: their list from the server, the ones that belong to the slide in view, and a new one. */

import type { CommentData } from '../../../control/comments/records/CommentData';
import { app } from '../../../core/app';
import type { Pair } from '../../../geometry/SimplePoint';
import { commandValuesRequest } from '../../../protocol/input';
import type { SlidraTileLayer } from './SlidraTileLayer';

/** Of the marker that stands for a comment, in twips. */
const MARKER_SIZE: Pair = [566, 566];

export const slideComments = {
	/** Asks for the comments, as they lie in the view that there is now. */
	_refreshAnnotationsForLayout(this: SlidraTileLayer): void {
		app.socket.sendMessage(commandValuesRequest.write({ command: '.vyx:ViewAnnotations' }));
	},

	/** Another slide is in view, with comments of its own. An open dialog keeps the focus. */
	onUpdateParts(this: SlidraTileLayer): void {
		if (!this._map.jsdialog?.hasDialogOpened()) this._commentSection()?.onPartChange();
	},

	/** Opens a new comment for writing: where the user wants it, or else on the slide in view. */
	newAnnotation(this: SlidraTileLayer, comment: CommentData): void {
		const section = this._commentSection();
		if (!section) return;
		const { position, size = MARKER_SIZE } = comment;
		comment.position = position ?? section.slideMarkers.freePlaceFrom(placeFor(size), size[0]);
		comment.rectangles = [[...comment.position, ...size]];
		comment.part ??= this.getSelectedPart();
		section.openNew(comment);
	},
};

/** Around the top right corner of the selected object, as the engine has it, or at the corner of the view. */
function placeFor([width, height]: Pair): Pair {
	const { graphicSelection } = app.definitions;
	const object = graphicSelection.hasActiveSelection() && graphicSelection.rectangle;
	if (object) return [Math.max(object.x2 - width / 2, 0), Math.max(object.y1 - height / 2, 0)];
	const { x1, y1 } = app.activeDocument.activeLayout.viewedRectangle;
	// The view of a small slide begins before it.
	return [Math.max(x1, 0), Math.max(y1, 0)];
}
