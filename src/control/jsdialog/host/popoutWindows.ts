/**
 * In the desktop app for Linux, dialogs stand in windows of their own. The page opens an empty one, and the app gives
 * it its frame; what either wants of the other is said by the fragment of the window's address.
 */

import { dressWindow } from '../../../dom/dressWindow';

interface Popout {
	readonly win: Window;
	/** The page has asked for its end: the user hasn't. */
	closing: boolean;
	/** The styles of the page have arrived in it, or failed to. */
	readonly stylesReady: Promise<unknown>;
}

const FEATURES = 'toolbar=0,scrollbars=0,location=0,statusbar=0,menubar=0,resizable=1,popup=true';

/** By the dialog's id as text. */
const popouts = new Map<string, Popout>();

export function OpenPopoutWindow(
	dialogId: number | string,
	isModal: boolean,
	title: string | undefined,
	onUserClose: () => void,
): Window | null {
	if (!window.ThisIsTheQtApp || !window.origOpen) return null;
	const role = isModal ? 'druv-dialog-modal' : 'druv-dialog';
	const win = window.origOpen(`about:blank#${role}`, '_blank', FEATURES);
	if (!win) return null;
	const key = String(dialogId);
	const popout: Popout = { win, closing: false, stylesReady: dressPopout(win.document) };
	win.document.title = title ?? '';
	popouts.set(key, popout);
	win.addEventListener('pagehide', () => {
		// It may come late, when the dialog has a new window already.
		if (popouts.get(key) === popout) popouts.delete(key);
		if (!popout.closing) onUserClose();
	});
	win.document.addEventListener('keydown', (event) => {
		if (event.key === 'Escape' && !event.isComposing && !event.defaultPrevented) onUserClose();
	});
	return win;
}

export function GetPopoutWindow(dialogId: number | string): Window | null {
	const popout = popouts.get(String(dialogId));
	return popout && !popout.win.closed ? popout.win : null;
}

/** The app closes it as if the user had, only that nobody hears of it. */
export function ClosePopoutWindow(dialogId: number | string): void {
	const popout = popouts.get(String(dialogId));
	popouts.delete(String(dialogId));
	if (!popout || popout.win.closed) return;
	popout.closing = true;
	popout.win.location.hash = 'druv-dialog-close';
}

export function FitPopoutToContent(dialogId: number | string, form: HTMLElement): void {
	const popout = popouts.get(String(dialogId));
	void popout?.stylesReady.then(() =>
		// A window that isn't shown yet has no frames of its own.
		requestAnimationFrame(() => {
			if (popout.win.closed) return;
			form.parentElement?.classList.add('jsdialog-popout-measuring');
			const { width, height } = form.getBoundingClientRect();
			form.parentElement?.classList.remove('jsdialog-popout-measuring');
			popout.win.resizeTo(Math.ceil(width), Math.ceil(height));
		}),
	);
}

export function FindInPopoutWindows(id: string): HTMLElement | null {
	let found: HTMLElement | null = null;
	ForEachPopoutDocument((page) => {
		found ??= page.getElementById(id);
	});
	return found;
}

export function ForEachPopoutDocument(callback: (page: Document) => void): void {
	for (const { win } of popouts.values()) if (!win.closed) callback(win.document);
}

/** A dialog may take as much room as it would have had in the page. */
function dressPopout(page: Document): Promise<unknown> {
	const { style } = page.documentElement;
	style.setProperty('--dialog-available-width', `${innerWidth}px`);
	style.setProperty('--dialog-available-height', `${innerHeight}px`);
	const stylesReady = dressWindow(page);
	page.body.className = `${document.body.className} jsdialog-popout-body`;
	return stylesReady;
}
