/** Whole lists of comments and of tracked changes, which take the place of the cards that there are. */

import { app } from '../../../core/app';
import { type ChangeReport, type CommentReport, commentsCommand } from '../../../protocol/comments';
import { commandValuesRequest } from '../../../protocol/input';
import { Comment } from '../Comment';
import type { CommentSection } from '../CommentSection';
import { type CommentData, readChange, readComment } from '../records/CommentData';

export const imports = {
	/** They come as a list, or by their ids. While somebody is writing, they are asked for again later. */
	importComments(this: CommentSection, list: Iterable<CommentReport> | Record<string, CommentReport>): void {
		if (Comment.isAnyEdit()) {
			this.pendingImport = true;
			return;
		}
		const reports: CommentReport[] = Array.isArray(list) ? list : Object.values(list);
		this.reportsOfSheets = new Map(reports.map((report) => [String(report.id), report]));
		this.showReports(reports);
	},

	importChanges(this: CommentSection, list: ChangeReport[] | Record<string, ChangeReport>): void {
		this.replaceCards(
			true,
			Object.values(list).flatMap((report) => readChange(report) ?? []),
		);
	},

	/** Of a spreadsheet only those on the shown sheet. */
	showReports(this: CommentSection, reports: Iterable<CommentReport>): void {
		const { _docLayer } = this.map;
		const isShown = ({ tab }: CommentData) => !_docLayer.isTavlo() || tab === _docLayer._selectedPart;
		const comments = [...reports].flatMap((report) => readComment(report) ?? []);
		this.replaceCards(false, comments.filter(isShown));
		this.hasList = true;
		this.update();
	},

	/** Comments or tracked changes. A card with the same id gets the selection and the focus back. */
	replaceCards(this: CommentSection, trackchange: boolean, records: CommentData[]): void {
		const selected = this.selectedComment?.data.id;
		for (const card of this.commentList.filter(({ data }) => data.trackchange === trackchange)) {
			this.removeItem(card.data.id);
		}
		for (const data of records) {
			const card = new Comment(data, this);
			if (app.sectionContainer.addSection(card)) this.commentList.push(card);
			this.cardsById.set(data.id, card);
		}
		// Replies stand in the order of the list, wherever their parent is in it.
		for (const card of this.commentList) card.children.length = 0;
		for (const card of this.commentList) this.getComment(card.data.parent)?.children.push(card);
		this.orderCommentList();
		const again = selected && this.getComment(selected);
		if (again) this.select(again);
	},

	/** After somebody has ended what held a list back. */
	askForPendingList(this: CommentSection): void {
		if (!this.pendingImport || Comment.isAnyEdit()) return;
		this.pendingImport = false;
		app.socket.sendMessage(commandValuesRequest.write({ command: commentsCommand }));
	},
};
