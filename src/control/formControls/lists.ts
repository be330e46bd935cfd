/** Lists from which entries are chosen. */

import type { FormControl } from '../../protocol/vectors/formControls';
import { showSelected } from './elements';
import type { FormControlLayer } from './VectorFormControlLayer';

export const lists = {
	/** The browser's own list lies over the drawn one, unseen. */
	_makeDropDownList(
		this: FormControlLayer,
		id: number,
		wrapper: HTMLElement,
		{ items = [], selected = [], disabled, readOnly }: FormControl,
	): void {
		const shown = wrapper.querySelector('.ui-edit')?.firstElementChild;
		const list = document.createElement('select');
		list.className = 'vector-form-field vector-form-select';
		// The value of an option is its index, so list.value is what the server gets, and equal
		// texts stay apart.
		list.append(...items.map((item, index) => new Option(item, String(index))));
		// Has to come after the options are in, as an index without an option selects nothing. -1
		// leaves the list without a choice.
		list.selectedIndex = selected[0] ?? -1;
		list.disabled = Boolean(disabled || readOnly);
		list.addEventListener('change', () => {
			// The drawn text lies beneath the unseen list and would show the old entry until the
			// answer comes.
			if (shown) shown.textContent = items[list.selectedIndex];
			this._send(id, 'select', list.value);
		});
		wrapper.append(list);
	},

	_makeList(this: FormControlLayer, id: number, wrapper: HTMLElement, model: FormControl): void {
		const { items = [], multiSelection, disabled, readOnly } = model;
		const list = wrapper.querySelector<HTMLElement>('.ui-listbox');
		if (!list || disabled) return;
		list.classList.add('vector-form-list');
		list.tabIndex = -1;
		list.role = 'listbox';
		if (multiSelection) list.ariaMultiSelectable = 'true';
		if (readOnly) list.ariaReadOnly = 'true';
		// _addPresses prevents the default of a press on a list, and with it the browser's focus,
		// so the focus is set here.
		list.addEventListener('mousedown', () => list.focus({ preventScroll: true }));
		const entries = [...list.children] as HTMLElement[];
		for (const [index, entry] of entries.entries()) {
			entry.role = 'option';
			// Needed by aria-activedescendant; the control's id keeps the entries of several lists
			// apart.
			entry.id = `form-control-${id}-${index}`;
		}
		/** As it was sent last: the engine may not have answered yet. */
		let selected = model.selected ?? [];
		// The keys go on from the lowest chosen entry. With none chosen, -1 lets the first
		// ArrowDown lead to entry 0.
		let current = selected.length ? Math.min(...selected) : -1;
		const show = () => {
			showSelected(list, selected);
			if (current >= 0) list.setAttribute('aria-activedescendant', entries[current]?.id ?? '');
			entries[current]?.scrollIntoView?.({ block: 'nearest' });
		};
		// Marks the entries without scrolling or naming an active one; that waits for the first
		// choice.
		showSelected(list, selected);
		// A list that is read only can be focused and read, but gets no listeners that choose.
		if (readOnly) return;
		// Keeps the new choice before sending it, so that a quick next click builds on it. The
		// whole selection goes out each time: [1, 4] as '1,4', an empty one as an empty string.
		const select = (chosen: readonly number[], at: number) => {
			selected = chosen;
			current = at;
			show();
			this._send(id, 'select', chosen.join());
		};

		list.addEventListener('keydown', (event) => {
			if (event.ctrlKey || event.altKey || event.metaKey || !items.length) return;
			const wanted = wantedBy(event.key, current, items.length - 1);
			if (wanted === undefined) return;
			event.preventDefault();
			// A key that leads to the sole chosen entry, such as ArrowDown at the end, sends
			// nothing.
			if (selected.length !== 1 || selected[0] !== wanted) select([wanted], wanted);
		});
		for (const [index, entry] of entries.entries()) {
			entry.style.cursor = 'pointer';
			entry.addEventListener('click', ({ ctrlKey, metaKey }) => {
				if (!multiSelection || !(ctrlKey || metaKey)) select([index], index);
				else if (!selected.includes(index)) select([...selected, index], index);
				else {
					const others = selected.filter((other) => other !== index);
					// Math.min of nothing would be Infinity, so an empty selection is set to -1.
					// Without 1, the selection [1, 4] goes on from 4.
					select(others, others.length ? Math.min(...others) : -1);
				}
			});
		}
	},
};

/** The entry to which the key leads; nothing for other keys. */
function wantedBy(key: string, current: number, last: number): number | undefined {
	// The bounds hold the entry at either end; from -1, both arrows lead to 0.
	switch (key) {
		case 'ArrowDown':
			return Math.min(current + 1, last);
		case 'ArrowUp':
			return Math.max(current - 1, 0);
		case 'Home':
			return 0;
		case 'End':
			return last;
	}
	return undefined;
}
