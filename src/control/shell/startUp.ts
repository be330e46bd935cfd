/** The stages in which the page's chrome is built: what every document has, then what its type brings along. */

import { iconAddresses } from '../../app/icons/iconAddresses';
import { loadPart } from '../../app/loadPart';
import { FIRST_PICTURE } from '../../app/tiles/RenderManagerBase';
import { app } from '../../core/app';
import type { MapEvents } from '../../map/events';
import type { ContextMenu } from '../../protocol/contextMenu';
import type { DocumentType } from '../../protocol/session';
import { BackstageView } from '../backstage/BackstageView';
import { UserList } from '../header/UserList';
import { JSDialogHost } from '../jsdialog/host/JSDialogHost';
import type { MobileWizard } from '../phone/wizard/MobileWizard';
import type { UIManager } from './UIManager';

export const startUp = {
	/** The user interface that every document has; built before the document is loaded. */
	initializeBasicUI(this: UIManager): void {
		const map = app.map;
		document.documentElement.classList.toggle('phone', window.mode.isSmallScreenDevice());
		map.userList = new UserList().addTo(map);
		map.jsdialog = new JSDialogHost().addTo(map);
		const about = document.getElementById('about-dialog');
		if (about) map.aboutDialog = { show: () => this._showAboutDialog(about) };
		map.on('qfcontextmenu', this._openContextMenu, this, this.signal);
		map.on('morelanguages', this._openLanguages, this, this.signal);
		map.on('showbusy', ({ label }) => this._busyPopup.show(label), this.signal);
		map.on('hidebusy', () => this._busyPopup.hide(), this.signal);
		if (window.mode.isSmallScreenDevice()) map.on('mobilewizard', this._openWithWizard, this, this.signal);
		app.serverConnectionService.onBasicUI();
	},

	_showAboutDialog(template: HTMLElement): void {
		loadPart(() => import('../about/aboutDialog'))
			.then(({ showAboutDialog }) => showAboutDialog(template))
			.catch(app.console.error);
	},

	_openContextMenu(menu: ContextMenu): void {
		loadPart(() => import('../contextMenu/contextMenu'))
			.then(({ openContextMenu }) => openContextMenu(menu))
			.catch((error) => app.console.error('Skipped a context menu:', error));
	},

	_openLanguages(event: MapEvents['morelanguages']): void {
		loadPart(() => import('../modals/languageDialog'))
			.then(({ showLanguageDialog }) => showLanguageDialog(event))
			.catch(app.console.error);
	},

	/** Phones show all dialogs in it. It comes with the first of them, and brings the widgets along. */
	async loadMobileWizard(this: UIManager): Promise<MobileWizard> {
		const { MobileWizard } = await loadPart(() => import('../phone/wizard/MobileWizard'));
		this.mobileWizard ??= new MobileWizard().addTo(app.map);
		return this.mobileWizard;
	},

	_openWithWizard(this: UIManager, event: MapEvents['mobilewizard']): void {
		if (this.mobileWizard) return;
		this.loadMobileWizard().then(() => app.map.fire('mobilewizard', event), app.console.error);
	},

	/** For a page that only plays the presentation of what is new. */
	initializeNonInteractiveUI(): void {
		app.map.jsdialog = new JSDialogHost().addTo(app.map);
		app.serverConnectionService.onBasicUI();
	},

	/** The start screen of the desktop apps, for a page without a document. */
	initializeBackstageView(this: UIManager): void {
		app.map.jsdialog ??= new JSDialogHost().addTo(app.map);
		if (!window.detect(window.features.backstage)) return;
		app.map.backstageView ??= new BackstageView(app.map);
		this.initDarkModeFromSettings();
		requestAnimationFrame(() => app.map.backstageView?.show());
	},

	/** The layer of the document's type calls it when it is added. */
	initializeSpecializedUI(this: UIManager, docType: DocumentType): void {
		app.console.debug(`UIManager: initialize specialized UI for: ${docType}`);
		document.body.dataset.doctype = docType;
		if (window.detect(window.features.backstage)) app.map.backstageView ??= new BackstageView(app.map);
		if (window.mode.isInteractivePreview()) {
			this.reportToggleState('showannotations', false);
			return;
		}
		if (window.vexaParams.get('welcome')) {
			app.map.once('docloaded', () => app.dispatcher.dispatchKey('presentinwindow'));
			return;
		}
		// For the style sheets of integrators.
		if (app.map.wopi.EnableShare) document.body.dataset.integratorsidebar = 'true';
		if (!window.mode.isSmallScreenDevice()) this._reserveStatusBar();
		this.reservePanesForLoad();
		if (!this.getBooleanDocTypePref('ShowToolbar', true)) this.collapseNotebookbar();
		if (docType !== 'spreadsheet') this.initializeComments();
		this.keepOwnSwitches();
		if (docType === 'text') {
			this.initializeRuler();
			this.initializeFormattingMarks();
			this.initializeResolvedComments();
		} else if (docType === 'spreadsheet') {
			this.reportToggleState('columnrowhighlight', this.getHighlightMode());
			document.getElementById('spreadsheet-toolbar')!.classList.remove('hidden');
		} else if (docType === 'presentation') {
			this.reportToggleState('presenterconsole', this.shouldShowPresenterConsole());
			this.reportToggleState('presenttoall', this.shouldPresentToAll());
		}
		app.map.once('docloaded', () => this.showAccessibilityStatementNotice());
		app.map.on('statusindicator', ({ statusType }) => {
			if (statusType !== 'initializationcomplete') return;
			setTimeout(() => this._addPageControls(docType).catch(app.console.error), FIRST_PICTURE);
		});
		app.serverConnectionService.onSpecializedUI(docType);
	},

	/** Only deployments with a statement have something to say. */
	showAccessibilityStatementNotice(): void {
		const { accessibilityStatementUrl: url } = window;
		if (!url || !window.mode.isSmallScreenDevice()) return;
		loadPart(() => import('../notices/AccessibilityNotice'))
			.then(({ AccessibilityNotice }) => AccessibilityNotice.show(url))
			.catch(app.console.error);
	},

	/** Nobody waits for the bars to read or to write: they come behind the document's first picture, which they would hold up. */
	async _addPageControls(this: UIManager, docType: DocumentType): Promise<void> {
		if (this.commandBars) return;
		const [{ addPageControls }] = await Promise.all([
			loadPart(() => import('./pageControls')),
			iconAddresses.loadIcons(),
		]);
		await addPageControls(this, docType);
	},
};
