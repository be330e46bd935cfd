/*
 * Checks how the page is blocked and how snackbars queue, with a `UIManager` that belongs to no
 * map. Its methods are called directly, and the results are read from the page and from the focus.
 * It runs in a browser, since focus and open dialogs are what counts here.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { UIManager } from './UIManager';

let ui: UIManager;
beforeEach(() => {
	ui = new UIManager();
});
afterEach(() => {
	document.body.replaceChildren();
});

test('a blocked page gives the keyboard back where it was', () => {
	const field = document.createElement('textarea');
	document.body.append(field);
	field.focus();
	ui.blockUI({ message: 'Reconnecting' });
	// The second call comes while the field has already lost the focus. It must neither replace
	// the remembered field nor require a second `unblockUI`.
	ui.blockUI({ message: 'Still reconnecting' });
	expect(ui.isUIBlocked()).toBe(true);
	field.focus();
	expect(document.activeElement).not.toBe(field);

	ui.unblockUI();
	expect(document.activeElement).toBe(field);
	expect(document.querySelector('dialog[open]')).toBe(null);
});

test('snackbars wait for each other and are known by their text', () => {
	const shown = () => document.querySelector('.vexa-snackbar span')?.textContent;
	const action = vi.fn();
	ui.showSnackbar('first', 'Undo', action, -1);
	ui.showSnackbar('second');
	ui.showSnackbar('third');
	// The same text again adds nothing: after 'third' has been closed once, no snackbar is left.
	ui.showSnackbar('third');
	expect(shown()).toBe('first');
	expect(ui.hasSnackbar('second')).toBe(true);

	// Takes a waiting one out of the queue without touching the one that shows, so 'third' follows
	// 'first'.
	ui.closeSnackbarWithLabel('second');
	expect(shown()).toBe('first');
	document.querySelector<HTMLElement>('.vexa-snackbar button')?.click();
	expect(action).toHaveBeenCalledOnce();
	expect(shown()).toBe('third');
	ui.closeSnackbar();
	expect(shown()).toBeUndefined();
});

test('neither a snackbar nor a click on it takes the keyboard', async () => {
	const field = document.createElement('textarea');
	document.body.append(field);
	field.focus();
	ui.showSnackbar('read this', 'Undo', undefined, -1, false, true);
	expect(document.activeElement).toBe(field);
	// A real click is needed: unlike `element.click()`, it would move the focus if the snackbar
	// let it.
	await userEvent.click(document.querySelector('.vexa-snackbar button:last-child')!);
	expect(ui.hasSnackbar('read this')).toBe(false);
	expect(document.activeElement).toBe(field);
});
