/** Keeps the page in step with what the server reports of the document and of its commands. */

import { app, type Permission } from '../../core/app';
import { _ } from '../../core/translate';
import { commandValuesRequest } from '../../protocol/input';
import { viewReadOnly } from '../../protocol/session';
import type { DocumentView } from '../DocumentView';
import type { MapEvents } from '../events';

export const commandStates = {
	_onUpdatePermission(this: DocumentView, permission: Permission): void {
		this.initialization.meet('updatepermission');
		const { mode } = window;
		const bars = [
			this._container.parentElement,
			mode.isDesktop() || mode.isTablet() ? document.getElementById('toolbar-wrapper') : null,
			document.querySelector('.main-nav'),
			document.getElementById('main-menu'),
			document.getElementById('presentation-controls-wrapper'),
		];
		for (const bar of bars) bar?.classList.toggle('readonly', permission === 'readonly');
	},

	_onDocLayerInit(this: DocumentView): void {
		this.initialization.meet('doclayerinit');
		if (!window.mode.isSmallScreenDevice()) return;
		document.getElementById('document-container')?.classList.add('mobile');
		this.showTavloInputBar();
	},

	_onToolbarCommandValues(this: DocumentView, event: MapEvents['updatetoolbarcommandvalues']): void {
		if (event.commandName === '.vyx:StyleApply') this.initialization.meet('StyleApply');
		else if (event.commandName === '.vyx:CharFontName') this.initialization.meet('CharFontName');
	},

	_onModifiedStatus(this: DocumentView, modified: boolean): void {
		app.file.modified = modified;
		this._everModified ||= modified;
		this.saveState?.showModifiedStatus(modified);
		this.fire('postMessage', { msgId: 'Doc_ModifiedStatus', args: { Modified: modified } });
		// A document that was only opened shows neither.
		if (this._everModified) {
			this.fire('updatemodificationindicator', { status: modified ? 'MODIFIED' : 'SAVED' });
		}
	},

	/** The server tells a new view only of a document with changes that aren't saved. */
	_takeForUnchanged(this: DocumentView): void {
		if (!app.file.modified) return;
		this.fire('commandstatechanged', { commandName: '.vyx:ModifiedStatus', state: 'false' });
	},

	/** Opens the box for a comment on what is selected, or on where the caret stands. */
	insertComment(this: DocumentView): void {
		app.dispatcher.dispatch('insertcomment');
	},

	/** Opens the box for a comment in a spreadsheet that others can answer. */
	insertThreadedComment(this: DocumentView): void {
		app.dispatcher.dispatch('insertthreadedcomment');
	},

	/** Shows comments or hides them, also in the next documents. */
	showComments(this: DocumentView, show: boolean): void {
		this.uiManager.reportToggleState('showannotations', show);
		this.uiManager.setDocTypePref('ShowAnnotations', show);
	},

	showResolvedComments(this: DocumentView, show: boolean): void {
		const isAnyShown = this.stateChangeHandler.statusOf('showannotations').isOn !== false;
		if (show && !isAnyShown) this.showComments(true);
		this.sendVyxCommand('.vyx:ShowResolvedAnnotations');
		this.uiManager.setDocTypePref('ShowResolved', show);
	},

	_onSaveResult(this: DocumentView, event: MapEvents['commandresult']): void {
		if (event.commandName !== '.vyx:Save') return;
		if (event.success) this.saveState?.showSavedStatus();
		else this.saveState?.showSaveFailedStatus();
	},

	/** The languages that text can be marked with: "name;code". */
	_onLanguages(this: DocumentView, event: MapEvents['commandvalues']): void {
		if (event.commandName !== '.vyx:LanguageStatus' || !Array.isArray(event.commandValues)) return;
		app.languages = event.commandValues.map((language) => {
			const [neutral, iso = ''] = String(language).split(';');
			return { translated: _(neutral), neutral, iso };
		});
		this.fire('languagesupdated');
	},

	/** Begins with the document, or goes on with it after a drop. False says that it can't be loaded. */
	_onDocLoaded(this: DocumentView, { status }: MapEvents['docloaded']): void {
		this._docLoaded = status;
		if (!status) return;
		app.dispatcher = new app.definitions.dispatcher();
		// Later, after a drop, somebody may be typing into the page that frames this one.
		if (!this._docLoadedOnce && !document.hasFocus()) {
			this.fire('editorgotfocus');
			this.focus();
		}
		// After a drop the user may still be away.
		if (!this._docLoadedOnce) {
			app.idleHandler.notifyActive();
			app.idleHandler._activate();
		}
		this._docLoadedOnce = true;
		if (window.ThisIsTheAndroidApp) window.postMobileMessage?.('hideProgressbar');
		app.activeDocument.activeLayout.sendClientVisibleArea(true);
		app.serverConnectionService.onDocumentLoaded();
		if (!this.isEditMode()) app.socket.sendMessage(viewReadOnly.write('true'));
		app.socket.sendMessage(commandValuesRequest.write({ command: '.vyx:SecurityLabel' }));
		if (!window.mode.isSmallScreenDevice()) this.lastSaved.begin();
	},

	/** The document layer calls it once it is on the map. */
	sendInitVYXCommands(this: DocumentView): void {
		this.sendInitNotebookbarCommands();
	},

	sendInitNotebookbarCommands(this: DocumentView): void {
		app.socket.sendMessage(commandValuesRequest.write({ command: '.vyx:LanguageStatus' }));
		this._docLayer._getToolbarCommandsValues();
	},
};
