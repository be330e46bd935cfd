/** The pane changes in place, so that who types, chooses or listens in it goes on. */

import { keepFocus } from '../../control/slides/sorter/SlidePicture';

/** The same text again would be read out again. */
export function showText(element: HTMLElement, text: string): void {
	if (element.textContent !== text) element.textContent = text;
}

/** All that is in the parent then, in this order. What has its place already isn't touched. */
export function setChildren(parent: HTMLElement, children: readonly HTMLElement[]): void {
	const wanted = new Set<Element>(children);
	for (const child of [...parent.children]) if (!wanted.has(child)) child.remove();
	let place = parent.firstElementChild;
	for (const child of children) {
		if (child === place) place = place.nextElementSibling;
		else keepFocus(child, () => parent.insertBefore(child, place));
	}
}
