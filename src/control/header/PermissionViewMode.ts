/**
 * The switch in the header between viewing, editing and reviewing; `uiManager.permissionViewMode`. Who may never write
 * sees a badge in its place. Beside it stands the button for sharing.
 */

import { QFUtil } from '../../app/QFUtil';
import { app } from '../../core/app';
import { _ } from '../../core/translate';
import type { DocumentView } from '../../map/DocumentView';
import { JSDialogBuilder } from '../jsdialog/builder/JSDialogBuilder';
import type { DropdownEntry } from '../jsdialog/dropdown/DropdownEntry';
import { customToolItem, menuButton, type ToolButton } from '../toolButtons/toolButton';
import { Tooltip } from '../tooltips/Tooltip';
import { ReviewModeMachine } from './ReviewModeMachine';
import { ViewModeHint } from './ViewModeHint';
import './viewMode.css';

type Mode = 'view' | 'edit' | 'review';

/**
 * `name` stands on the switch and `entry` in its menu. The texts are translated once, as the
 * module loads.
 */
const modes: Record<Mode, { name: string; entry: string; icon: string }> = {
	view: { name: _('Viewing'), entry: _('Viewing Mode'), icon: 'lc_view.svg' },
	edit: { name: _('Editing'), entry: _('Editing Mode'), icon: 'lc_edit.svg' },
	review: { name: _('Reviewing'), entry: _('Review Mode'), icon: 'lc_changesmenu.svg' },
};

/**
 * The mode isn't stored here. A pick changes the map's permission and the state of `reviewMode`,
 * and both report back to `updateReadonlyIndicator`, which works out the mode from the two and
 * redraws the header.
 */
export class PermissionViewMode {
	readonly reviewMode: ReviewModeMachine;
	readonly viewModeContainer = document.getElementById('viewMode');
	readonly viewModeDropdown = createHolder('viewModeDropdown');
	private readonly _shareAsContainer = createHolder('shareAsContainer');
	private readonly _readonlyIndicator = createBadge();
	/**
	 * Fields are set up in order, so this has to stay below the dropdown it gets.
	 */
	private readonly _hint = new ViewModeHint(this.viewModeDropdown);
	private readonly _builder: JSDialogBuilder;
	private readonly _entries: DropdownEntry[];
	private readonly _button: ToolButton;

	constructor(private readonly _map: DocumentView) {
		this.reviewMode = new ReviewModeMachine(_map, () => this.updateReadonlyIndicator());
		this._builder = new JSDialogBuilder({
			map: _map,
			cssClass: 'notebookbar',
			// The last argument is the `id` of the picked entry, which is why entries have modes
			// for ids.
			callback: (_type, event, _object, mode) => event === 'select' && this.handleModeSelection(mode as Mode),
		});
		// Only texts can be reviewed. `ReviewModeMachine` holds to the same rule when it follows
		// the engine.
		const offered: Mode[] = _map.isText() ? ['view', 'edit', 'review'] : ['view', 'edit'];
		this._entries = offered.map((id) => ({ id, text: modes[id].entry, icon: modes[id].icon }));
		this._button = this._buildUI();
		this._buildShareButton();

		const { signal } = _map;
		app.events.on('updatepermission', () => this._followPermission(), signal);
		_map.on('docloaded', this.updateReadonlyIndicator, this, signal);
		// Comes after the button is built, since a change of state redraws it through the callback
		// given above.
		this.reviewMode.start();
		this.updateReadonlyIndicator();
	}

	private _buildUI(): ToolButton {
		this.viewModeContainer?.append(this._readonlyIndicator, this.viewModeDropdown);
		Tooltip.attachEventListener(this._readonlyIndicator, this._map);
		const data = {
			id: 'viewModeDropdownButton',
			type: 'menubutton',
			text: modes.view.name,
			tooltip: _('Permission Mode'),
			icon: modes.view.icon,
			inlineLabel: true,
			menu: this._entries,
		};
		const built = menuButton(this.viewModeDropdown, data, this._builder);
		built.button.accessKey = 'VM';
		return built;
	}

	private _buildShareButton(): void {
		document.getElementById('closebuttonwrapperseparator')?.before(this._shareAsContainer);
		const data = {
			id: 'shareas',
			type: 'customtoolitem',
			text: _('Share'),
			inlineLabel: true,
		};
		customToolItem(this._shareAsContainer, data, this._builder);
	}

	// --- Picking a mode

	handleModeSelection(mode: Mode): void {
		const { _map: map, reviewMode } = this;
		// An error has ended all editing.
		if (map._permission === 'view') return;
		// While a review is requested the view still reads, so the current mode is "view". Picking
		// "view" then must get through to take the request back.
		if (mode === this._current && !reviewMode.is('Requested')) return;
		map.uiManager.closeSnackbar();
		this._hint.hide();
		map.fire('modeselected', { mode });
		// Comes before the permission changes. A reader's request has to be waiting when the
		// permission to edit arrives. Leaving as the user's own pick also stops the recording,
		// whereas losing the permission first would turn the review off without that.
		if (mode === 'review') reviewMode.request();
		else reviewMode.leave();
		if (mode === 'view') {
			if (!map.isReadOnlyMode()) map.setPermission('readonly');
		} else if (!map.isEditMode()) map._switchToEditMode();
		// The menu has gone, and the keyboard with it.
		map.focus();
	}

	/** Says at the switch how to get out of the mode. */
	showHint(text: string): void {
		this._hint.show(text);
	}

	private _followPermission(): void {
		// The machine goes first, because the mode shown depends on its state. The redraw is still
		// needed after it, as a permission can change without any step of the machine.
		this.reviewMode.followPermission();
		this.updateReadonlyIndicator();
	}

	/**
	 * The permission counts before the review: a requested review shows as "view" until editing is
	 * allowed, and one that is starting already shows as "review".
	 */
	private get _current(): Mode {
		if (!this._map.isEditMode()) return 'view';
		return this.reviewMode.isReviewing() ? 'review' : 'edit';
	}

	// --- What the header shows

	updateReadonlyIndicator(): void {
		// Until then the badge and the switch both stay hidden, as they were made. The "docloaded"
		// event brings the first real update.
		if (!this._map._docLoaded) return;
		const isStrict = this._isStrictReadonly();
		this._readonlyIndicator.hidden = !isStrict;
		this.viewModeDropdown.hidden = isStrict;
		const current = this._current;
		const { container, button, label } = this._button;
		container.dataset.mode = current;
		label!.textContent = modes[current].name;
		QFUtil.setImage(button.querySelector('img')!, modes[current].icon, this._map);
		// The menu was given these same objects, so the mark is set on them rather than on copies.
		for (const entry of this._entries) entry.selected = entry.id === current;
		this.updateShareButton();
	}

	/** The ribbon has a button for it too, which people without any ribbon need here. */
	updateShareButton(): void {
		const isCompact = this._map.uiManager.getCurrentMode() === 'classic';
		// With the ribbon, somebody who can edit doesn't get this button, but a strict reader
		// does. Without `EnableShare` it is hidden from both.
		this._shareAsContainer.hidden = !this._map.wopi.EnableShare || !(isCompact || this._isStrictReadonly());
	}

	private _isStrictReadonly(): boolean {
		// Somebody who reads now but can write by the host's word isn't strict, and keeps the
		// switch as the way to editing.
		return !this._map.isEditMode() && app.isReadOnly() && !this._map.wopi.UserCanWrite;
	}
}

function createHolder(id: string): HTMLElement {
	const holder = document.createElement('div');
	holder.id = id;
	holder.className = `${id} notebookbar`;
	holder.hidden = true;
	return holder;
}

function createBadge(): HTMLElement {
	const badge = document.createElement('div');
	badge.id = 'readonlyMode';
	badge.textContent = _('Read-only');
	badge.dataset.vexatip = _('Permission Mode');
	badge.hidden = true;
	return badge;
}
