/** Logs the keys of the whole page, wherever they go; but none that may belong to a password. */

import { app } from '../../../core/app';

let watching: AbortController | undefined;

export function watchKeysAtTheDocument(isWanted: boolean): void {
	if (isWanted === Boolean(watching)) return;
	watching?.abort();
	watching = isWanted ? new AbortController() : undefined;
	if (!watching) return;
	const options = { capture: true, signal: watching.signal };
	document.addEventListener('keydown', logKey, options);
	document.addEventListener('keyup', logKey, options);
}

function logKey(event: KeyboardEvent): void {
	if (!mayLogKey(event)) return;
	const places = ['to', nameOf(event.target), 'focus', nameOf(document.activeElement)];
	app.console.log('key at the document:', event.type, event.key, ...places);
}

export function mayLogKey({ target }: KeyboardEvent): boolean {
	// The server paints some windows, and nobody here knows what their fields are for.
	const isForPaintedWindow = app.map.getWinId() !== 0 || app.file.textCursor.formWindow !== undefined;
	return !isForPaintedWindow && ![target, document.activeElement].some(isPassword);
}

function isPassword(element: unknown): boolean {
	return element instanceof HTMLInputElement && element.type === 'password';
}

function nameOf(element: unknown): string {
	if (!(element instanceof Element)) return 'none';
	const [className] = (element.getAttribute('class') ?? '').split(' ');
	return element.tagName + (element.id && `#${element.id}`) + (className && `.${className}`);
}
