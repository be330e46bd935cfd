/**
 * Builds what stands around the document and speaks to the user; `map.uiManager`. Notices and the busy text are
 * plain page elements, and so is what keeps the page from being used.
 */

import { app } from '../core/app';
import { addTopics, joinTopics } from '../core/joinTopics';
import { _ } from '../core/translate';
import { openBlockingModal } from '../dom/modal';
import type { DocumentNameInput, PhoneWizard } from '../map/controls';
import type { DocumentView } from '../map/DocumentView';
import type { MapEvents } from '../map/events';
import type { TooltipReport } from '../protocol/notices';
import type { DocumentType, HostProperties } from '../protocol/session';
import type { HostButton } from '../protocol/windowMessages/hostMessages';
import { appearance } from './appearance';
import { BusyPopup } from './BusyPopup';
import { Control } from './Control';
import { DocumentTooltip } from './DocumentTooltip';
import { type HostBar, hostWishes } from './hostWishes';
import type { DialogEvents } from './jsdialog/events';
import { JSDialogHost } from './jsdialog/host/JSDialogHost';
import { modalKinds } from './modals/modalKinds';
import { modals } from './modals/modals';
import type { Notebookbar } from './notebookbar/Notebookbar';
import { Snackbars } from './Snackbars';
import { UserList } from './UserList';

const topics = joinTopics(hostWishes, appearance, modals, modalKinds);
type Topics = typeof topics;

export interface UIManager extends Topics {}

export class UIManager extends Control {
	static {
		addTopics(UIManager, topics);
	}

	// --- What the host wants (hostWishes.ts): ids of buttons and menu entries, engine commands, tabs
	readonly customButtons: HostButton[] = [];
	readonly contextualButtons: HostButton[] = [];
	readonly hiddenButtons = new Set<string>();
	readonly disabledButtons = new Set<string>();
	readonly hiddenMenuItems = new Set<string>();
	readonly hiddenCommands = new Set<string>();
	readonly hiddenTabs = new Set<string>();
	readonly hiddenBars = new Set<HostBar>();

	documentNameInput?: DocumentNameInput;
	mobileWizard?: PhoneWizard;
	/** The page takes no input, between the map events "blockUI" and "unblockUI". */
	blockedUI = false;
	private _notebookbar?: Notebookbar;
	private readonly _earlyBarUpdates: DialogEvents['jsdialogupdate'][] = [];
	private _blockNotice?: HTMLDialogElement;
	private readonly _busyPopup = new BusyPopup();
	private readonly _snackbars = new Snackbars();
	private readonly _documentTooltip = new DocumentTooltip();

	override onAdd(map: DocumentView): void {
		const { signal } = this;
		map.on('blockUI', this.blockUI, this, signal);
		map.on('unblockUI', this.unblockUI, this, signal);
		map.on('changeuimode', this.onChangeUIMode, this, signal);
		map.on('wopiprops', this._showDocumentName, this, signal);
		this.initDarkModeFromSettings();
		window.addEventListener('browsersettingchanged', () => this.initDarkModeFromSettings(), { signal });
	}

	/** The user interface that every document has; built before the document is loaded. */
	initializeBasicUI(): void {
		const map = app.map;
		map.userList = new UserList().addTo(map);
		map.jsdialog = new JSDialogHost().addTo(map);
		map.on('showbusy', ({ label }) => this._busyPopup.show(label), this.signal);
		map.on('hidebusy', () => this._busyPopup.hide(), this.signal);
		if (window.mode.isSmallScreenDevice()) map.on('mobilewizard', this._openWithWizard, this, this.signal);
		app.serverConnectionService.onBasicUI();
	}

	/** Phones show all dialogs in it. It comes with the first of them, and brings the widgets along. */
	async loadMobileWizard(): Promise<PhoneWizard> {
		const { MobileWizard } = await import('./wizard/MobileWizard');
		this.mobileWizard ??= new MobileWizard().addTo(app.map);
		return this.mobileWizard;
	}

	private _openWithWizard(event: MapEvents['mobilewizard']): void {
		if (this.mobileWizard) return;
		this.loadMobileWizard().then(() => app.map.fire('mobilewizard', event), app.console.error);
	}

	/** For a page that only plays the presentation of what is new. */
	initializeNonInteractiveUI(): void {
		app.map.jsdialog = new JSDialogHost().addTo(app.map);
		app.serverConnectionService.onBasicUI();
	}

	/** The start screen of the desktop apps, for a page without a document. */
	initializeBackstageView(): void {
		if (window.detect(window.features.backstage)) app.map.backstageView?.show();
	}

	/** The bars and panels of the document's type. */
	initializeSpecializedUI(docType: DocumentType): void {
		app.serverConnectionService.onSpecializedUI(docType);
		this._keepForBar();
		app.map.on('statusindicator', ({ statusType }) => {
			if (statusType === 'initializationcomplete') this._showBar(docType).catch(app.console.error);
		});
	}

	/** What the server puts into the bar may come before the bar does. */
	private _keepForBar(): void {
		app.map.on('jsdialogupdate', (update) => {
			if (update.data.jsontype === 'notebookbar' && !this._notebookbar) this._earlyBarUpdates.push(update);
		});
	}

	private async _showBar(docType: DocumentType): Promise<void> {
		if (this._notebookbar || window.mode.isSmallScreenDevice() || window.mode.isInteractivePreview()) return;
		const { Notebookbar } = await import('./notebookbar/Notebookbar');
		if (docType === 'spreadsheet') (await import('./menus/functions/functionMenus')).addFunctionMenus();
		if (this._notebookbar) return;
		this._notebookbar = new Notebookbar(app.map, docType);
		for (const update of this._earlyBarUpdates.splice(0)) this._notebookbar.onJSUpdate(update);
	}

	// --- Blocking

	isUIBlocked(): boolean {
		return this.blockedUI;
	}

	/**
	 * A modal that can't be closed. The browser keeps the pointer and the keyboard away from the rest of the
	 * page, and gives the focus back to where it was at the end.
	 */
	blockUI({ message }: { message?: string }): void {
		this.blockedUI = true;
		this._blockNotice ??= openBlockingModal('blocked-ui');
		this._blockNotice.textContent = message ?? _('Please wait...');
	}

	unblockUI(): void {
		this.blockedUI = false;
		// Closing gives the focus back, even if the page that frames this one has it now.
		if (document.hasFocus()) this._blockNotice?.close();
		else this._blockNotice?.remove();
		this._blockNotice = undefined;
	}

	// --- Snackbars: short notices at the bottom, one at a time, known by their text

	/** A `timeout` of -1 keeps it until it is dismissed or closed by a call. */
	showSnackbar(
		label: string,
		action?: string,
		callback?: () => void,
		timeout?: number,
		_hasProgress = false,
		withDismiss = false,
		_focusAction = true,
		onDismiss?: () => void,
	): void {
		this._snackbars.show({ label, action, callback, timeout, withDismiss, onDismiss });
	}

	hasSnackbar(label: string): boolean {
		return this._snackbars.has(label);
	}

	closeSnackbar(): void {
		this._snackbars.close();
	}

	closeSnackbarWithLabel(label: string): void {
		this._snackbars.close(label);
	}

	/** Who types into a document that they only look at learns how to edit it, if they may. */
	showViewModeAttention(): void {
		if (app.isReadOnly() && !app.map.wopi.UserCanWrite) return;
		const shortcut = app.util.replaceCtrlAltInMac('Ctrl+Shift+E');
		const hint = _('You are currently in View mode, press {0} to edit').replace('{0}', shortcut);
		this.showSnackbar(hint, undefined, undefined, 5000);
	}

	/** The engine says something about a place in the document, until the pointer or the page moves. */
	showDocumentTooltip(report: TooltipReport): void {
		this._documentTooltip.show(report);
	}

	private _showDocumentName({ BaseFileName }: HostProperties): void {
		if (!BaseFileName) return;
		document.title = BaseFileName;
		const name = document.getElementById('document-name');
		if (name) name.textContent = BaseFileName;
	}
}
