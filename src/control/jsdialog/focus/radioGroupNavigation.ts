/** The keys of entries in rows, of which one is chosen: sideways along them, up and down, by pages, and to the ends. */

import { FindFocusableElement, FindNextFocusableSiblingElement, IsFocusable } from './focusables';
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

/** Where such a key leads; nothing for other keys, null at the edges. */
export function entryBeside(entry: HTMLElement, key: string): HTMLElement | null | undefined {
	return steps.get(key)?.(entry);
}

const steps = new Map<string, (current: HTMLElement) => HTMLElement | null>([
	['ArrowRight', (current) => FindNextFocusableSiblingElement(current, 'next')],
	['ArrowLeft', (current) => FindNextFocusableSiblingElement(current, 'previous')],
	['ArrowDown', (current) => entryOneRowAway(current, 'next')],
	['ArrowUp', (current) => entryOneRowAway(current, 'previous')],
	['PageDown', (current) => entryOnePageAway(current, 'next')],
	['PageUp', (current) => entryOnePageAway(current, 'previous')],
	['Home', ({ parentElement }) => FindFocusableElement(parentElement!.firstElementChild, 'next')],
	['End', ({ parentElement }) => FindFocusableElement(parentElement!.lastElementChild, 'previous')],
]);

/** In the same column. Headings and shorter rows are passed over. */
function entryOneRowAway(current: HTMLElement, direction: Direction): HTMLElement | null {
	const [target] = columnBeyond(current, direction);
	return IsFocusable(target) ? target : null;
}

/** As far as the view shows at once, and at least a row. */
function entryOnePageAway(current: HTMLElement, direction: Direction): HTMLElement | null {
	const { offsetTop, offsetHeight, parentElement } = current;
	const page = parentElement!.clientHeight - offsetHeight;
	const column = columnBeyond(current, direction).filter(IsFocusable);
	return column.findLast((entry) => Math.abs(entry.offsetTop - offsetTop) <= page) ?? column[0] ?? null;
}

/** The nearest comes first. */
function columnBeyond(current: HTMLElement, direction: Direction): HTMLElement[] {
	const entries = [...(current.parentElement?.children ?? [])] as HTMLElement[];
	const at = entries.indexOf(current);
	const beyond = direction === 'next' ? entries.slice(at + 1) : entries.slice(0, at).reverse();
	const { offsetTop, offsetLeft } = current;
	return beyond.filter(
		(entry) =>
			entry.offsetTop !== offsetTop && entry.offsetLeft === offsetLeft && entry.hasAttribute('tabindex'),
	);
}
