/** What can take the focus, and where it goes next. */

/** Works on markup that isn't on the page too. A tab index of -1 counts: the keys of lists and grids lead there. */
export const FocusableSelector = [
	'button',
	'input',
	'select',
	'textarea',
	'a[href]',
	'iframe',
	'[tabindex]',
	'[contenteditable]:not([contenteditable="false"])',
]
	.map((selector) => `${selector}:not([disabled])`)
	.join(',');

/** "next" searches forwards, every other word backwards. */
type Direction = string;

/** Empty elements at both ends of a container, which pass the focus on. */
const markers = { begin: 'jsdialog-begin-marker', end: 'jsdialog-end-marker' };

export function IsFocusable(element?: Element | null): element is HTMLElement {
	return element instanceof HTMLElement && element.matches(FocusableSelector) && isVisibleWidget(element);
}

function isVisibleWidget(element: HTMLElement): boolean {
	if (Object.values(markers).some((marker) => element.classList.contains(marker))) return false;
	return element.checkVisibility({ visibilityProperty: true, contentVisibilityAuto: true });
}

/** In the order of the document. */
export function GetFocusableElements(container: ParentNode): HTMLElement[] {
	return [...container.querySelectorAll(FocusableSelector)].filter(IsFocusable);
}

/** Where Tab leads. */
export function GetTabStops(container: ParentNode): HTMLElement[] {
	return [...container.querySelectorAll(FocusableSelector)].filter(isTabStop);
}

export function FindFirstTabStop(container: ParentNode): HTMLElement | undefined {
	return [...container.querySelectorAll(FocusableSelector)].find(isTabStop);
}

/** In a view of thousands of entries one of them is, so the costly question comes last. */
function isTabStop(element: Element): element is HTMLElement {
	return (element as HTMLElement).tabIndex >= 0 && IsFocusable(element);
}

export function FindFocusableWithin(element: ParentNode, direction: Direction): HTMLElement | null {
	const found = element.querySelectorAll(FocusableSelector);
	const inOrder = direction === 'next' ? Array.from(found) : Array.from(found).reverse();
	return inOrder.find(IsFocusable) ?? null;
}

/** The element itself, what lies in it, or the next of its siblings for which that gives something. */
export function FindFocusableElement(
	element: Element | null | undefined,
	direction: Direction,
): HTMLElement | null {
	for (let at = element; at; at = siblingOf(at, direction)) {
		const found = IsFocusable(at) ? at : FindFocusableWithin(at, direction);
		if (found) return found;
	}
	return null;
}

export function FindNextFocusableSiblingElement(element: Element, direction: Direction): HTMLElement | null {
	return FindFocusableElement(siblingOf(element, direction), direction);
}

function siblingOf(element: Element, direction: Direction): Element | null {
	return direction === 'next' ? element.nextElementSibling : element.previousElementSibling;
}

/** Tab goes from the last element of the container to the first, and back with Shift. */
export function MakeFocusCycle(container: HTMLElement, failed?: () => void): void {
	const [begin, end] = [markers.begin, markers.end].map((marker) => {
		const element = document.createElement('div');
		element.className = `jsdialog autofilter ${marker}`;
		element.tabIndex = 0;
		return element;
	});
	container.prepend(begin);
	container.append(end);
	container.addEventListener('focusin', ({ target }) => {
		if (target !== begin && target !== end) return;
		// Of a row of tabs or a list only the current one is a stop of Tab.
		const stops = GetTabStops(container);
		const next = (stops.length ? stops : GetFocusableElements(container)).at(target === end ? 0 : -1);
		if (next) next.focus();
		else failed?.();
	});
}

/** To the widget behind it, else to the one before it, else to the first of the window. */
export function moveFocusFromDisabledElement(source: Element): void {
	const window = source.closest('.jsdialog-window');
	if (!window) return;
	const next =
		FindNextFocusableSiblingElement(source, 'next') ??
		FindNextFocusableSiblingElement(source, 'prev') ??
		GetFocusableElements(window)[0];
	next?.focus();
}
