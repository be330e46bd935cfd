/** The field above the open list of a combobox, by which one finds an entry among hundreds. */

import { _ } from '../../../core/translate';

interface Search {
	/** The list, which stands in the page already. */
	list: HTMLElement;
	cssClass: string;
	/** Closes the list without a choice. */
	leave: () => void;
}

/** Gives what shows the whole list again. */
export function addSearchField({ list, cssClass, leave }: Search): () => void {
	const field = document.createElement('input');
	field.type = 'search';
	field.className = `${cssClass} ui-edit ui-edit-input ui-combobox-search-input`;
	field.placeholder = _('Search...');
	field.ariaLabel = _('Filter entries');
	field.autocomplete = 'off';
	field.tabIndex = 0;
	const container = document.createElement('div');
	container.className = 'ui-combobox-search-container';
	container.append(field);
	// Beside the list: there may be nothing but options in it.
	list.before(container);

	// What isn't offered isn't found either.
	const rows = [...list.querySelectorAll<HTMLElement>('.ui-combobox-entry:not(.hidden)')];
	const filter = () => {
		const wanted = field.value.trim().toLowerCase();
		for (const row of rows) row.classList.toggle('hidden', !row.dataset.filterText!.includes(wanted));
	};
	// The field stays under the eyes of who writes in it, however few entries are left.
	const dropdown = list.closest<HTMLElement>('.jsdialog-window');
	if (dropdown) field.addEventListener('input', () => keepSize(dropdown), { once: true });
	field.addEventListener('input', filter);
	field.addEventListener('keydown', (event) => {
		const { key, isComposing } = event;
		if (isComposing || !['ArrowDown', 'Enter', 'Escape'].includes(key)) return;
		event.preventDefault();
		event.stopPropagation();
		// As long as nothing is searched for, the list is where the box is.
		const chosen = field.value ? undefined : rows.find(({ ariaSelected }) => ariaSelected === 'true');
		const first = chosen ?? rows.find((row) => !row.classList.contains('hidden'));
		if (key === 'Escape') leave();
		else if (key === 'Enter') first?.click();
		else first?.focus();
	});
	field.focus({ preventScroll: true });
	return () => {
		field.value = '';
		filter();
	};
}

/** Keeps an element at least as large as it is now. */
export function keepSize({ style, offsetWidth, offsetHeight }: HTMLElement): void {
	Object.assign(style, { minWidth: `${offsetWidth}px`, minHeight: `${offsetHeight}px` });
}
