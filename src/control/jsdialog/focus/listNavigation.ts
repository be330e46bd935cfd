/** The arrow keys of lists, where the chosen entry goes along with the focus: menus, and views of many icons. */

import { FindFocusableElement, FindNextFocusableSiblingElement, IsFocusable } from './focusables';

/** For as long as the container is there. */
export function KeyboardListNavigation(container: HTMLElement): void {
	container.addEventListener('keydown', (event) => {
		const isOn = event.key === 'ArrowDown' || event.key === 'ArrowRight';
		const isBack = event.key === 'ArrowUp' || event.key === 'ArrowLeft';
		const current = entryOf(container, event.target);
		if (!current || !(isOn || isBack)) return;
		event.preventDefault();
		moveToFocusableEntry(current, isOn ? 'next' : 'previous');
	});
}

/** The first step on only chooses the entry that has the focus, when it isn't chosen yet. */
export function moveToFocusableEntry(current: HTMLElement, direction: 'next' | 'previous'): void {
	const isHere = current === current.ownerDocument.activeElement && !current.classList.contains('selected');
	if (isHere && direction === 'next') {
		choose(current);
		return;
	}
	const next = FindNextFocusableSiblingElement(current, direction);
	if (next) goTo(next, current);
}

/** To the first entry, or the last. */
export function moveToEnd(current: HTMLElement, isFirst: boolean): void {
	const entries = current.parentElement!;
	const end = isFirst
		? FindFocusableElement(entries.firstElementChild, 'next')
		: FindFocusableElement(entries.lastElementChild, 'previous');
	if (end && end !== current) goTo(end, current);
}

/** To the next entry that begins so. */
export function moveToText(current: HTMLElement, start: string): void {
	const entries = [...current.parentElement!.children] as HTMLElement[];
	// With more than one letter it may still be this one.
	const from = entries.indexOf(current) + (start.length > 1 ? 0 : 1);
	const next = [...entries.slice(from), ...entries.slice(0, from)].find(
		(entry) => entry.dataset.filterText?.startsWith(start) && IsFocusable(entry),
	);
	if (next && next !== current) goTo(next, current);
}

function goTo(next: HTMLElement, current: HTMLElement): void {
	next.focus();
	choose(next);
	current.classList.remove('selected');
	mark(current, false);
}

function choose(entry: HTMLElement): void {
	entry.classList.add('selected');
	mark(entry, true);
	if (entry.id) entry.closest('[role="listbox"]')?.setAttribute('aria-activedescendant', entry.id);
}

/** Tells assistive technology, where the entry can be selected at all. */
export function mark(entry: Element, isSelected: boolean): void {
	if (entry.hasAttribute('aria-selected')) entry.ariaSelected = String(isSelected);
}

/** The child of the container in which the event is. */
export function entryOf(container: HTMLElement, target: EventTarget | null): HTMLElement | undefined {
	return [...container.children].find((entry) => entry.contains(target as Node)) as HTMLElement | undefined;
}
