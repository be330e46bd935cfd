/** Short notices to the user, and the state in which the page takes no input. */

import { sanitizeUrl } from '@braintree/sanitize-url';
import { showLastingNotice } from '../../app/lastingNotice';
import { app } from '../../core/app';
import { _ } from '../../core/translate';
import { closeBlockingModal, openBlockingModal } from '../../dom/modal';
import type { MapEvents } from '../../map/events';
import type { TooltipReport } from '../../protocol/notices';
import type { UIManager } from '../shell/UIManager';

export const notices = {
	isUIBlocked(this: UIManager): boolean {
		return this.blockedUI;
	},

	/**
	 * A modal that can't be closed. The browser keeps the pointer and the keyboard away from the rest of the
	 * page, and gives the focus back to where it was at the end.
	 */
	blockUI(this: UIManager, { message }: { message?: string }): void {
		this.blockedUI = true;
		this._blockMessage = message ?? _('Please wait...');
		// Nobody writes during a show, and an audience may look on. It goes on with the slides that it has.
		if (!this._map?.slideShowPresenter?._checkAlreadyPresenting()) this._showBlockNotice();
	},

	/** Also at the end of a show, if there is something to say. */
	_showBlockNotice(this: UIManager): void {
		if (!this.blockedUI) return;
		this._blockNotice ??= openBlockingModal('blocked-ui');
		this._blockNotice.textContent = this._blockMessage;
	},

	unblockUI(this: UIManager): void {
		this.blockedUI = false;
		if (this._blockNotice) closeBlockingModal(this._blockNotice);
		this._blockNotice = undefined;
	},

	// --- Snackbars: short notices at the bottom, one at a time, known by their text

	/** A `timeout` of -1 keeps it until it is dismissed or closed by a call. */
	showSnackbar(
		this: UIManager,
		label: string,
		action?: string,
		callback?: () => void,
		timeout?: number,
		hasProgress = false,
		withDismiss = false,
		/** The action would take the keyboard from who types: F6 leads there instead. */
		_focusAction = true,
		onDismiss?: () => void,
		avatarViewId?: number,
	): void {
		const buttons = { action, callback, withDismiss, onDismiss };
		this._snackbars.show({ label, ...buttons, timeout, hasProgress, avatarViewId });
	},

	/** Stays until it is closed, unless a timeout is given. */
	showProgressBar(
		this: UIManager,
		label: string,
		action?: string,
		callback?: () => void,
		timeout?: number,
		withDismiss = false,
		infinite = false,
	): void {
		const buttons = { action, callback, withDismiss };
		this._snackbars.show({ label, ...buttons, timeout: timeout || -1, hasProgress: true, infinite });
	},

	/** Per cent. */
	setSnackbarProgress(this: UIManager, value: number, infinite = false): void {
		this._snackbars.setProgress(value, infinite);
	},

	hasSnackbar(this: UIManager, label: string): boolean {
		return this._snackbars.has(label);
	},

	closeSnackbar(this: UIManager): void {
		this._snackbars.close();
	},

	closeSnackbarWithLabel(this: UIManager, label: string): void {
		this._snackbars.close(label);
	},

	showInfoBar(this: UIManager, { msg, action, actionLabel }: MapEvents['infobar']): void {
		const open = () => window.open(sanitizeUrl(action), '_blank', 'noopener');
		this.showSnackbar(msg, action && actionLabel && _(actionLabel), open, -1, false, true);
	},

	/** Said once a page, when the document is there. */
	showLegacyVyxApiSnackbarOnce(this: UIManager): void {
		if (window.hideLegacyScriptWarning || this._isLegacyScriptKnown) return;
		this._isLegacyScriptKnown = true;
		const { map } = app;
		const show = () =>
			showLastingNotice(
				_('An embedded script uses the legacy com.vyx.api VYX API, which may be removed in future releases.'),
			);
		if (map._docLoaded) show();
		else map.once('docloaded', ({ status }) => status && show(), this.signal);
	},

	/** Who types into a document that they only look at learns how to edit it, if they may. */
	showViewModeAttention(this: UIManager): void {
		if (app.isReadOnly() && !app.map.wopi.UserCanWrite) return;
		// Phones have a button with a pencil in the place of the keys.
		const key = window.mode.isSmallScreenDevice() ? '✏' : app.util.replaceCtrlAltInMac('Ctrl+Shift+E');
		const hint = _('You are currently in View mode, press {0} to edit').replace('{0}', key);
		if (this.permissionViewMode) this.permissionViewMode.showHint(hint);
		else this.showSnackbar(hint, undefined, undefined, 5000);
	},

	/** The engine says something about a place in the document, until the pointer or the page moves. */
	showDocumentTooltip(this: UIManager, report: TooltipReport): void {
		this._documentTooltip.show(report);
	},
};
