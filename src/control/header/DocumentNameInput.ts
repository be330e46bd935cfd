/**
 * The document's name in the header, with how it stands with saving; `uiManager.documentNameInput`. Where the host
 * lets people rename the document, they write another name there.
 */

import { _ } from '../../core/translate';
import type { DocumentNameInput as DocumentNameInputControl } from '../../map/controls';
import type { DocumentView } from '../../map/DocumentView';
import { part } from '../jsdialog/layout/frames';
import { SavedNote } from './SavedNote';
import './documentName.css';

export class DocumentNameInput implements DocumentNameInputControl {
	private readonly _note: SavedNote;
	private _progress?: HTMLProgressElement;

	constructor(map: DocumentView) {
		this._note = new SavedNote(map);
	}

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
