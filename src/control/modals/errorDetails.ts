/** Takes the details of an error to wherever the user asks for help. */

import { iconAddresses } from '../../app/icons/iconAddresses';
import { console } from '../../core/console';
import { _ } from '../../core/translate';
import type { UIManager } from '../shell/UIManager';

const SHOWN_TIME = 1000;

export async function copyErrorDetails(ui: UIManager, message: string, details: string): Promise<void> {
	const text = `${message}\n${_('Technical Details:')}\n${details}`;
	try {
		if (window.mode.isOVDesktop()) window.postMobileMessage?.(`TEXTCLIPBOARD ${text}`);
		else if (window.isSecureContext && navigator.clipboard) await navigator.clipboard.writeText(text);
		else copyByCommand(text);
	} catch (error) {
		console.error('Error copying text to clipboard:', error);
		ui.showSnackbar(_('Failed to copy error details'), undefined, undefined, SHOWN_TIME);
		return;
	}
	ui.showSnackbar(_('Error details copied to clipboard'), undefined, undefined, SHOWN_TIME);
	const image = document.querySelector<HTMLImageElement>('#copy-error-details img');
	if (!image) return;
	image.src = iconAddresses.getImageURL('lc_clipboard-check.svg');
	setTimeout(() => {
		image.src = iconAddresses.getImageURL('lc_copy.svg');
	}, SHOWN_TIME);
}

/** The only way on a page without a secure connection. */
function copyByCommand(text: string): void {
	const area = document.createElement('textarea');
	area.value = text;
	area.style.cssText = 'position: absolute; opacity: 0';
	document.body.append(area);
	area.select();
	const copied = document.execCommand('copy');
	area.remove();
	if (!copied) throw new Error('The browser refused the command');
}
