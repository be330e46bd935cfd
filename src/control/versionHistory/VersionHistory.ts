/** Lists the earlier versions of a document, and opens a copy of one beside it. */

import { sanitizeUrl } from '@braintree/sanitize-url';
import { app } from '../../core/app';
import { _ } from '../../core/translate';
import type { DocumentView } from '../../map/DocumentView';
import type { TreeViewJSON } from '../../protocol/dialogs/trees';
import type { WidgetJSON } from '../../protocol/dialogs/widgets';
import { type StoredVersion, type VersionHistoryReport, versionRequest } from '../../protocol/versionHistory';
import { Control } from '../Control';
import { generateModalId, selectInModal } from '../jsdialog/host/localModals';
import { DISMISSED } from '../modals/modals';

const ID = 'version-history';
const LIST = `${ID}-list`;
const OPEN = `${ID}-open`;
const CLOSE = `${ID}-close`;

export class VersionHistory extends Control {
	/** Bytes. */
	storeSize = 0;
	/** New versions are kept too. */
	storeEnabled = true;
	private versions: StoredVersion[] = [];
	private selected = 0;

	static handleMessage(map: DocumentView, json: VersionHistoryReport): void {
		const { exportedUri, storeSize = 0, enabled } = json;
		if (exportedUri) {
			openBeside(exportedUri);
			return;
		}
		map._versionHistory ??= new VersionHistory();
		const dialog = map._versionHistory;
		if (!dialog.isVisible()) dialog.addTo(map);
		dialog.storeSize = storeSize;
		dialog.storeEnabled = enabled !== false;
		dialog.fill(json);
		dialog.show();
	}

	override onAdd(): void {}

	isVisible(): boolean {
		return this._map !== undefined;
	}

	fill({ versions }: VersionHistoryReport): void {
		this.versions = Array.isArray(versions) ? versions : [];
		this.selected = 0;
	}

	show(): void {
		const { uiManager } = app.map;
		const close = { id: CLOSE, type: 'pushbutton', text: _('Close') };
		const open = { id: OPEN, type: 'pushbutton', text: _('Open a Copy'), has_default: true };
		const hasVersions = this.versions.length > 0;
		const buttons: WidgetJSON = {
			id: '',
			type: 'buttonbox',
			layoutstyle: 'end',
			children: hasVersions ? [close, open] : [close],
		};
		const json = uiManager._modalDialogJSON(
			ID,
			_('Version History'),
			true,
			[...(hasVersions ? [this.describeList()] : []), this.describeStore(), buttons],
			hasVersions ? LIST : CLOSE,
		);
		const openCopy = () => {
			app.socket.sendMessage(versionRequest.write({ copyOf: this.versions[this.selected].id }));
			this.close();
		};
		const end = () => this.remove();
		uiManager.showModal(
			json,
			[
				{ id: LIST, type: 'select', func: (_type, _event, _list, row) => this.select(Number(row)) },
				{ id: LIST, type: 'activate', func: openCopy },
				{ id: OPEN, func: openCopy },
				{ id: CLOSE, func: end },
				{ id: DISMISSED, func: end },
			],
			CLOSE,
		);
	}

	private close(): void {
		app.map.uiManager.closeModal(generateModalId(ID));
		this.remove();
	}

	private select(row: number): void {
		this.selected = row;
		selectInModal(ID, LIST, row);
	}

	private describeList(): TreeViewJSON {
		return {
			id: LIST,
			type: 'treelistbox',
			aria: { label: _('Versions') },
			headers: [
				{ text: _('Changed'), sortable: false },
				{ text: _('By'), sortable: false },
			],
			entries: this.versions.map(({ dateTime = '', author = '' }, row) => ({
				row,
				columns: [{ text: readableDate(dateTime) }, { text: author }],
				selected: row === 0,
			})),
		};
	}

	private describeStore(): WidgetJSON {
		const sentences = [
			!this.versions.length && _('There are no earlier versions.'),
			// A server keeps them beside the file.
			this.storeSize > 0 &&
				_('The versions take %1 of the file.').replace('%1', readableSize(this.storeSize)),
			!this.storeEnabled && _('New versions are not kept.'),
		].filter(Boolean);
		return { id: `${ID}-store`, type: 'fixedtext', text: sentences.join(' '), hidden: !sentences.length };
	}
}

/** A native app opens it as a draft, a browser in a window of its own. */
function openBeside(address: string): void {
	if (window.postMobileMessage) {
		window.postMobileMessage(`opendoc file=${encodeURIComponent(address)} draft=true`);
		return;
	}
	const opened = window.open(sanitizeUrl(address), '_blank');
	if (opened) opened.opener = null;
	else {
		const again = () => openBeside(address);
		app.map.uiManager.showSnackbar(_('Your browser has blocked the window.'), _('Open'), again);
	}
}

function readableSize(bytes: number): string {
	const format = { style: 'unit', unit: 'megabyte', maximumFractionDigits: 1 } as const;
	return (bytes / 1e6).toLocaleString(String.locale, format);
}

function readableDate(text: string): string {
	const date = new Date(text);
	if (Number.isNaN(date.getTime())) return text;
	return date.toLocaleString(String.locale, { dateStyle: 'medium', timeStyle: 'short' });
}
