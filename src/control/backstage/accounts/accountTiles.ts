/** The accounts in the view "open", and what people do with them: add, change and remove them, and open their files. */

import { _ } from '../../../core/translate';
import type { AccountTiles } from '../openView';
import type { BackstageShell } from '../shell';
import { accountInUseDialog, addCloudDialog, cloudAddedDialog, removeConfirmDialog } from './accountDialogs';
import { accountIcon, label } from './cloudKinds';
import {
	type AccountValues,
	addAccount,
	type CloudAccount,
	changeAccount,
	getRegisteredCloudProviders,
	removeAccount,
} from './storedAccounts';

/**
 * The accounts are read from the store at each call, and the handlers of a tile keep the account
 * as it was then. That is why adding, changing and removing end with a refresh of the shell.
 */
export function accountTiles(shell: BackstageShell): AccountTiles {
	return {
		cloudTiles: getRegisteredCloudProviders().map((account) => ({
			...describe(account),
			id: account.id,
			icon: accountIcon(account.id, account.kind, 'backstage-open-tile-icon'),
			onClick: () => openFiles(account),
			onEdit: () => edit(shell, account),
		})),
		onAddCloudClick: () => add(shell),
	};
}

const describe = ({ kind, name }: AccountValues) => ({ kind, typeName: label(kind), userName: name });

/** The server's own page has them. */
function openFiles({ url }: AccountValues): void {
	// With "noopener" the server's page gets no handle on this window.
	window.open(url, '_blank', 'noopener');
}

function add(shell: BackstageShell): void {
	shell.mountDialog((close) =>
		addCloudDialog({
			initialKind: null,
			isEdit: false,
			onSubmit: (kind, name, url) => {
				const values = { kind, name, url };
				// If the browser couldn't store the account, the form stays open with what was
				// typed.
				if (!hasKept(shell, addAccount(values))) return;
				close();
				shell.refresh();
				showAdded(shell, values);
			},
			onCancel: close,
		}),
	);
}

function showAdded(shell: BackstageShell, values: AccountValues): void {
	shell.mountDialog((close) =>
		cloudAddedDialog({
			...describe(values),
			onClose: close,
			onOpen: () => {
				close();
				openFiles(values);
			},
		}),
	);
}

function edit(shell: BackstageShell, account: CloudAccount): void {
	shell.mountDialog((close) =>
		addCloudDialog({
			initialKind: account.kind,
			initialDomain: account.url,
			initialName: account.name,
			isEdit: true,
			onSubmit: (kind, name, url) => {
				// Only another address is held back while a document is open; name and kind may
				// change at any time. The texts are compared as they are, so an added slash at the
				// end counts as another address.
				if (url !== account.url && isInUse(shell, account)) {
					const message = _('Close the windows and documents of this account before you change its address.');
					showInUse(shell, message);
				} else if (hasKept(shell, changeAccount(account.id, { kind, name, url }))) {
					close();
					shell.refresh();
				}
			},
			onCancel: close,
			// Hands over the means to close this form, which stays below the question and is still
			// there after a cancel.
			onDelete: () => remove(shell, account, close),
		}),
	);
}

/** `closeEdit` ends the dialog below. */
function remove(shell: BackstageShell, account: CloudAccount, closeEdit: () => void): void {
	// Checked before the question is asked, so nobody confirms a removal that can't take place.
	if (isInUse(shell, account)) {
		showInUse(shell, _('Close the windows and documents of this account before you remove it.'));
		return;
	}
	shell.mountDialog((close) =>
		removeConfirmDialog({
			...describe(account),
			accountId: account.id,
			onCancel: close,
			onConfirm: () => {
				if (!hasKept(shell, removeAccount(account.id))) return;
				// The focus looks for a place once the tile has gone.
				shell.refresh();
				close();
				closeEdit();
			},
		}),
	);
}

function showInUse(shell: BackstageShell, message: string): void {
	shell.mountDialog((close) => accountInUseDialog({ message, onClose: close }));
}

/** Whether the open document lies there. */
function isInUse({ map }: BackstageShell, { url }: CloudAccount): boolean {
	const folder = url.endsWith('/') ? url : `${url}/`;
	const addresses = [map.options.doc, window._druvRemoteInfo?.wopiSrc];
	return addresses.some(
		(address) =>
			address &&
			URL.canParse(address, document.baseURI) &&
			new URL(address, document.baseURI).href.startsWith(new URL(folder).href),
	);
}

/**
 * Passes the result on, so that callers can tell people of the failure and stop in a single
 * condition.
 */
function hasKept(shell: BackstageShell, isKept: boolean): boolean {
	if (!isKept) shell.showSnackbar(_('The browser could not store this change.'));
	return isKept;
}
