/** Elements change their places while people are in them with the keyboard. */

/** Who is in the element stays there while it moves. */
export function keepFocus(element: HTMLElement, move: () => void): void {
	const { activeElement } = document;
	move();
	if (element.contains(activeElement)) (activeElement as HTMLElement).focus({ preventScroll: true });
}

/** Into the parent, in that order. What has its place already isn't touched, nor is what else stands there. */
export function placeInOrder(parent: HTMLElement, elements: readonly HTMLElement[]): void {
	const placed = new Set<Element>(elements);
	const nextPlaced = (from: Element | null): Element | null => {
		let next = from;
		while (next && !placed.has(next)) next = next.nextElementSibling;
		return next;
	};
	let next = nextPlaced(parent.firstElementChild);
	for (const element of elements) {
		if (element === next) next = nextPlaced(next.nextElementSibling);
		else keepFocus(element, () => parent.insertBefore(element, next));
	}
}
