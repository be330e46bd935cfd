/** The dialogs that add a template of one's own, and rename and remove it. */

import { formatByteSize } from '../../../app/interface/formatByteSize';
import { app } from '../../../core/app';
import { _ } from '../../../core/translate';
import { h } from '../../../dom/markup';
import type { TemplateType } from '../documentTypes';
import { errorLine, field, formActions, modalForm, submitButton, textField } from '../modalForm';
import { modalShell, type Overlay, publishBuilders, removeActions } from '../shared';
import { typeIcon } from './myTemplates';
import { type PickedFile, withoutEnding } from './templateLibrary';

/**
 * Whole phrases for each type, since a translation can't be put together from single words. A new
 * type needs its phrase here.
 */
function templateTypeLabel(type: TemplateType): string {
	switch (type) {
		case 'pennar':
			return _('Document template');
		case 'tavlo':
			return _('Spreadsheet template');
		case 'slidra':
			return _('Presentation template');
		case 'sketo':
			return _('Drawing template');
	}
}

/** Whoever shows it hands over files that are dropped on it, by `setFile`. */
export function addTemplateDialog({
	onBrowse,
	onAdd,
	onCancel,
}: {
	onBrowse: () => Promise<PickedFile | undefined>;
	/** Whether it has been added. */
	onAdd: (file: PickedFile, name: string) => Promise<boolean>;
	onCancel: () => void;
}): { element: Overlay; setFile: (file: PickedFile) => void } {
	// Only holds files with a known type, because `setFile` turns the others away before it gets
	// here.
	let chosen: PickedFile | undefined;
	// True while `onAdd` is at work. Until then is over, neither a second submit nor another file
	// gets through.
	let isAdding = false;

	const name = textField({ placeholder: _('Template name') });
	const error = errorLine();
	const add = submitButton(_('Add'));
	const browseButton = (label: string) => (
		<button type="button" class="button" onClick={browse}>
			{label}
		</button>
	);
	// To be called whenever one of these three conditions may have changed; nothing watches them.
	const enable = () => {
		add.disabled = isAdding || !chosen || !name.value.trim();
	};

	async function browse(): Promise<void> {
		const file = await onBrowse();
		// Nothing picked leaves an earlier file in place.
		if (file) setFile(file);
	}

	// Both ways to a file, picking and dropping, end here. A file of an unknown type only brings
	// the error; the one chosen before and its name remain.
	function setFile(file: PickedFile): void {
		const { fileName, type, size } = file;
		if (isAdding) return;
		if (!type) {
			error.textContent = _('This type of file cannot be added as a template.');
			return;
		}
		const typed = name.value.trim();
		// The name follows the file until somebody types one. "Letter.odt" suggests "Letter"; if
		// "Invoice.ott" comes next, the field still holds that suggestion and changes to
		// "Invoice". A typed "My letter" would stay.
		if (!typed || (chosen && typed === withoutEnding(chosen.fileName).trim())) {
			name.value = withoutEnding(fileName);
		}
		// Not earlier, because the comparison above needs the file from before.
		chosen = file;
		error.textContent = '';
		const replace = browseButton(_('Replace'));
		// Asked before the children are replaced: a focused button that is taken out of the page
		// loses the focus, and then nobody could tell that it had been here. If so, the new button
		// gets it.
		const hadFocus = fileArea.contains(document.activeElement);
		fileArea.replaceChildren(
			<div class="backstage-template-file">
				<div class="backstage-template-file-page" aria-hidden="true">
					{typeIcon(type)}
				</div>
				<div class="backstage-template-file-info">
					<div class="backstage-template-file-name">{fileName}</div>
					<div class="backstage-template-file-details">
						{templateTypeLabel(type)}, {formatByteSize(size)}
					</div>
				</div>
				{replace}
			</div>,
		);
		if (hadFocus) replace.focus();
		// Needed although the field has a listener, since setting `value` by script fires no
		// `input` event.
		enable();
	}

	async function submit(): Promise<void> {
		// The conditions are checked here again, so adding doesn't depend on the state of the
		// button.
		const text = name.value.trim();
		if (!chosen || !text || isAdding) return;
		isAdding = true;
		// Turns the button off, as `isAdding` is now set.
		enable();
		const isAdded = await onAdd(chosen, text);
		isAdding = false;
		// By then the caller has closed the dialog. After a failure the button has to be turned on
		// again, with file and name still there.
		if (isAdded) return;
		error.textContent = _('The template could not be added.');
		enable();
	}

	const fileArea = (
		<div class="backstage-template-file-area">
			<div class="backstage-template-drop-zone">
				<span>{_('Drop a file here, or')}</span>
				{browseButton(_('Browse'))}
			</div>
		</div>
	);
	name.addEventListener('input', enable);
	enable();
	const element = modalShell({
		titleId: 'backstage-add-template-title',
		title: _('Add template'),
		onDismiss: onCancel,
		children: modalForm(submit, [fileArea, error, field(_('Name'), name), formActions(onCancel, add)]),
	});
	return { element, setFile };
}

/**
 * An empty name isn't handed on but puts the focus back into the field. On success `onRename` has
 * closed the dialog itself, so only a failure leaves something to do here.
 */
export function renameTemplateDialog(props: {
	name: string;
	/** Whether it has got the new name. */
	onRename: (name: string) => Promise<boolean>;
	onCancel: () => void;
}): Overlay {
	const name = textField({ value: props.name });
	const error = errorLine();
	const submit = async () => {
		const text = name.value.trim();
		if (!text) name.focus();
		else if (!(await props.onRename(text))) error.textContent = _('The template could not be renamed.');
	};
	// One turn later, because the field isn't in the page yet: the dialog is only returned below,
	// for the caller to mount.
	app.timerRegistry.setTimeout('backstagerenameselect', () => name.select(), 0);
	return modalShell({
		titleId: 'backstage-rename-template-title',
		title: _('Rename template'),
		onDismiss: props.onCancel,
		children: modalForm(submit, [
			error,
			field(_('Name'), name),
			formActions(props.onCancel, submitButton(_('Rename'))),
		]),
	});
}

/**
 * Has no error line, as `onConfirm` reports nothing back; whoever passes it closes the dialog and
 * tells the outcome. The name goes in by a function, so that a `$` in it is kept.
 */
export function removeTemplateDialog(props: {
	name: string;
	onConfirm: () => void;
	onCancel: () => void;
}): Overlay {
	return modalShell({
		titleId: 'backstage-remove-template-title',
		title: _('Remove this template?'),
		onDismiss: props.onCancel,
		children: [
			<p class="backstage-modal-subtitle">
				{_('"%1" will be removed from My templates.').replace('%1', () => props.name)}
			</p>,
			removeActions(props),
		],
	});
}

publishBuilders({ addTemplateDialog, renameTemplateDialog, removeTemplateDialog });
