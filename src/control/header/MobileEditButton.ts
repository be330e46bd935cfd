/** Phones open documents for reading. This button over the document is the way to editing. */

import { QFUtil } from '../../app/QFUtil';
import { app } from '../../core/app';
import { _ } from '../../core/translate';
import type { DocumentView } from '../../map/DocumentView';
import './mobileEditButton.css';

export class MobileEditButton {
	private readonly _element = document.createElement('button');

	constructor(private readonly _map: DocumentView) {
		const { _element: button } = this;
		button.id = 'mobile-edit-button';
		button.type = 'button';
		button.ariaLabel = _('Edit');
		const icon = document.createElement('img');
		icon.alt = '';
		QFUtil.setImage(icon, 'lc_edit.svg', _map);
		button.append(icon);
		button.addEventListener('click', () => app.dispatcher.dispatch('switchtoedit'));
		document.getElementById('document-container')?.append(button);
		app.events.on('updatepermission', () => this._follow(), _map.signal);
		_map.on('wopiprops', () => this._follow(), _map.signal);
		this._follow();
	}

	private _follow(): void {
		const mayEdit = !app.isReadOnly() || this._map.wopi.UserCanWrite;
		this._element.hidden = !mayEdit || !this._map.isReadOnlyMode();
	}
}
