/**
 * Who owns the keyboard: the document, a dialog window that the server paints, or the formula bar. The
 * keys themselves always go to the hidden text input.
 */

import { app } from '../../core/app';
import { isDnDActive } from '../../dom/rowDrag';
import { TextInput } from '../../layer/marker/TextInput';
import type { DocumentType } from '../../protocol/session';
import type { DialogHost } from '../controls';
import type { DocumentView } from '../DocumentView';
import type { MapEvents } from '../events';

export const focus = {
	/**
	 * Makes the text input, as soon as the first status message has come. The layer that is added after it
	 * announces the permission that lets it take input.
	 */
	initTextInput(this: DocumentView, docType: DocumentType): void {
		this._textInput = new TextInput();
		this.addLayer(this._textInput);
		this.screenReading.begin(docType);
	},

	/**
	 * Gives the focus to the text input, unless a text elsewhere is being edited. On phones `acceptInput` also opens
	 * the on-screen keyboard.
	 */
	focus(this: DocumentView, acceptInput?: boolean): void {
		if (!this.editedText?.focus()) this._textInput?.focus(acceptInput);
	},

	/** What was edited elsewhere is over: people go on in the document. */
	focusDocument(this: DocumentView): void {
		this.editedText?.release();
		this.focus();
	},

	/** A modal has given the focus back. A button that has opened it would take the next word. */
	focusAfterModal(this: DocumentView): void {
		const { activeElement } = document;
		if (activeElement === document.body || activeElement instanceof HTMLButtonElement) this.focus();
	},

	blur(this: DocumentView): void {
		this._textInput?.blur();
	},

	hasFocus(this: DocumentView): boolean {
		return Boolean(this._textInput) && document.activeElement === this._textInput.activeElement();
	},

	/** Whether the on-screen keyboard may show; the focus stays where it is. */
	setAcceptInput(this: DocumentView, acceptInput: boolean): void {
		this._textInput?._setAcceptInput(acceptInput);
	},

	canAcceptKeyboardInput(this: DocumentView): boolean {
		return this._textInput?.canAcceptKeyboardInput() ?? false;
	},

	setWinId(this: DocumentView, id: number | string): void {
		this._winId = Number.parseInt(String(id), 10);
	},

	getWinId(this: DocumentView): number {
		return this.tavloInputBarHasFocus() ? 0 : this._winId;
	},

	/** True when what is typed goes into the document. */
	editorHasFocus(this: DocumentView): boolean {
		return this.getWinId() === 0 && !this.tavloInputBarHasFocus() && !this._iframeDialog;
	},

	tavloInputBarHasFocus(this: DocumentView): boolean {
		return this.formulabar?.hasFocus() ?? false;
	},

	showTavloInputBar(this: DocumentView): void {
		this.formulabar?.showFormulabar();
	},

	/** Takes over a half-typed cell, which would be lost when the page goes away or stops editing. */
	acceptPendingCellEdit(this: DocumentView): void {
		if (this.getDocType() !== 'spreadsheet') return;
		if (app.file.textCursor.visible || this.tavloInputBarHasFocus()) app.dispatcher.dispatch('acceptformula');
	},

	/** A search runs in the document. */
	isSearching(this: DocumentView): boolean {
		return this._isSearching;
	},

	/** Takes the marks off what was found. */
	cancelSearch(this: DocumentView): void {
		this._docLayer?._clearSearchResults();
	},

	_changeFocusWidget(
		this: DocumentView,
		dialog: DialogHost | undefined,
		winId: number,
		acceptInput?: boolean,
	): void {
		this.setWinId(winId);
		this._activeDialog = dialog;
		if (!this._loaded) return;
		this._isSearching = false;
		if (this.editorHasFocus()) {
			this._docLayer?._updateCursorAndOverlay();
		} else if (acceptInput !== undefined) {
			// The text input still gets the keys; the caret is in the dialog.
			this.focus(acceptInput);
			this._textInput?.hideCursor();
		}
	},

	_onEditorGotFocus(this: DocumentView): void {
		this._changeFocusWidget(undefined, 0);
	},

	_onChangeFocusWidget(this: DocumentView, event: MapEvents['changefocuswidget']): void {
		if (event.winId === 0) this._onEditorGotFocus();
		else this._changeFocusWidget(event.dialog, event.winId, event.acceptInput);
	},

	_followWindowFocus(this: DocumentView): void {
		const { signal } = this;
		window.addEventListener('blur', () => this._onLostFocus(), { signal });
		window.addEventListener('focus', () => this._onGotFocus(), { signal });
		window.addEventListener('pagehide', () => this._onPageHide(), { signal });
	},

	/** Gives the keyboard back to who had it, as the browser's tab has the focus again. */
	_onGotFocus(this: DocumentView): void {
		if (this.editorHasFocus()) this.fire('editorgotfocus');
		else this._activeDialog?.focus(this.getWinId());
		app.idleHandler._activate();
	},

	_onLostFocus(this: DocumentView): void {
		window.prefs.sendPendingBrowserSettingsUpdate();
		if (!isDnDActive()) app.idleHandler._deactivate();
	},

	/** Sends what is still to be stored. Reloading, following a link and closing the tab fire no "blur". */
	_onPageHide(this: DocumentView): void {
		window.prefs.sendPendingBrowserSettingsUpdate();
	},
};
