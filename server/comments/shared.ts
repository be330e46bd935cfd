/**
 * Everybody hears of comments after each letter. What is told of them is worked out once for all, and only when it may
 * differ.
 */

import type { CommentReport } from '../../src/protocol/comments';

type Report<Document> = (document: Document) => readonly CommentReport[];

/** Gives the same list as long as none of `causesOf` is another. */
export function sharedReport<Document extends object>(
	causesOf: (document: Document) => readonly unknown[],
	report: Report<Document>,
): Report<Document> {
	const latest = new WeakMap<Document, { causes: readonly unknown[]; reports: readonly CommentReport[] }>();
	return (document) => {
		const causes = causesOf(document);
		const known = latest.get(document);
		if (known?.causes.every((cause, i) => cause === causes[i])) return known.reports;
		const now = report(document);
		// Most changes concern none.
		const isSame = now.length === known?.reports.length && now.every((one, i) => one === known.reports[i]);
		const reports = isSame ? known.reports : now;
		latest.set(document, { causes, reports });
		return reports;
	};
}
