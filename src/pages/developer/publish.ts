/** Makes the operations of a page functions of its window, for its controls and for who tries things in the console. */

export function publish(operations: Record<string, unknown>): void {
	Object.assign(window, operations);
}
