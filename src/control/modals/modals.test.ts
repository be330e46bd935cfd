/*
 * Drives the modals of `UIManager` through the page itself: the tests open them, press their
 * buttons by element id, and look at the DOM and at what the callbacks got. `beforeEach` makes a
 * new map with dialogs, which the tests reach through `ui`. A window is in the page when the call
 * returns, but the focus moves later, so `settled` has to come before a look at `activeElement`.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { createTestMapWithDialogs } from '../../../test/testDialogs';
import { app } from '../../core/app';
import type { UIManager } from '../shell/UIManager';

let ui: UIManager;
beforeEach(() => {
	// Other tests run beside this one.
	vi.spyOn(document, 'hasFocus').mockReturnValue(true);
	ui = createTestMapWithDialogs().map.uiManager;
});

const settled = () => new Promise<void>((done) => app.layoutingService.onDrain(done));
/**
 * The cast hides the null for a missing id, so a test that touches an element which has gone
 * throws there.
 */
const find = (id: string) => document.getElementById(id) as HTMLInputElement;

test('a modal is there at once, shows text as text, and stays while its callback wants it to', async () => {
	// True for the first press of OK, which leaves the modal standing, and undefined for the
	// second, which lets it close.
	const callback = vi.fn().mockReturnValueOnce(true);
	ui.showInfoModal('lost', '<i>Title</i>', 'first', '<b>second</b>', 'OK', callback, true);
	const modal = find('modal-dialog-lost');
	expect(modal.textContent).toContain('<i>Title</i>');
	expect(find('lost').textContent).toMatch(/first<b>second<\/b>CancelOK$/);
	await settled();
	expect(document.activeElement?.id).toBe('lost-response-button');

	find('lost-response-button').click();
	expect(modal.isConnected).toBe(true);
	find('lost-response-button').click();
	expect(callback).toHaveBeenCalledTimes(2);
	expect(modal.isConnected).toBe(false);
});

test('a question is answered by Enter, and a dismissal counts as Cancel', async () => {
	const [named, cancelled] = [vi.fn(), vi.fn()];
	vi.spyOn(window.mode, 'isDesktop').mockReturnValue(false);
	const ask = () => ui.showInputModal('name', 'Name', 'New name', 'old', 'Rename', named, false, cancelled);
	ask();
	await settled();
	expect(document.activeElement?.id).toBe('input-modal-input');
	find('input-modal-input').value = 'new';
	find('input-modal-input').form!.requestSubmit(find('response-ok-button'));
	// The submit must leave the window standing, or this lookup would give null. Submit and click
	// together hand over the name once.
	find('response-ok-button').click();
	expect(named).toHaveBeenCalledExactlyOnceWith('new');

	ask();
	find('modal-dialog-name-overlay').click();
	expect(cancelled).toHaveBeenCalledOnce();
	expect(ui.isAnyDialogOpen()).toBe(false);
});

test('a new password is taken only when both are the same', async () => {
	const take = vi.fn();
	ui.showPasswordConfirmModal('lock', 'Lock', 'Password', 'OK', take);
	find('password-modal-input').value = 'secret';
	find('response-ok-button').click();
	expect(take).not.toHaveBeenCalled();
	expect(find('info-modal-label-mismatch').textContent).toBe('The confirmation does not match the password');
	expect(find('info-modal-label-mismatch').classList).not.toContain('hidden');
	find('password-confirm-input').value = 'secret';
	find('response-ok-button').click();
	expect(take).toHaveBeenCalledWith('secret');
});
