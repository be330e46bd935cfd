/*
 * Copies the message of an error and its details as one text, then tells the user in a snackbar
 * whether that worked.
 */
import { console } from '../../core/console';
import { _ } from '../../core/translate';
import type { UIManager } from '../shell/UIManager';
import { checkCopyButton, copyText, SHOWN_TIME } from './copyText';

export async function copyErrorDetails(ui: UIManager, message: string, details: string): Promise<void> {
	try {
		await copyText(`${message}\n${_('Technical Details:')}\n${details}`);
	} catch (error) {
		console.error('Error copying text to clipboard:', error);
		ui.showSnackbar(_('Failed to copy error details'), undefined, undefined, SHOWN_TIME);
		// Without this, a failed copy would also be reported as done and get the check mark.
		return;
	}
	ui.showSnackbar(_('Error details copied to clipboard'), undefined, undefined, SHOWN_TIME);
	checkCopyButton(document.getElementById('copy-error-details'));
}
