/** The keys of a row of tabs: along it, to its ends, and into the page of the current one. */

import { app } from '../../../core/app';
import { FindFirstTabStop, FindFocusableWithin } from './focusables';

export function KeyboardTabNavigation(tabs: HTMLElement[], pages: HTMLElement[], isVertical: boolean): void {
	for (const tab of tabs) {
		tab.addEventListener('keydown', (event) => handleTabKeydown(event, tabs, pages, isVertical));
	}
}

function handleTabKeydown(
	event: KeyboardEvent,
	tabs: HTMLElement[],
	pages: HTMLElement[],
	isVertical: boolean,
): void {
	const current = event.currentTarget as HTMLElement;
	const [previous, next, enter] = isVertical
		? ['ArrowUp', 'ArrowDown', 'ArrowRight']
		: ['ArrowLeft', 'ArrowRight', 'ArrowDown'];
	// Filtered again at each key press, so tabs hidden or shown in the meantime are skipped or
	// reached correctly.
	const visible = tabs.filter((tab) => !tab.classList.contains('hidden'));
	const at = visible.indexOf(current);
	let target: HTMLElement | undefined;
	switch (event.key) {
		case previous:
			// From the first tab `at` is 0, and `at(-1)` gives the last one, so the row wraps
			// around.
			target = visible.at(at - 1);
			break;
		case next:
			// With three visible tabs, index 2 leads to (2 + 1) % 3 = 0, the first.
			target = visible[(at + 1) % visible.length];
			break;
		case 'Home':
			target = visible[0];
			break;
		case 'End':
			target = visible.at(-1);
			break;
		case 'Escape':
			// In a window it closes that.
			if (!current.closest('.jsdialog-window')) app.map?.focus();
			return;
		case enter:
		case 'PageDown':
		case 'Tab':
			// Shift+Tab keeps its default, and so does a key for which the page has nothing to
			// focus; otherwise Tab would be stuck on the tab.
			if (!event.shiftKey && moveFocusIntoTabPage(pages, current)) event.preventDefault();
			return;
	}
	if (!target) return;
	event.preventDefault();
	target.focus();
}

function moveFocusIntoTabPage(pages: HTMLElement[], tab: HTMLElement): boolean {
	const id = tab.getAttribute('aria-controls');
	if (!id) app.console.warn('Current tab has no aria-controls attribute');
	const page = pages.find((element) => element.id === id);
	// The regular tab stop is preferred; failing that, the first element that can have the focus
	// at all.
	const first = page && (FindFirstTabStop(page) ?? FindFocusableWithin(page, 'next'));
	first?.focus();
	return Boolean(first);
}
