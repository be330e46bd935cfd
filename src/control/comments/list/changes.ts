/** Single changes that the server tells of: a comment or a tracked change has come, gone or become another one. */

import { type ChangeReport, CommentLayoutStatus, type CommentReport } from '../../../protocol/comments';
import type { Comment } from '../Comment';
import type { CommentSection } from '../CommentSection';
import { type CommentData, readChange, readComment } from '../records/CommentData';

export const changes = {
	/** "comment:", "redlinetablemodified:", "redlinetablechanged:" */
	onACKComment(this: CommentSection, message: { comment?: CommentReport; redline?: ChangeReport }): void {
		const { comment, redline } = message;
		const id = redline ? `change-${redline.index}` : String(comment?.id);
		const action = (redline ?? comment)?.action;
		if (comment && this.map._docLayer.isTavlo()) this._noteOfSheets(comment);
		const card = this.getComment(id);
		const read = () => (redline ? readChange(redline) : comment && readComment(comment));

		if (action === 'Remove') {
			if (card) this.removeItem(id);
		} else if (action === 'RedlinedDeletion') {
			if (card) this._onRedlinedDeletion(card);
		} else if (action === 'Add' || action === 'Modify' || action === 'Resolve') {
			const data = read();
			if (data && card) card.setData(data);
			else if (data && action === 'Add') this._onAdded(data);
		}
		this.update();
		this.askForPendingList();
	},

	/** What the other sheets have is shown when they are. */
	_noteOfSheets(this: CommentSection, report: CommentReport): void {
		const { action, ...kept } = report;
		if (action === 'Remove') this.reportsOfSheets.delete(String(report.id));
		else if (action !== 'Focus' && action !== 'SearchHighlight')
			this.reportsOfSheets.set(String(report.id), kept);
	},

	_onAdded(this: CommentSection, data: CommentData): void {
		const layer = this.map._docLayer;
		if (layer.isTavlo() && data.tab !== layer._selectedPart) return;
		const card = this.add(data);
		if (!data.trackchange && card.isAuthor()) this._tellHostOfComment(data);
	},

	_tellHostOfComment(
		this: CommentSection,
		{ id, parent, threaded, author, dateTime, text }: CommentData,
	): void {
		const Type = parent !== '0' ? 'reply' : threaded ? 'threaded' : 'annotation';
		this.map.fire('postMessage', {
			msgId: 'Inserted_Comment',
			args: { Id: id, Type, Parent: parent, Author: author, DateTime: dateTime, Text: text },
		});
	},

	/** It stays, marked as removed, unless it was itself only recorded. */
	_onRedlinedDeletion(this: CommentSection, card: Comment): void {
		if (card.data.layoutStatus === CommentLayoutStatus.INSERTED) this.removeItem(card.data.id);
		else card.setData({ ...card.data, layoutStatus: CommentLayoutStatus.DELETED });
	},
};
