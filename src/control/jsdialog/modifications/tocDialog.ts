/**
 * The table of contents: how its lines are built shows as a row of tokens with fields between them. The engine has to
 * know in which field people write, and tokens can be deleted.
 */

import { _ } from '../../../core/translate';
import { VYXKey } from '../../../protocol/keys';
import { part } from '../layout/frames';
import { type BuiltDialog, reportFor } from './dialogModifications';
import './tocDialog.css';

const MENU_ID = 'toc-token-context-menu';

/**
 * All three listeners sit on the container and look up from the target, so tokens and fields that
 * are put in later are covered as well. The field's own id isn't what is reported: `text-input`
 * within `text` gives `text`.
 */
export function modifyTocDialog(dialog: BuiltDialog): void {
	const { container } = dialog;
	if (!container) return;
	container.addEventListener('focusin', ({ target }) => {
		const field = (target as Element).matches('input') && (target as Element).closest('.ui-edit-container');
		if (field) reportFor(dialog, field.id, { cmd: 'grab_focus', data: '', type: 'edit' });
	});
	container.addEventListener('keydown', (event) => {
		// In a field the key deletes letters. Elsewhere it takes the token that is on, which
		// needn't be the one with the focus.
		if (event.key !== 'Delete' || (event.target as Element).matches('input, textarea')) return;
		const token = container.querySelector('.ui-toggle.checked');
		if (!token) return;
		deleteToken(dialog, token);
		event.preventDefault();
	});
	container.addEventListener('contextmenu', (event) => {
		const token = (event.target as Element).closest('.ui-toggle');
		if (!token) return;
		event.preventDefault();
		openMenu(event, dialog, () => deleteToken(dialog, token));
	});
}

/**
 * A token that is off needs two messages in this order: `page` sends `toggle`, then `keypress`
 * with 1286. One that is on sends the `keypress` alone.
 */
function deleteToken(dialog: BuiltDialog, token: Element): void {
	const report = (cmd: string, data = '') => reportFor(dialog, token.id, { cmd, data, type: 'pushbutton' });
	// The engine deletes the one that is on.
	if (!token.classList.contains('checked')) report('toggle');
	report('keypress', String(VYXKey.DELETE));
}

function openMenu({ clientX, clientY }: MouseEvent, { signal }: BuiltDialog, remove: () => void): void {
	document.getElementById(MENU_ID)?.remove();
	// Read before the link takes the focus, so that `close` can give it back.
	const before = document.activeElement as HTMLElement | null;
	const menu = part('ul', 'floating context-menu-list', document.body);
	menu.id = MENU_ID;
	menu.role = 'menu';
	menu.ariaLabel = _('Token');
	menu.style.left = `${clientX}px`;
	menu.style.top = `${clientY}px`;
	const item = part('li', 'context-menu-item', menu);
	// Takes the list item out of the accessibility tree, so that the menu item belongs directly to
	// the menu.
	item.role = 'none';
	const link = part('a', 'context-menu-link', item);
	link.role = 'menuitem';
	link.href = '#';
	link.textContent = _('Delete');
	for (const event of ['pointerenter', 'pointerleave']) {
		item.addEventListener(event, () => item.classList.toggle('context-menu-hover', event === 'pointerenter'));
	}

	// Aborting removes the listeners on the document and on the window's signal together, so none
	// outlives its menu.
	const open = new AbortController();
	const close = () => {
		open.abort();
		menu.remove();
		before?.focus();
	};
	link.addEventListener('click', (event) => {
		event.preventDefault();
		close();
		remove();
	});
	const whileOpen = { signal: open.signal, capture: true };
	// A press inside the menu must not close it, or the link would be gone before its click.
	document.addEventListener(
		'mousedown',
		({ target }) => !menu.contains(target as Node) && close(),
		whileOpen,
	);
	document.addEventListener(
		'keydown',
		(event) => {
			if (event.key !== 'Escape') return;
			// The dialog stays.
			event.preventDefault();
			event.stopPropagation();
			close();
		},
		whileOpen,
	);
	// The menu lies in the body, outside the dialog, and wouldn't go away with it.
	signal?.addEventListener('abort', close, whileOpen);
	link.focus();
}
