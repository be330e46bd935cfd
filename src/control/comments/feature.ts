/** The comments beside the document. They come behind the first picture, and ask for what was said before. */

import { app } from '../../core/app';
import { panes } from '../../map/view/focusRing';
import { Comment } from './Comment';
import { CommentSection } from './CommentSection';
import { regionOfComments } from './list/keys';

export { commentActions as actions } from './actions';

export function startComments(): void {
	if (window.mode.isInteractivePreview()) return;
	app.definitions.Comment = Comment;
	app.sectionContainer.addSection(new CommentSection());
	panes.unshift(regionOfComments);
}
