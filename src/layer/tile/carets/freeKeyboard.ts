/** Whether the document may take the keyboard, or somebody uses it elsewhere. */

import { app } from '../../../core/app';
import { isTextField } from '../../../dom/textFields';

/**
 * Toolbars have done their work when the caret moves. A field or a dialog hasn't, nor have menus and key tips before
 * something is chosen.
 */
export function isKeyboardFree(): boolean {
	const focused = document.activeElement;
	// The page that frames this one may have it.
	if (!document.hasFocus() || isTextField(focused) || app.map.jsdialog?.hasKeyboard()) return false;
	if (focused?.closest('[role="menubar"], .accessibility-input')) return false;
	return !focused || focused === document.body || isAtToolbar();
}

export function isAtToolbar(): boolean {
	return document.activeElement?.closest('#toolbar-wrapper, [role="toolbar"]') != null;
}
