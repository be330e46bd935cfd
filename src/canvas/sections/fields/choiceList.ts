/** A list of entries that opens at a button, in the manner of the system's own lists. */

import { app } from '../../../core/app';

/** It closes itself, and gives the keyboard back to the document. `choose` gets the index of the entry. */
export function openChoiceList(
	button: HTMLElement,
	entries: readonly string[],
	chosen: number,
	choose: (entry: number) => void,
): HTMLElement {
	const list = document.createElement('ul');
	list.className = 'floating choice-list';
	list.role = 'listbox';
	list.ariaLabel = button.ariaLabel;
	// Lets a script focus the list without making it a stop for Tab. The focus stays on the list
	// itself, and `aria-activedescendant` tells which entry is current.
	list.tabIndex = -1;
	// The browser closes such a popover on Escape or a press outside, so neither is handled here;
	// the toggle listener cleans up after every way of closing.
	list.popover = 'auto';
	const options = entries.map((text, index) => {
		const option = document.createElement('li');
		option.id = `choice-${index}`;
		option.role = 'option';
		option.textContent = text;
		return option;
	});
	list.append(...options);

	let current = -1;
	const goTo = (index: number) => {
		// An index without an entry changes nothing. This stops the arrows at both ends, and
		// covers the -1 of a pointer between entries or a letter without a match.
		if (!options[index]) return;
		options[current]?.removeAttribute('aria-selected');
		current = index;
		options[index].ariaSelected = 'true';
		options[index].scrollIntoView({ block: 'nearest' });
		list.setAttribute('aria-activedescendant', options[index].id);
	};
	const take = (index: number) => {
		list.hidePopover();
		if (options[index]) choose(index);
	};

	list.addEventListener('click', ({ target }) => take(options.indexOf(target as HTMLLIElement)));
	list.addEventListener('pointermove', ({ target }) => goTo(options.indexOf(target as HTMLLIElement)));
	list.addEventListener('keydown', (event) => {
		const { key, altKey } = event;
		const steps: Record<string, () => void> = {
			ArrowDown: () => goTo(current + 1),
			ArrowUp: () => (altKey ? list.hidePopover() : goTo(current - 1)),
			Home: () => goTo(0),
			End: () => goTo(options.length - 1),
			Enter: () => take(current),
			' ': () => take(current),
			Tab: () => list.hidePopover(),
		};
		const byLetter = () => {
			// The search starts after the current entry and wraps around to it last: with four
			// entries and 1 current, the order is 2, 3, 0, 1. Pressing a letter again thus moves
			// on to the next match.
			const order = [...entries.keys()].map((at) => (at + current + 1) % entries.length);
			goTo(order.find((at) => entries[at].toLowerCase().startsWith(key.toLowerCase())) ?? -1);
		};
		// Other named keys, and chords that aren't in the table, keep their usual effect.
		if (!Object.hasOwn(steps, key) && (key.length > 1 || event.ctrlKey || event.metaKey || altKey)) return;
		event.preventDefault();
		(Object.hasOwn(steps, key) ? steps[key] : byLetter)();
	});
	list.addEventListener('toggle', ({ newState }) => {
		if (newState !== 'closed') return;
		// The body counts too, as the focus falls there when its element disappears. A focus that
		// has moved to something else is left alone.
		const hadFocus = list.contains(document.activeElement) || document.activeElement === document.body;
		list.remove();
		if (hadFocus) app.map.focus();
	});

	// The list has to be in the document first, since `showPopover` throws on a detached element.
	button.after(list);
	list.showPopover();
	list.focus({ preventScroll: true });
	goTo(Math.max(0, chosen));
	return list;
}
