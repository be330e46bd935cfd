/** What views hear of comments and recorded changes: each that has come, gone or changed since they were last told. */

import {
	type ChangeReport,
	type CommentReport,
	comment as commentForm,
	redlineTableChanged,
	redlineTableModified,
} from '../../src/protocol/comments';
import type { View } from '../View';

/** From then on the view hears of changes. */
export function listComments(
	view: View,
	reports: readonly CommentReport[],
): { comments: readonly CommentReport[] } {
	view.told.commentReports = reports;
	view.told.comments = new Map(reports.map((report) => [String(report.id), writtenOnce(report)]));
	return { comments: reports };
}

export function listChanges(view: View, reports: ChangeReport[]): { redlines: ChangeReport[] } {
	view.told.changes = new Map(reports.map((report) => [String(report.index), JSON.stringify(report)]));
	return { redlines: reports };
}

export function tellOfComments({ told, client }: View, reports: readonly CommentReport[]): void {
	if (!told.comments || told.commentReports === reports) return;
	told.commentReports = reports;
	const entries = reports.map((report): [string, CommentReport] => [String(report.id), report]);
	for (const { action, id, report, known } of findNews(told.comments, entries)) {
		const { author } = known ?? {};
		client.send(commentForm.write({ comment: { action, ...(report ?? { id, author }) } }));
	}
}

export function tellOfChanges({ told, client }: View, reports: ChangeReport[]): void {
	if (!told.changes) return;
	const entries = reports.map((report): [string, ChangeReport] => [String(report.index), report]);
	for (const { action, id, report } of findNews(told.changes, entries)) {
		const form = action === 'Modify' ? redlineTableModified : redlineTableChanged;
		client.send(form.write({ redline: { action, ...(report ?? { index: Number(id) }) } }));
	}
}

/** Reports go to everybody. */
const written = new WeakMap<object, string>();

function writtenOnce(report: object): string {
	const text = written.get(report) ?? JSON.stringify(report);
	written.set(report, text);
	return text;
}

interface News<Report> {
	action: 'Add' | 'Modify' | 'Remove';
	id: string;
	/** None for what has gone. */
	report?: Report;
	/** As it was last told. */
	known?: Report;
}

/** What has gone comes first. From then on it counts as told. */
function findNews<Report extends object>(
	told: Map<string, string>,
	reports: [string, Report][],
): News<Report>[] {
	const present = new Map(reports);
	const news: News<Report>[] = [];
	for (const [id, known] of told) {
		if (present.has(id)) continue;
		told.delete(id);
		news.push({ action: 'Remove', id, known: JSON.parse(known) });
	}
	for (const [id, report] of reports) {
		const [known, now] = [told.get(id), writtenOnce(report)];
		if (known === now) continue;
		told.set(id, now);
		news.push({ action: known ? 'Modify' : 'Add', id, report });
	}
	return news;
}
