/**
 * A container with a single child has no element of its own: that of its parent gets its id. An update of the
 * container must not replace it, as other widgets may be in there too.
 */

const borrowed = new WeakSet<Element>();

export function borrow(element: Element): void {
	borrowed.add(element);
}

export function isBorrowed(element: Element): boolean {
	return borrowed.has(element);
}
