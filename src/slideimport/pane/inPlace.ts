/** The pane changes in place, so that who types, chooses or listens in it goes on. */

import { placeInOrder } from '../../control/slides/sorter/placing';

/** Changes the text only where it is another one: screen readers would read it out again. */
export function showText(element: HTMLElement, text: string): void {
	if (element.textContent !== text) element.textContent = text;
}

/** All that is in the parent then, in this order. What has its place already isn't touched. */
export function setChildren(parent: HTMLElement, children: readonly HTMLElement[]): void {
	const wanted = new Set<Element>(children);
	for (const child of [...parent.children]) if (!wanted.has(child)) child.remove();
	placeInOrder(parent, children);
}
