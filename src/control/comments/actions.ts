/** What buttons and menus do with comments. Without a word about which, it is the selected one. */

import type { ActionRow } from '../../app/actionTable';
import { CSections } from '../../canvas/CSections';
import { app } from '../../core/app';
import type { Comment } from './Comment';
import type { CommentSection } from './CommentSection';

/**
 * Looked up on each call, since the section may not be there when the table is built. While it is
 * missing, the actions that need it do nothing.
 */
const list = () => app.sectionContainer.getSectionWithName<CommentSection>(CSections.CommentList.name);

const insert = () => list()?.insertComment();
const insertThreaded = () => list()?.insertComment(true);
const remove = () => withSelected((comments, card) => comments.remove(card));

export const commentActions: ActionRow[] = [
	['insertcomment', insert],
	['insertannotation', insert],
	['.vyx:InsertAnnotation', insert],
	['insertthreadedcomment', insertThreaded],
	['.vyx:ReplyComment', () => withSelected((comments, card) => comments.reply(card))],
	['.vyx:DeleteComment', remove],
	['.vyx:DeleteNote', remove],
	['.vyx:DeleteAnnotation', remove],
	['showannotations', toggleComments],
	['comment_wizard', () => list()?.phone?.toggleList()],
	['showcommentsnavigator', showInNavigator],
];

/**
 * Needs both the section and a chosen comment; without either, the command ends silently.
 */
function withSelected(run: (comments: CommentSection, card: Comment) => void): void {
	const comments = list();
	const card = comments?.chosenComment();
	if (comments && card) run(comments, card);
}

function toggleComments(): void {
	const { map } = app;
	// Only a status that is plainly off shows the comments. On, or no known state at all, passes
	// false.
	map.showComments(map.stateChangeHandler.statusOf('showannotations').isOn === false);
}

/** The engine opens the navigator's list of comments at the one with this id. */
function showInNavigator(id: unknown = 0): void {
	const { map } = app;
	const isOpen = document.getElementById('navigation-sidebar')?.classList.contains('visible');
	// Asked for first, so that the command to open goes out before the one to select. A sidebar
	// that isn't in the page counts as closed.
	if (!isOpen) map.sendVyxCommand('.vyx:Navigator?Navigator:bool=true');
	map.sendVyxCommand(`.vyx:NavigatorSelectComment?CommentId:short=${id}`);
}
