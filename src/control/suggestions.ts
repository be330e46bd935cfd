/**
 * Lists at the caret of what a word may become. The focus stays where people write: the arrow keys choose, Enter and Tab
 * take, and Escape closes the list.
 */

export interface Suggestions {
	/** Its children are the suggestions. */
	readonly list: Element;
	/** Has the focus, and tells screen readers what is chosen. */
	readonly input: Element;
	take(index: number): void;
	close(): void;
}

/** From the last one on to the first, and back. */
export function chooseSuggestion({ list, input }: Pick<Suggestions, 'list' | 'input'>, index: number): void {
	const { children } = list;
	children[chosenIn(list)]?.removeAttribute('aria-selected');
	const chosen = children[(index + children.length) % children.length];
	chosen.ariaSelected = 'true';
	input.setAttribute('aria-activedescendant', chosen.id);
}

/** To be heard before whatever the key does where people write. */
export function useSuggestionKey(event: KeyboardEvent, suggestions: Suggestions): void {
	if (event.shiftKey || event.ctrlKey || event.altKey || event.metaKey || event.isComposing) return;
	const { list } = suggestions;
	const chosen = chosenIn(list);
	const step = (by: 1 | -1) => {
		chooseSuggestion(suggestions, chosen + by);
		list.children[chosenIn(list)].scrollIntoView({ block: 'nearest' });
	};
	const act = {
		ArrowDown: () => step(1),
		ArrowUp: () => step(-1),
		Enter: () => suggestions.take(chosen),
		Tab: () => suggestions.take(chosen),
		Escape: () => suggestions.close(),
	}[event.key];
	if (!act) return;
	event.preventDefault();
	event.stopImmediatePropagation();
	act();
}

function chosenIn({ children }: Element): number {
	return [...children].findIndex(({ ariaSelected }) => ariaSelected === 'true');
}
