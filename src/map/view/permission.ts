/** The kind of document, and whether this view edits it. */

import { app, type Permission } from '../../core/app';
import { type DocumentType, viewReadOnly } from '../../protocol/session';
import type { DocumentView } from '../DocumentView';

export const permission = {
	/** Nothing before the first status message. */
	getDocType(this: DocumentView): DocumentType | undefined {
		return this._docLayer?._docType;
	},

	isText(this: DocumentView): boolean {
		return this.getDocType() === 'text';
	},

	isPresentationOrDrawing(this: DocumentView): boolean {
		const type = this.getDocType();
		return type === 'presentation' || type === 'drawing';
	},

	isEditMode(this: DocumentView): boolean {
		return this._permission === 'edit';
	},

	/** The view only reads, which the user may have chosen; `app.isReadOnly()` says what the user may do. */
	isReadOnlyMode(this: DocumentView): boolean {
		return this._permission === 'readonly';
	},

	/**
	 * The host stores nothing that this user writes, except comments where it says so. The layer takes the permission
	 * when it comes later.
	 */
	_onlyLetRead(this: DocumentView): void {
		app.setPermission('readonly');
		app.setCommentEditingPermission(this.wopi.UserCanComment === true);
		if (this.isEditMode()) this.setPermission('readonly');
	},

	/** Who may edit begins by reading on phones, where every touch would write, and in documents of some types. */
	_shouldStartReadOnly(this: DocumentView): boolean {
		const extension = /\.([^.]+)$/.exec(this.wopi.BaseFileName ?? '')?.[1] ?? '';
		return window.mode.isSmallScreenDevice() || app.isViewModeExtension(extension);
	},

	/** The user wants to edit. Where the host lets them, they may, even if they came to read. */
	_switchToEditMode(this: DocumentView): void {
		if (app.isReadOnly()) app.setPermission('edit');
		app.socket.sendMessage(viewReadOnly.write('false'));
		this.setPermission('edit');
	},

	/** Switches the view. "view" is what an error that stops editing leaves. */
	setPermission(this: DocumentView, value: Permission): void {
		if (value !== 'edit') {
			this._enterReadOnlyMode(value);
			return;
		}
		this._permission = value;
		app.events.fire('updatepermission', { perm: value });
	},

	_enterReadOnlyMode(this: DocumentView, permission: Permission): void {
		this.fire('closealldialogs');
		this.acceptPendingCellEdit();
		this._permission = permission;
		if (this._docLayer) {
			this._docLayer._onUpdateCursor();
			this._docLayer._clearSelections();
		}
		app.events.fire('updatepermission', { perm: permission });
		this.fire('closemobilewizard');
		if (this._docLoaded && this._docLayer) app.socket.sendMessage(viewReadOnly.write('true'));
		if (window.ThisIsTheAndroidApp) window.postMobileMessage?.('EDITMODE off');
	},
};
