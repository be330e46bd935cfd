/** Questions of add-ons, one at a time: a second one would take the first away, and its add-on would wait for ever. */

import { app } from '../../../core/app';
import { _ } from '../../../core/translate';
import { enableButtonInModal, generateModalId } from '../../jsdialog/host/localModals';

const ID = 'gas-alert';
const buttonSets: Record<string, string[]> = {
	OK_CANCEL: ['OK', 'CANCEL'],
	YES_NO: ['YES', 'NO'],
	YES_NO_CANCEL: ['YES', 'NO', 'CANCEL'],
};
const labels: Record<string, string> = { OK: _('OK'), CANCEL: _('Cancel'), YES: _('Yes'), NO: _('No') };

/** Milliseconds. Whoever is typing just then doesn't answer with the next blank. */
const UNREAD = 500;

let last: Promise<unknown> = Promise.resolve();

/** The name of the button, or "CLOSE". */
export function askInAlert(title: string, prompt: string, buttons: string): Promise<string> {
	const names = Object.hasOwn(buttonSets, buttons) ? buttonSets[buttons] : ['OK'];
	const answer = last.then(() => ask(title, prompt, names));
	last = answer;
	return answer;
}

function ask(title: string, prompt: string, names: readonly string[]): Promise<string> {
	const { uiManager } = app.map;
	const { promise, resolve } = Promise.withResolvers<string>();
	const idOf = (name: string) => `${ID}-${name}`;
	const answer = (name: string) => () => {
		resolve(name);
		uiManager.closeModal(generateModalId(ID));
	};
	uiManager.showModalWithCustomButtons(
		ID,
		title,
		prompt,
		true,
		names.map((name) => ({ id: idOf(name), text: labels[name] })),
		names.map((name) => ({ id: idOf(name), func_: answer(name) })),
		undefined,
		idOf(names[0]),
	);
	for (const name of names) enableButtonInModal(ID, idOf(name), false);
	window.setTimeout(() => {
		for (const name of names) enableButtonInModal(ID, idOf(name), true);
		const focus = () => document.getElementById(`${idOf(names[0])}-button`)?.focus();
		// Buttons are enabled by such a task too, once it is noticed that their widgets are.
		queueMicrotask(() => app.layoutingService.appendLayoutingTask(focus));
	}, UNREAD);
	// It may be closed by its cross, by a key, or with all others.
	const shown = document.getElementById(generateModalId(ID));
	const watch = new MutationObserver(() => shown?.isConnected || resolve('CLOSE'));
	watch.observe(document.body, { childList: true, subtree: true });
	return promise.finally(() => watch.disconnect());
}
