/** A document that an app has restored after a crash says so, until it is saved or the user dismisses it. */

import { _ } from '../../core/translate';
import type { DocumentView } from '../DocumentView';

const restored = _('This document was restored. Save it to keep your latest changes.');

export class RecoveredDocument {
	/** No file has been chosen for the document, and it holds work from an earlier run. */
	private _isUnsaved =
		Boolean(window.ThisIsAMobileApp) &&
		window.vexaParams.get('draft') === '1' &&
		window.vexaParams.get('recovered') === '1';

	constructor(private readonly _map: DocumentView) {
		const { signal } = _map;
		_map.on('recovered', () => this._onRecovered(), signal);
		_map.on('recoveredsaved', () => this._onSaved(), signal);
		const onResult = ({ commandName, success }: { commandName: string; success?: boolean }) => {
			if (commandName === '.vyx:Save' && success) this._onSaved();
		};
		_map.on('commandresult', onResult, signal);
		// There is nothing to save before.
		_map.on('docloaded', ({ status }) => status && this._showBar(), signal);
		// Whoever picks a mode closes the notices. The start screen covers the document.
		_map.on('modeselected backstagehide saveascancelled', () => this._showBar(), signal);
		_map.on('backstageshow', () => this._hideBar(), signal);
	}

	private _onRecovered(): void {
		this._isUnsaved = true;
		this._showBar();
	}

	private _onSaved(): void {
		this._isUnsaved = false;
		this._hideBar();
	}

	private _showBar(): void {
		const { _map: map } = this;
		if (!this._isUnsaved || !map._docLoaded) return;
		const save = () => map.save(false, false);
		map.uiManager.showSnackbar(restored, _('Save'), save, -1, false, true, false, () => this._onSaved());
	}

	private _hideBar(): void {
		this._map.uiManager.closeSnackbarWithLabel(restored);
	}
}
