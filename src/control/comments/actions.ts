import type { ActionRow } from '../../app/actionTable';
import { CSections } from '../../canvas/CSections';
import { app } from '../../core/app';
import type { CommentSection } from './CommentSection';

const list = () => app.sectionContainer.getSectionWithName<CommentSection>(CSections.CommentList.name);

export const commentActions: ActionRow[] = [
	['insertcomment', () => list()?.insertComment()],
	['.vyx:InsertAnnotation', () => list()?.insertComment()],
];
