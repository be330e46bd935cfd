/** Puts an element into a parent, behind another child or first. Whoever writes in it goes on: the caret stays. */
export function moveAfter(parent: Element, last: Element | null, element: HTMLElement): void {
	const next = last ? last.nextElementSibling : parent.firstElementChild;
	if (next === element) return;
	if (!element.isConnected || !('moveBefore' in parent)) {
		parent.insertBefore(element, next);
		return;
	}
	const { anchorNode, anchorOffset } = document.getSelection()!;
	parent.moveBefore(element, next);
	if (element.contains(document.activeElement) && element.contains(anchorNode))
		document.getSelection()!.collapse(anchorNode, anchorOffset);
}
