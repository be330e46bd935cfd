/**
 * The document's name in the header, with how it stands with saving; `uiManager.documentNameInput`. Where the host
 * lets people rename the document, they write another name there.
 */

import { app } from '../../core/app';
import { _ } from '../../core/translate';
import type { DocumentView } from '../../map/DocumentView';
import type { MapEvents } from '../../map/events';
import { renameFile } from '../../protocol/files';
import { isTyping, showText } from '../jsdialog/builder/typedText';
import { part } from '../jsdialog/layout/frames';
import { SavedNote } from './SavedNote';
import './documentName.css';

export class DocumentNameInput {
	private readonly _note: SavedNote;
	private _progress?: HTMLProgressElement;
	private readonly _field = document.createElement('input');

	constructor(private readonly _map: DocumentView) {
		this._note = new SavedNote(_map);
		const { _field: field } = this;
		field.id = 'document-name-input';
		field.type = 'text';
		field.dir = 'auto';
		field.spellcheck = false;
		field.ariaLabel = _('Document name');
		field.hidden = true;
		field.addEventListener('focus', () => field.setSelectionRange(0, nameOf(field.value).length));
		field.addEventListener('change', () => this.documentNameConfirm(field.value));
		field.addEventListener('keydown', (event) => this._onKeyDown(event));
		document.getElementById('document-name')!.after(field);
		_map.on('wopiprops', () => this._offerRenaming(), _map.signal);
		app.events.on('updatepermission', () => this._offerRenaming(), _map.signal);
		// The end of a save may have been lost with the line.
		const onStatus = ({ statusType }: MapEvents['statusindicator']) =>
			statusType === 'reconnected' && this._progress && this.hideProgressBar();
		_map.on('statusindicator', onStatus, _map.signal);
		this._offerRenaming();
	}

	// --- Renaming

	private _offerRenaming(): void {
		const { wopi } = this._map;
		const mayRename = wopi._supportsRename() && Boolean(wopi.UserCanRename);
		this._field.hidden = !mayRename || !this._map.isEditMode() || window.mode.isSmallScreenDevice();
		// The host tells of its document again after each drop, and when somebody else has renamed it.
		if (!isTyping(this._field)) showText(this._field, wopi.BaseFileName ?? '');
		// It is still the page's heading.
		document.getElementById('document-name')!.classList.toggle('visuallyhidden', !this._field.hidden);
	}

	private _onKeyDown(event: KeyboardEvent): void {
		if (event.isComposing || (event.key !== 'Enter' && event.key !== 'Escape')) return;
		event.preventDefault();
		event.stopPropagation();
		if (event.key === 'Escape') this._field.value = this._map.wopi.BaseFileName ?? '';
		// The field tells of its change as it loses the keyboard.
		this._map.focus();
	}

	/** The file stays of its kind, whatever people leave out. */
	documentNameConfirm(name: string): void {
		const { BaseFileName = '' } = this._map.wopi;
		const extension = BaseFileName.slice(nameOf(BaseFileName).length);
		const wanted = name.trim();
		const filename = wanted.endsWith(extension) ? wanted : wanted + extension;
		if (wanted && filename !== BaseFileName) app.socket.sendMessage(renameFile.write({ filename }));
		else this._field.value = BaseFileName;
	}

	// --- Saves in the background

	showProgressBar(): void {
		this._note.showSaving(true);
		this._progress ??= part('progress', '', document.getElementById('document-titlebar')!);
		this._progress.id = 'document-progress';
		this._progress.ariaLabel = _('Saving...');
		this._progress.max = 100;
		this._progress.value = 0;
	}

	setProgressBarValue(percent: number): void {
		if (this._progress) this._progress.value = percent;
	}

	hideProgressBar(): void {
		this._note.showSaving(false);
		this._progress?.remove();
		this._progress = undefined;
	}
}

/** Without the extension. */
function nameOf(filename: string): string {
	return filename.replace(/\.[^.]*$/, '');
}
