/**
 * Phones open documents for reading. A button over the document is the way to editing, and in its place whoever edits
 * slides has one that adds a slide.
 */

import { _VYX } from '../../app/commandTexts/commandLabel';
import { QFUtil } from '../../app/QFUtil';
import { app } from '../../core/app';
import { _ } from '../../core/translate';
import type { DocumentView } from '../../map/DocumentView';
import './mobileEditButton.css';

/**
 * Both buttons are made once and then only shown or hidden by `_follow`, whenever the permission
 * or the host's properties change.
 */
export class MobileEditButton {
	private readonly _edit: HTMLElement;
	private readonly _addSlide?: HTMLElement;

	constructor(private readonly _map: DocumentView) {
		this._edit = this._makeButton('mobile-edit-button', _('Edit'), 'lc_edit.svg', 'switchtoedit');
		// Other documents have no slides to add, so `_addSlide` stays undefined for them. Drawings
		// get another label but the same action.
		if (_map.isPresentationOrDrawing()) {
			const name = _map.getDocType() === 'drawing' ? 'InsertPage' : 'InsertSlide';
			const label = _VYX(`.vyx:${name}`, _map.getDocType());
			this._addSlide = this._makeButton('mobile-slide-button', label, 'lc_insertpage.svg', 'insertpage');
		}
		app.events.on('updatepermission', () => this._follow(), _map.signal);
		_map.on('wopiprops', () => this._follow(), _map.signal);
		this._follow();
	}

	private _makeButton(id: string, label: string, image: string, action: string): HTMLElement {
		const button = document.createElement('button');
		button.id = id;
		button.className = 'mobile-document-button';
		button.type = 'button';
		button.ariaLabel = label;
		const icon = document.createElement('img');
		// The button has its label already, and a text here would be read out twice.
		icon.alt = '';
		QFUtil.setImage(icon, image, this._map);
		button.append(icon);
		button.addEventListener('click', () => app.dispatcher.dispatch(action));
		document.getElementById('document-container')?.append(button);
		return button;
	}

	private _follow(): void {
		// The host's word that the user can write is enough, even while the document is read-only
		// for now. Somebody with neither gets no button, and nor does a view that has left
		// read-only mode.
		const mayEdit = !app.isReadOnly() || this._map.wopi.UserCanWrite;
		this._edit.hidden = !mayEdit || !this._map.isReadOnlyMode();
		if (this._addSlide) this._addSlide.hidden = !this._map.isEditMode();
	}
}
