/** What views hear of comments: each that has come, gone or changed since they were last told. */

import { type CommentReport, comment as commentForm } from '../../src/protocol/comments';
import type { View } from '../View';

/** From then on the view hears of changes. */
export function listComments(view: View, reports: CommentReport[]): { comments: CommentReport[] } {
	view.told.comments = new Map(reports.map((report) => [String(report.id), JSON.stringify(report)]));
	return { comments: reports };
}

export function tellOfComments(view: View, reports: CommentReport[]): void {
	const { comments: told } = view.told;
	if (!told) return;
	const present = new Set(reports.map(({ id }) => String(id)));
	for (const [id, known] of told) {
		if (present.has(id)) continue;
		told.delete(id);
		const { author } = JSON.parse(known) as CommentReport;
		view.client.send(commentForm.write({ comment: { action: 'Remove', id, author } }));
	}
	for (const report of reports) {
		const id = String(report.id);
		const [known, now] = [told.get(id), JSON.stringify(report)];
		if (known === now) continue;
		told.set(id, now);
		view.client.send(commentForm.write({ comment: { action: known ? 'Modify' : 'Add', ...report } }));
	}
}
