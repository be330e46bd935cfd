/** The two ways in which a page gets something onto the system's clipboard. */

import { app } from '../../core/app';

export interface Content {
	html: string;
	text: string;
}

export const HTML = 'text/html';

export function fill(data: DataTransfer, { html, text }: Content): void {
	if (html) data.setData(HTML, html);
	data.setData('text/plain', text);
}

/** Nothing is selected. */
export function isEmpty({ html, text }: Content): boolean {
	return !html && !text;
}

/**
 * Hands the browser a promise of the content; false when it refuses. An empty one leaves the clipboard as it is,
 * and where there will be no HTML, none may be promised: programs would take the empty one.
 */
export async function copyPromised(arriving: Promise<Content>, withHtml: boolean): Promise<boolean> {
	const part = async (type: string, name: keyof Content) => {
		const content = await arriving;
		if (isEmpty(content)) throw new Error('Nothing is selected');
		return new Blob([content[name]], { type });
	};
	const parts: Record<string, Promise<Blob>> = { 'text/plain': part('text/plain', 'text') };
	if (withHtml) parts[HTML] = part(HTML, 'html');
	// Who refuses them doesn't wait for them either.
	Promise.all(Object.values(parts)).catch(() => {});
	try {
		await navigator.clipboard.write([new ClipboardItem(parts)]);
		return true;
	} catch {
		return false;
	}
}

/** Copies through the page's copy command, which works for some seconds after the user did something. */
export function copyByCommand(content: Content): boolean {
	let copied = false;
	const onCopy = (event: ClipboardEvent) => {
		event.preventDefault();
		event.stopImmediatePropagation();
		if (event.clipboardData) fill(event.clipboardData, content);
		copied = true;
	};

	// Some browsers copy only when something is selected on the page.
	const focused = document.activeElement;
	const dummy = document.createElement('div');
	dummy.textContent = 'copy';
	dummy.style.cssText = 'position: fixed; opacity: 0; user-select: text';
	document.body.append(dummy);
	getSelection()?.selectAllChildren(dummy);
	if (getSelection()?.isCollapsed) app.console.error('Error: failed to select - cannot copy/paste');

	window.addEventListener('copy', onCopy, true);
	document.execCommand('copy');
	window.removeEventListener('copy', onCopy, true);

	getSelection()?.removeAllRanges();
	dummy.remove();
	if (focused instanceof HTMLElement) focused.focus();
	return copied;
}
