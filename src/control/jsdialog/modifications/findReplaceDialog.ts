/** Find and replace: Enter finds the next place, or replaces, and people stay in the field. */

import { app } from '../../../core/app';
import { type BuiltDialog, reportFor } from './dialogModifications';
import { pendingSearch } from './pendingSearch';
import './findReplaceDialog.css';

export function modifyFindReplaceDialog(dialog: BuiltDialog): void {
	const { container } = dialog;
	if (!container) return;
	fillIn(container, dialog);
	// What is typed there takes the place of the old term.
	let isInterrupted = false;
	container.addEventListener('focusout', () => {
		isInterrupted = app.map.uiManager.isUIBlocked();
	});
	container.addEventListener('focusin', ({ target }) => {
		if (!isInterrupted && (target as Element).matches('[type="text"]')) (target as HTMLInputElement).select();
	});
	// The fields report what is typed, but not what the mouse has pasted.
	container.addEventListener('change', ({ target }) => {
		const { id, value } = target as HTMLInputElement;
		const term = termOf(id);
		if (term) reportText(dialog, term, value);
	});
	// Ahead of the fields, which keep Enter for themselves.
	container.addEventListener('keydown', (event) => onKeyDown(event, container, dialog), { capture: true });
}

function fillIn(container: HTMLElement, dialog: BuiltDialog): void {
	const { term } = pendingSearch;
	pendingSearch.term = '';
	const field = container.querySelector<HTMLInputElement>('input[id^="searchterm-input-"]');
	if (!term || !field) return;
	field.value = term;
	reportText(dialog, 'searchterm', term);
}

function onKeyDown(event: KeyboardEvent, container: HTMLElement, dialog: BuiltDialog): void {
	const field = event.target as HTMLInputElement;
	if (event.code !== 'Enter' || event.isComposing || !field.matches('input')) return;
	if (field.type === 'checkbox') {
		field.click();
		event.preventDefault();
		return;
	}
	const term = termOf(field.id);
	if (!term) return;
	const action = term === 'replaceterm' ? 'replace' : event.shiftKey ? 'backsearch' : 'search';
	const button = container.querySelector<HTMLButtonElement>(`#${action} > :first-child`);
	if (!button || button.disabled) return;
	// The last letters may not be reported yet: fast typists press Enter before they let go of them.
	reportText(dialog, term, field.value);
	button.click();
	event.preventDefault();
}

/** The widget to which a field belongs. */
function termOf(fieldId: string): string | undefined {
	return /searchterm|replaceterm/.exec(fieldId)?.[0];
}

function reportText(dialog: BuiltDialog, widgetId: string, data: string): void {
	reportFor(dialog, widgetId, { cmd: 'change', data, type: 'combobox' });
}
