/** The arrow keys of entries in rows, of which one is chosen: sideways along them, and up and down. */

import { FindNextFocusableSiblingElement, IsFocusable } from './focusables';
import { entryOf } from './listNavigation';

type Direction = 'next' | 'previous';

/** For as long as the container is there. */
export function KeyboardRadioGroupNavigation(container: HTMLElement): void {
	container.addEventListener('keydown', (event) => {
		const current = entryOf(container, event.target);
		const target = current && entryBeside(current, event.key);
		if (target === undefined) return;
		event.preventDefault();
		target?.focus();
	});
}

/** Where an arrow key leads; nothing for other keys, null at the edges. */
export function entryBeside(entry: HTMLElement, key: string): HTMLElement | null | undefined {
	return steps.get(key)?.(entry);
}

const steps = new Map<string, (current: HTMLElement) => HTMLElement | null>([
	['ArrowRight', (current) => FindNextFocusableSiblingElement(current, 'next')],
	['ArrowLeft', (current) => FindNextFocusableSiblingElement(current, 'previous')],
	['ArrowDown', (current) => entryOneRowAway(current, 'next')],
	['ArrowUp', (current) => entryOneRowAway(current, 'previous')],
]);

/** In the same column. Headings and shorter rows are passed over. */
function entryOneRowAway(current: HTMLElement, direction: Direction): HTMLElement | null {
	const entries = [...(current.parentElement?.children ?? [])] as HTMLElement[];
	const at = entries.indexOf(current);
	const beyond = direction === 'next' ? entries.slice(at + 1) : entries.slice(0, at).reverse();
	const { offsetTop, offsetLeft } = current;
	const isTarget = (entry: HTMLElement) =>
		entry.offsetTop !== offsetTop && entry.offsetLeft === offsetLeft && entry.hasAttribute('tabindex');
	const target = beyond.find(isTarget);
	return IsFocusable(target) ? target : null;
}
