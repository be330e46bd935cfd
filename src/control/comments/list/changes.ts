/** Single changes that the server tells of: a comment or a tracked change has come, gone or become another one. */

import { app } from '../../../core/app';
import { type ChangeReport, CommentLayoutStatus, type CommentReport } from '../../../protocol/comments';
import type { Comment } from '../Comment';
import type { CommentSection } from '../CommentSection';
import { type CommentData, NO_PARENT, readChange, readComment } from '../records/CommentData';

export const changes = {
	/** "comment:", "redlinetablemodified:", "redlinetablechanged:" */
	onACKComment(this: CommentSection, message: { comment?: CommentReport; redline?: ChangeReport }): void {
		const { comment, redline } = message;
		const report = redline ?? comment;
		if (!report) return;
		// The prefix keeps a tracked change with index 3, "change-3", apart from a comment with id
		// 3, "3".
		const id = redline ? `change-${redline.index}` : String(comment?.id);
		// Must be read before _keepReport, which stores the report and would make an unknown
		// comment look known, so that the warning below never came.
		const isKnown = this.threads.get(id) || this.reportsOfSheets.has(id);
		if (comment) this._keepReport(comment);
		const card = this.threads.get(id);

		if (report.action === 'Add' || report.action === 'Modify' || report.action === 'Resolve') {
			const data = redline ? readChange(redline) : readComment(comment!);
			if (data && card) this._changeCard(card, data);
			else if (data && report.action === 'Add') this._onAdded(data);
			else if (!isKnown) app.console.warn(`There is no comment ${id} to change`);
		} else if (card) {
			// Without a card none of these apply: removing a comment that has no card only drops
			// its kept report.
			if (report.action === 'Remove') this._endComment(card);
			if (report.action === 'RedlinedDeletion') this._onRedlinedDeletion(card);
			if (report.action === 'Focus') this.focusCommentButton(card);
			if (report.action === 'SearchHighlight') void card.selectText(comment!);
		}
		this.threads.reorder();
		this.update();
	},

	/** Keeps what other sheets have until they are shown. */
	_keepReport(this: CommentSection, report: CommentReport): void {
		// The action is left out, as it tells of one event and not of the comment's state. Focus
		// and SearchHighlight change no state, so they leave the kept report as it is.
		const { action, ...kept } = report;
		if (action === 'Remove') this.reportsOfSheets.delete(String(report.id));
		else if (action !== 'Focus' && action !== 'SearchHighlight')
			this.reportsOfSheets.set(String(report.id), kept);
	},

	_onAdded(this: CommentSection, data: CommentData): void {
		// A match in unanswered takes the data over, so no second card is added for it.
		const answered = this.unanswered.find(data);
		if (answered) this.unanswered.adopt(answered, data);
		else if (this.isOnShownSheet(data)) this.add(data);
		// Outside the choice above, so the host also hears of the user's own comments that were
		// adopted or lie on a sheet that isn't shown.
		if (!data.trackchange && data.author === this.userName()) this._tellHostOfComment(data);
	},

	_tellHostOfComment(
		this: CommentSection,
		{ id, parent, threaded, author, dateTime, text }: CommentData,
	): void {
		// The parent is tested first: an answer counts as a reply even when it is threaded.
		const Type = parent !== NO_PARENT ? 'reply' : threaded ? 'threaded' : 'annotation';
		this.map.fire('postMessage', {
			msgId: 'Inserted_Comment',
			args: { Id: id, Type, Parent: parent, Author: author, DateTime: dateTime, Text: text },
		});
	},

	/** Marks a comment as removed, or takes it away if it was itself only recorded. */
	_onRedlinedDeletion(this: CommentSection, card: Comment): void {
		// A card marked DELETED stays in its thread, but the thread's badge no longer counts it
		// among the answers.
		if (card.data.layoutStatus === CommentLayoutStatus.INSERTED) this._endComment(card);
		else card.setData({ ...card.data, layoutStatus: CommentLayoutStatus.DELETED });
	},
};
