/** Whole lists of comments and of tracked changes. What is there already stays, with whoever reads or writes in it. */

import { app } from '../../../core/app';
import {
	type ChangeReport,
	type CommentReport,
	changesCommand,
	commentsCommand,
} from '../../../protocol/comments';
import { commandValuesRequest } from '../../../protocol/input';
import type { CommentSection } from '../CommentSection';
import { type CommentData, readChange, readComment } from '../records/CommentData';

export const imports = {
	askForLists(this: CommentSection): void {
		this.unanswered.onListsAsked();
		for (const command of [commentsCommand, changesCommand]) {
			app.socket.sendMessage(commandValuesRequest.write({ command }));
		}
	},

	/** Takes all comments, which come as a list, or by their ids. */
	importComments(this: CommentSection, list: CommentReport[] | Record<string, CommentReport>): void {
		this.reportsOfSheets = new Map(Object.values(list).map((report) => [String(report.id), report]));
		this.showReports();
		this.unanswered.onListed();
	},

	importChanges(this: CommentSection, list: ChangeReport[] | Record<string, ChangeReport>): void {
		this._replaceCards(
			true,
			Object.values(list).flatMap((report) => readChange(report) ?? []),
		);
	},

	/** Makes cards of the reports: of a spreadsheet only those on the shown sheet. */
	showReports(this: CommentSection): void {
		const records = [...this.reportsOfSheets.values()].flatMap((report) => readComment(report) ?? []);
		this.hasList = true;
		this._replaceCards(
			false,
			records.filter((data) => this.isOnShownSheet(data)),
		);
	},

	isOnShownSheet(this: CommentSection, { tab }: CommentData): boolean {
		const { _docLayer } = this.map;
		return !_docLayer.isTavlo() || tab === _docLayer._selectedPart;
	},

	/** Follows sheets that have come, gone or moved: each is now where its place says, or nowhere. */
	followSheets(this: CommentSection, places: readonly number[]): void {
		if (places.every((place, index) => place === index)) return;
		for (const [id, report] of this.reportsOfSheets) {
			this.reportsOfSheets.set(id, { ...report, tab: places[Number(report.tab)] });
		}
		for (const { data } of this.threads.all) data.tab = places[data.tab ?? -1];
	},

	/** Takes a new list of comments, or of tracked changes. */
	_replaceCards(this: CommentSection, trackchange: boolean, records: CommentData[]): void {
		const listed = new Set(records.map(({ id }) => id));
		for (const card of this.commentList) {
			if (card.data.trackchange !== trackchange || card.isLocal || listed.has(card.data.id)) continue;
			if (this.isOnShownSheet(card.data)) this._endComment(card);
			else this.takeCard(card);
		}
		for (const data of records) {
			const card = this.threads.get(data.id) ?? this.unanswered.find(data);
			if (card) this._changeCard(card, data);
			else this.putCard(data);
		}
		this.threads.reorder();
		this.update();
	},
};
