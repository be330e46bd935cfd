/**
 * Shows on the save button how a save fares; `map.saveState`. Bars come and go, and each brings a button of its own: it
 * takes over the state of the last one.
 */

import { app } from '../../core/app';
import { _ } from '../../core/translate';
import type { DocumentView } from '../../map/DocumentView';
import type { MapEvents } from '../../map/events';
import type { WidgetJSON } from '../../protocol/dialogs/widgets';
import type { JSDialogBuilder } from '../jsdialog/builder/JSDialogBuilder';
import { widget } from '../jsdialog/builder/widgetTable';
import { customToolItem } from '../toolButtons/toolButton';
import './saveState.css';

/** Milliseconds: an answer that comes later is to another save than the user's own. */
const USER_SAVE_MATCH_WINDOW_MS = 30_000;
const SAVED_TIME = 2000;
const SAVED_TOOLTIP_DURATION_MS = 3000;

/** Classes of the button. Without one there is nothing to save. */
type Status = 'savemodified' | 'saving' | 'saved' | undefined;

export class SaveState {
	private _button?: HTMLElement;
	private _status: Status;
	/** When the user asked for a save that hasn't been answered; 0 for never. */
	private _userSaveTime = 0;
	private _savedTimer?: number;

	constructor(private readonly _map: DocumentView) {
		if (app.file.modified) this._status = 'savemodified';
		_map.on('statusindicator', this._onStatus, this, _map.signal);
	}

	/** The answer to a save may have been lost with the line. */
	private _onStatus({ statusType }: MapEvents['statusindicator']): void {
		if (statusType === 'reconnected' && this._status === 'saving') this.showSaveFailedStatus();
	}

	/** From now on it is the one that people see. */
	takeButton(button: HTMLElement): void {
		this._button = button;
		button.insertAdjacentHTML('beforeend', spinner);
		this._setStatus(this._status);
	}

	/** Called just before the engine is asked to save because the user wants it. */
	markUserSave(): void {
		this._userSaveTime = Date.now();
		this.showSavingStatus();
	}

	/** Without changes there is nothing to wait for. */
	showSavingStatus(): void {
		if (this._status === 'savemodified' && !window.mode.isSmallScreenDevice()) this._setStatus('saving');
	}

	/** A change that was made meanwhile isn't saved. */
	showSavedStatus(): void {
		if (this._status !== 'saving') return;
		this._setStatus('saved');
		const isOwn = Date.now() - this._userSaveTime < USER_SAVE_MATCH_WINDOW_MS;
		if (isOwn && this._button?.checkVisibility()) {
			this._map.tooltip?.showFor(this._button, _('Saved'), SAVED_TOOLTIP_DURATION_MS);
		}
		this._userSaveTime = 0;
		this._savedTimer = app.timerRegistry.setTimeout(
			'savedstatushide',
			() => this._setStatus(undefined),
			SAVED_TIME,
		);
	}

	showModifiedStatus(isModified: boolean): void {
		if (isModified) this._setStatus('savemodified');
		// Somebody else has saved it, or the changes are undone.
		else if (this._status === 'savemodified') this._setStatus(undefined);
	}

	showSaveFailedStatus(): void {
		this._userSaveTime = 0;
		this._setStatus(app.file.modified ? 'savemodified' : undefined);
	}

	private _setStatus(status: Status): void {
		app.timerRegistry.clearTimeout(this._savedTimer);
		this._status = status;
		if (!this._button) return;
		this._button.classList.remove('savemodified', 'saving', 'saved');
		if (status) this._button.classList.add(status);
		const isBusy = status === 'saving' || status === 'saved';
		this._button.toggleAttribute('disabled', isBusy);
	}
}

const spinner = `<svg class="save-spinner" viewBox="0 0 24 24" aria-hidden="true">
	<circle class="save-spinner-track" cx="12" cy="12" r="10.5"/>
	<g class="save-spinner-turn"><circle class="save-spinner-arc" cx="12" cy="12" r="10.5" pathLength="100"/></g>
</svg>`;

function saveButton(parent: HTMLElement, data: WidgetJSON, builder: JSDialogBuilder): boolean {
	customToolItem(parent, data, builder);
	(builder.map.saveState as SaveState | undefined)?.takeButton(parent.lastElementChild as HTMLElement);
	return false;
}

export const saveWidgets = [widget('savebutton', saveButton)];
