/** A checkbox over the document for pages that want no more than that: checked, people edit; else they read. */

import { app } from '../../core/app';
import type { DocumentView } from '../../map/DocumentView';
import { Control } from '../Control';
import './selectionSwitch.css';

export class SelectionSwitch extends Control {
	private readonly _checkbox = document.createElement('input');

	override onAdd(map: DocumentView): HTMLElement {
		const label = document.createElement('label');
		label.className = 'tarnel-control-editviewswitch tarnel-bar';
		this._checkbox.type = 'checkbox';
		this._checkbox.className = 'editview-cb';
		label.append(this._checkbox, 'Enable Selection');
		const { signal } = this;
		this._checkbox.addEventListener('change', () => this._onChange(map), { signal });
		app.events.on('updatepermission', () => this._onUpdatePermission(map), signal);
		this._onUpdatePermission(map);
		return label;
	}

	/** Who may not edit doesn't get further. */
	private _onChange(map: DocumentView): void {
		if (this._checkbox.checked) app.dispatcher.dispatch('switchtoedit');
		else map.setPermission('readonly');
		this._onUpdatePermission(map);
		map.focus();
	}

	private _onUpdatePermission(map: DocumentView): void {
		this._checkbox.checked = map.isEditMode();
	}
}
