/** The field above the open list of a combobox, by which one finds an entry among hundreds. */

import { _ } from '../../../core/translate';

interface Search {
	/** The list, which stands in the page already. */
	list: HTMLElement;
	cssClass: string;
	/** Closes the list without a choice. */
	leave: () => void;
}

export function addSearchField({ list, cssClass, leave }: Search): void {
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

	const rows = [...list.querySelectorAll<HTMLElement>('.ui-combobox-entry')];
	const keepSize = () => {
		const { style, offsetWidth, offsetHeight } = list.closest<HTMLElement>('.jsdialog-window') ?? list;
		Object.assign(style, { minWidth: `${offsetWidth}px`, minHeight: `${offsetHeight}px` });
	};
	// The field stays under the eyes of who writes in it, however few entries are left.
	field.addEventListener('input', keepSize, { once: true });
	field.addEventListener('input', () => {
		const wanted = field.value.trim().toLowerCase();
		for (const row of rows) row.classList.toggle('hidden', !row.dataset.filterText!.includes(wanted));
	});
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
}
