/** Lists the earlier versions of a document, and opens a copy of one beside it. */

import { sanitizeUrl } from '@braintree/sanitize-url';
import { app } from '../../core/app';
import { _ } from '../../core/translate';
import type { DocumentView } from '../../map/DocumentView';
import type { WidgetJSON } from '../../protocol/dialogs/widgets';
import { type StoredVersion, type VersionHistoryReport, versionRequest } from '../../protocol/versionHistory';
import { ListDialog } from '../modals/ListDialog';

/**
 * One dialog for each map, kept in `map._versionHistory` and used again. Each report with a list
 * replaces the rows, the size and the flag, and the list is then shown anew from them.
 */
export class VersionHistory extends ListDialog<StoredVersion> {
	protected override readonly id = 'version-history';
	/** Bytes. */
	storeSize = 0;
	/** New versions are kept too. */
	storeEnabled = true;

	/**
	 * A missing `storeSize` counts as 0, and only an explicit `false` in `enabled` says that new
	 * versions are not kept.
	 */
	static handleMessage(map: DocumentView, json: VersionHistoryReport): void {
		const { exportedUri, storeSize = 0, enabled } = json;
		if (exportedUri) {
			openBeside(exportedUri);
			return;
		}
		map._versionHistory ??= new VersionHistory();
		const dialog = map._versionHistory;
		if (!dialog.isVisible()) dialog.addTo(map);
		// The fields and rows must be set before `show`, which builds the text about the store
		// from them.
		dialog.storeSize = storeSize;
		dialog.storeEnabled = enabled !== false;
		dialog.fill(json);
		dialog.show();
	}

	/**
	 * Anything but an array gives an empty list. The choice goes back to the first row, as an old
	 * index may lie beyond the new rows.
	 */
	fill({ versions }: VersionHistoryReport): void {
		this.rows = Array.isArray(versions) ? versions : [];
		this.selected = 0;
	}

	show(): void {
		this.showList({
			title: _('Version History'),
			label: _('Versions'),
			headers: [_('Changed'), _('By')],
			textsOf: ({ dateTime = '', author = '' }) => [readableDate(dateTime), author],
			below: [this.describeStore()],
			takeText: _('Open a Copy'),
			leaveText: _('Close'),
		});
	}

	/**
	 * This only asks for the copy. Its address comes to `handleMessage` in a report with
	 * `exportedUri`.
	 */
	protected override take({ id }: StoredVersion): void {
		app.socket.sendMessage(versionRequest.write({ copyOf: id }));
	}

	/**
	 * Joins the sentences that apply. No rows, size 0 and a disabled store give "There are no
	 * earlier versions. New versions are not kept."; if none applies, the widget is hidden.
	 */
	private describeStore(): WidgetJSON {
		const sentences = [
			!this.rows.length && _('There are no earlier versions.'),
			// A server keeps them beside the file.
			this.storeSize > 0 &&
				_('The versions take %1 of the file.').replace('%1', readableSize(this.storeSize)),
			!this.storeEnabled && _('New versions are not kept.'),
		].filter(Boolean);
		return {
			id: `${this.id}-store`,
			type: 'fixedtext',
			text: sentences.join(' '),
			hidden: !sentences.length,
		};
	}
}

/** A native app opens it as a draft, a browser in a window of its own. */
function openBeside(address: string): void {
	// Encoding keeps a space in the address from splitting the arguments: "a b" becomes "a%20b".
	if (window.postMobileMessage) {
		window.postMobileMessage(`opendoc file=${encodeURIComponent(address)} draft=true`);
		return;
	}
	const opened = window.open(sanitizeUrl(address), '_blank');
	// Without its opener the new page can't reach back into this one.
	if (opened) opened.opener = null;
	else {
		// The press on the snackbar's button is a user's action, for which browsers usually allow
		// a window.
		const again = () => openBeside(address);
		app.map.uiManager.showSnackbar(_('Your browser has blocked the window.'), _('Open'), again);
	}
}

function readableSize(bytes: number): string {
	const format = { style: 'unit', unit: 'megabyte', maximumFractionDigits: 1 } as const;
	return (bytes / 1e6).toLocaleString(String.locale, format);
}

/**
 * Text that doesn't parse as a date, such as "long ago" or an empty one, is shown as it came.
 */
function readableDate(text: string): string {
	const date = new Date(text);
	if (Number.isNaN(date.getTime())) return text;
	return date.toLocaleString(String.locale, { dateStyle: 'medium', timeStyle: 'short' });
}
