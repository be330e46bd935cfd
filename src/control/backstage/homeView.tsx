/** The view "home": some templates, and the documents that people have worked in last. */

import { _ } from '../../core/translate';
import { h } from '../../dom/markup';
import { templateTypeOf } from './documentTypes';
import { openDocument } from './opening';
import { recentDocuments } from './recentDocuments';
import { emptyRecentDocs, publishBuilders, sectionHeader } from './shared';
import type { BackstageShell } from './shell';
import { homeTemplatesRow } from './templates/newView';

/**
 * Builds the start view out of the stored list of recent documents, which is read afresh at each
 * call. Each stored document becomes a row record with its texts ready for display, and
 * recentDocRow makes a table row of it. A press on the row goes back to the one opener that
 * homeView has made. With an empty list a hint takes the place of the table.
 */
interface RecentRow {
	uri: string;
	index: number;
	iconClass: string;
	fileName: string;
	filePath: string;
	formattedTime: string;
}

export function homeView(shell: BackstageShell): HTMLElement {
	const { controller } = shell;
	const recent = recentDocuments();
	// All rows share this function. The backstage is left first, then the app is asked for the
	// document.
	const open = (uri: string) => {
		controller.hide();
		openDocument(uri);
	};
	return (
		<div class="backstage-home">
			{homeTemplatesRow(shell)}
			{sectionHeader(_('Recent documents'))}
			{recent.length === 0 && emptyRecentDocs()}
			{recent.length > 0 && (
				<table class="backstage-recent-documents">
					<thead class="backstage-recent-documents-header">
						<tr class="backstage-recent-documents-header-row">
							<th class="backstage-recent-documents-header-cell">{_('Name')}</th>
							<th class="backstage-recent-documents-header-cell">{_('Last used')}</th>
						</tr>
					</thead>
					<tbody>
						{recent.map(({ uri, name, type, usedAt }, index) =>
							recentDocRow(
								{
									uri,
									index,
									iconClass: `backstage-doc-icon-${templateTypeOf[type]}`,
									fileName: name,
									filePath: uri,
									formattedTime: readableTime(usedAt),
								},
								open,
							),
						)}
					</tbody>
				</table>
			)}
		</div>
	);
}

/** The name is a button for the keyboard; the mouse can press anywhere in the row. */
export function recentDocRow(record: RecentRow, onOpen: (uri: string) => void): HTMLElement {
	// The button has no handler of its own: its click, by mouse or by keyboard, bubbles up to the
	// row, which opens the document. One more handler on the button would open it twice. The index
	// keeps the ids of the cells apart, as in backstage-recent-document-0 for the first row.
	const { uri, index, iconClass, fileName, filePath, formattedTime } = record;
	return (
		<tr class="backstage-recent-document-row" onClick={() => onOpen(uri)}>
			<td class="backstage-recent-document-name-cell" id={`backstage-recent-document-${index}`}>
				<button type="button" class="backstage-recent-document-name-wrapper">
					<span class={`backstage-recent-document-icon ${iconClass}`} aria-hidden="true" />
					<span class="backstage-recent-document-text">
						<span class="backstage-recent-document-name-text">{fileName}</span>
						<span class="backstage-recent-document-path-text">
							<span dir="ltr">{filePath}</span>
						</span>
					</span>
				</button>
			</td>
			<td class="backstage-recent-document-time-cell">{formattedTime}</td>
		</tr>
	);
}

/** Of today the hour says more than the date. */
function readableTime(time: number): string {
	// Days are compared by the local calendar, not by a span of 24 hours: at 00:10, a document
	// used at 23:50 already shows its date.
	const [date, today] = [new Date(time), new Date()];
	const hour = date.toLocaleTimeString(String.locale, { timeStyle: 'short' });
	// The function as replacement puts the hour in as it is; in a plain string, a dollar sign
	// could have a special meaning.
	if (date.toDateString() === today.toDateString()) return _('Today, %1').replace('%1', () => hour);
	return date.toLocaleDateString(String.locale, { dateStyle: 'medium' });
}

publishBuilders({ recentDocRow });
