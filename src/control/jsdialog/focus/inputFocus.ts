/** Whether somebody is busy beside the document, so that it leaves the keyboard where it is. */

import { app } from '../../../core/app';

export function IsTextInputField(element: Element): boolean {
	if (element instanceof HTMLInputElement) return element.type === 'text' || element.type === 'search';
	return element instanceof HTMLTextAreaElement;
}

/** An open dialog counts wherever the focus is, as long as that isn't in the document. */
export function IsAnyInputFocused(): boolean {
	const { map, definitions } = app;
	const { activeElement } = document;
	if (!map || map.hasFocus()) return false;
	const comment = definitions.Comment?.isAnyEdit()?.container;
	return Boolean(
		map.dialog?.hasOpenedDialog() ||
			map.jsdialog?.hasDialogOpened() ||
			activeElement?.closest('.jsdialog') ||
			comment?.contains(activeElement) ||
			activeElement instanceof HTMLInputElement,
	);
}
