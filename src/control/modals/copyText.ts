/** Takes a text to wherever the user asks for help. */

import { iconAddresses } from '../../app/icons/iconAddresses';

/** Milliseconds for which the page says that it has copied something. */
export const SHOWN_TIME = 1000;

export async function copyText(text: string): Promise<void> {
	if (window.mode.isOVDesktop()) window.postMobileMessage?.(`TEXTCLIPBOARD ${text}`);
	else if (window.isSecureContext && navigator.clipboard) await navigator.clipboard.writeText(text);
	else copyByCommand(text);
}

/** The only way on a page without a secure connection. */
function copyByCommand(text: string): void {
	const focused = document.activeElement as HTMLElement | null;
	const area = document.createElement('textarea');
	area.value = text;
	area.style.cssText = 'position: absolute; opacity: 0';
	document.body.append(area);
	area.select();
	const copied = document.execCommand('copy');
	area.remove();
	focused?.focus();
	if (!copied) throw new Error('The browser refused the command');
}

/** The button that has copied it has a check mark for a moment. */
export function checkCopyButton(button: HTMLElement | null): void {
	const image = button?.querySelector('img');
	if (!image) return;
	image.src = iconAddresses.getImageURL('lc_clipboard-check.svg');
	setTimeout(() => {
		image.src = iconAddresses.getImageURL('lc_copy.svg');
	}, SHOWN_TIME);
}
