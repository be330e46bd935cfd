/** The comments on slides: their list from the server, the ones that belong to the slide in view, and a new one. */

import { CSections } from '../../../canvas/CSections';
import { app } from '../../../core/app';
import type { Pair } from '../../../geometry/SimplePoint';
import type { CommentRecord, CommentSection } from '../../../map/controls';
import { commandValuesRequest } from '../../../protocol/input';
import type { SlidraTileLayer } from './SlidraTileLayer';

/** Of the marker that stands for a comment, in twips. */
const MARKER_SIZE: Pair = [566, 566];

interface NewComment extends CommentRecord {
	/** In twips, where the user has said where it goes and how large it is. */
	position?: Pair;
	size?: Pair;
}

export const slideComments = {
	_commentSection(this: SlidraTileLayer): CommentSection | undefined {
		return app.sectionContainer.getSectionWithName<CommentSection>(CSections.CommentList.name);
	},

	/** Asks for the comments, as they lie in the view that there is now. */
	_refreshAnnotationsForLayout(this: SlidraTileLayer): void {
		app.socket.sendMessage(commandValuesRequest.write({ command: '.vyx:ViewAnnotations' }));
	},

	/** They come as a list, or by their ids. */
	_importComments(this: SlidraTileLayer, comments: object): void {
		const list = (Object.values(comments) as CommentRecord[]).map((comment) => {
			const { id, parentId } = comment;
			return { ...comment, id: String(id), ...(parentId !== undefined && { parentId: String(parentId) }) };
		});
		this._commentSection()?.importComments(list);
	},

	/** Another slide is in view, with comments of its own. An open dialog keeps the focus. */
	onUpdateParts(this: SlidraTileLayer): void {
		if (!this._map.jsdialog?.hasDialogOpened()) this._commentSection()?.onPartChange();
	},

	/** Opens a new comment on the slide in view, for writing. */
	newAnnotation(this: SlidraTileLayer, comment: NewComment): void {
		const section = this._commentSection();
		const { Comment } = app.definitions;
		if (!section || !Comment) return;
		const { position, size = MARKER_SIZE } = comment;
		comment.anchorPos = position ?? placeFor(size);
		comment.rectangle = [...comment.anchorPos, ...size];
		comment.part = this.getSelectedPart();
		section.modify(section.add(new Comment(Comment.makeName(comment), comment, {}, section)));
	},
};

/** Around the top right corner of the selected object, as the engine has it, or at the corner of the view. */
function placeFor([width, height]: Pair): Pair {
	const { graphicSelection } = app.definitions;
	const object = graphicSelection.hasActiveSelection() && graphicSelection.rectangle;
	if (object) return [Math.max(object.x2 - width / 2, 0), Math.max(object.y1 - height / 2, 0)];
	const { x1, y1 } = app.activeDocument.activeLayout.viewedRectangle;
	return [x1, y1];
}
