/** The dialogs around cloud accounts. */

import { _ } from '../../../core/translate';
import { h } from '../../../dom/markup';
import { errorLine, field, formActions, modalForm, submitButton, textField } from '../modalForm';
import { openTile } from '../openView';
import { modalShell, type Overlay, publishBuilders, removeActions } from '../shared';
import { accountIcon, icon } from './cloudKinds';
import { kindDropdown } from './kindDropdown';

/**
 * The hint below the name field states this number in its own text, so the two have to change
 * together.
 */
const LONGEST_NAME = 40;
const EXAMPLE_ADDRESS = 'https://cloud.example.org';

/**
 * What the caller provides for adding or editing an account. The form itself stores nothing and
 * doesn't close: both are up to the callbacks.
 */
interface AccountForm {
	/** Null for a new account. */
	initialKind: string | null;
	initialDomain?: string;
	initialName?: string;
	isEdit: boolean;
	onSubmit: (kind: string, name: string, url: string) => void;
	onCancel: () => void;
	onDelete?: () => void;
}

/**
 * One form for two purposes: isEdit changes the title and the main button, and together with
 * onDelete it adds the section for removing the account. The values go to onSubmit only after
 * address and name have passed the checks in submit().
 */
export function addCloudDialog(props: AccountForm): Overlay {
	const { isEdit, onCancel, onDelete } = props;
	const labelId = 'backstage-add-cloud-type-label';
	const dropdown = kindDropdown(props.initialKind, labelId);
	const address = textField({
		value: props.initialDomain ?? '',
		placeholder: _('Enter server URL'),
		required: true,
	});
	const name = textField({
		value: props.initialName ?? '',
		placeholder: _('Enter display name'),
		required: true,
		maxLength: LONGEST_NAME,
	});
	const error = errorLine();

	const submit = () => {
		let url = address.value.trim();
		if (url && !/^[a-z][a-z\d+.-]*:\/\//i.test(url)) {
			url = `https://${url}`;
			// Shows people the address that will be kept.
			address.value = url;
		}
		const nameText = name.value.trim();
		// The checks go from the top of the form down, and the first that fails gets the focus and
		// ends the attempt.
		if (!url) {
			address.focus();
			return;
		}
		if (!isWebAddress(url)) {
			error.textContent = _('Enter a web address, such as %1.').replace('%1', EXAMPLE_ADDRESS);
			address.focus();
			return;
		}
		// The address is fine by now, so an earlier complaint has to go even if the name is still
		// missing.
		error.textContent = '';
		// A name of nothing but spaces has been trimmed to an empty one and counts as missing.
		if (nameText) props.onSubmit(dropdown.getValue(), nameText, url);
		else name.focus();
	};

	// The field is not in the document until the caller has mounted the returned dialog, and
	// focusing it earlier would do nothing.
	setTimeout(() => address.focus());
	return modalShell({
		titleId: 'backstage-add-cloud-title',
		title: isEdit ? _('Edit account') : _('Add new account'),
		onDismiss: onCancel,
		children: modalForm(submit, [
			<div class="backstage-modal-field">
				<span class="backstage-modal-field-label" id={labelId}>
					{_('Type')}
				</span>
				{dropdown.element}
			</div>,
			field(_('Server URL'), address, error),
			field(
				_('Display name'),
				name,
				<div class="backstage-modal-hint">
					{_('Name displayed in your cloud list (max. 40 characters).')}
				</div>,
			),
			...(isEdit && onDelete ? [dangerSection(onDelete)] : []),
			formActions(onCancel, submitButton(isEdit ? _('Save changes') : _('Add Account'))),
		]),
	});
}

/** Letters of other scripts can pass for those of a server that people know. */
export function isWebAddress(text: string): boolean {
	// The letters are checked in the text as typed, because URL turns a foreign host name into
	// plain ASCII ("xn--…") and would hide the difference. A Cyrillic "о" in "cloud" has code
	// point 1086, so that address is refused; so is one with an umlaut in its path. Parsing is
	// tried first, as new URL() throws on other text.
	if (!URL.canParse(text) || [...text].some((letter) => letter.codePointAt(0)! > 127)) return false;
	const { protocol, username, password } = new URL(text);
	return ['https:', 'http:'].includes(protocol) && !username && !password;
}

const dangerSection = (onDelete: () => void): HTMLElement => (
	<div class="backstage-modal-danger">
		<div>
			<h3 class="backstage-section-header">{_('Remove account')}</h3>
			<p class="backstage-modal-hint">{_('Disconnects this cloud')}</p>
		</div>
		<button type="button" class="button button-danger-outline" onClick={onDelete}>
			{_('Delete')}
		</button>
	</div>
);

/**
 * Confirms a new account and shows its tile as a mere preview: it is inert, and the button below
 * does the opening. Dismissing the dialog and pressing Close come to the same thing.
 */
export function cloudAddedDialog(props: {
	typeName: string;
	kind: string;
	userName: string;
	onClose: () => void;
	onOpen: () => void;
}): Overlay {
	const { typeName, kind, userName, onClose, onOpen } = props;
	const open = primary(_('Open Files'), onOpen);
	return modalShell({
		titleId: 'backstage-cloud-added-title',
		title: _('New account successfully added'),
		onDismiss: onClose,
		children: [
			<p class="backstage-modal-subtitle">{_('You can now access your files from this cloud.')}</p>,
			openTile({
				label: typeName,
				subtitle: userName,
				extraClass: 'is-cloud-provider is-preview',
				inert: true,
				icon: icon(kind, 'backstage-open-tile-icon'),
			}),
			<div class="backstage-modal-actions">
				<button type="button" class="button" onClick={onClose}>
					{_('Close')}
				</button>
				{open}
			</div>,
		],
	});
}

/**
 * Asks before an account goes. Nothing is removed here; the buttons get both callbacks through
 * props, and dismissing the dialog counts as cancelling.
 */
export function removeConfirmDialog(props: {
	accountId: string;
	typeName: string;
	kind: string;
	userName: string;
	onCancel: () => void;
	onConfirm: () => void;
}): Overlay {
	const { accountId, typeName, kind, userName } = props;
	return modalShell({
		titleId: 'backstage-remove-confirm-title',
		title: _('Remove this account?'),
		onDismiss: props.onCancel,
		children: [
			<p class="backstage-modal-subtitle">{_("You'll be disconnected from this cloud account.")}</p>,
			<div class="backstage-modal-provider-row" aria-hidden="true">
				{accountIcon(accountId, kind, 'backstage-modal-provider-row-icon')}
				<div class="backstage-modal-provider-row-text">
					<div>{typeName}</div>
					<div class="backstage-modal-hint">{userName}</div>
				</div>
			</div>,
			removeActions(props),
		],
	});
}

/** `message` says what has to be closed first. */
export function accountInUseDialog({ message, onClose }: { message: string; onClose: () => void }): Overlay {
	// There is nothing to decide, so the button and dismissing both lead to onClose.
	return modalShell({
		titleId: 'backstage-account-in-use-title',
		title: _('Account in use'),
		onDismiss: onClose,
		children: [
			<p class="backstage-modal-subtitle">{message}</p>,
			<div class="backstage-modal-actions">{primary(_('OK'), onClose)}</div>,
		],
	});
}

/** The dialog's main button, which has the keyboard once the dialog shows. */
function primary(label: string, onClick: () => void): HTMLElement {
	const button = (
		<button type="button" class="button button-primary" onClick={onClick}>
			{label}
		</button>
	);
	// Waits until the caller has mounted the dialog, since a button outside the document can't
	// take the focus.
	setTimeout(() => button.focus());
	return button;
}

publishBuilders({ addCloudDialog, cloudAddedDialog, removeConfirmDialog, accountInUseDialog });
