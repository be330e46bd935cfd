/** Beside the document's name: whether it is saved, and since when. */

import { Params } from '../../app/Params';
import { app } from '../../core/app';
import { _ } from '../../core/translate';
import type { DocumentView } from '../../map/DocumentView';
import type { MapEvents } from '../../map/events';

export class SavedNote {
	private readonly _element = document.getElementById('document-last-saved')!;
	/** Somebody may have written before this was there. */
	private _isModified = app.file.modified;
	private _lastSaved = '';

	constructor(map: DocumentView) {
		if (Params.revHistoryEnabled) this._leadToVersions();
		map.on('updatemodificationindicator', this._onUpdate, this, map.signal);
		// The first times came before there was anybody to show them.
		map.fire('modificationindicatorinitialized');
		map.lastSaved.update();
		if (this._isModified) this._show();
	}

	/** A save in the background has begun, or is over. */
	showSaving(isSaving: boolean): void {
		if (isSaving) this._element.textContent = _('Saving...');
		else this._show();
	}

	private _onUpdate({ status, lastSaved }: MapEvents['updatemodificationindicator']): void {
		if (status) this._isModified = status === 'MODIFIED';
		if (lastSaved !== undefined) this._lastSaved = lastSaved;
		this._show();
	}

	/** Right after a save there is no time to tell. */
	private _show(): void {
		this._element.textContent = this._isModified ? _('Not saved') : this._lastSaved || _('Saved');
		this._element.hidden = false;
	}

	private _leadToVersions(): void {
		const { _element: element } = this;
		element.role = 'button';
		element.tabIndex = 0;
		const showVersions = () => app.dispatcher.dispatch('rev-history');
		element.addEventListener('click', showVersions);
		element.addEventListener('keydown', (event) => {
			if (event.key !== 'Enter' && event.key !== ' ') return;
			event.preventDefault();
			showVersions();
		});
	}
}
