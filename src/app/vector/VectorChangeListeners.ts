/** Who hears of each change to the pages that are drawn from their objects. */

/**
 * `answered` are the objects that an answer of the server has replaced, added or removed; it is empty for a change that
 * no answer brought, and missing where anything may have changed. `inputSequence` is this view's newest input that the
 * answer includes.
 */
export type VectorChangeListener = (answered?: readonly number[], inputSequence?: number) => void;

export class VectorChangeListeners {
	/** Replaced, never changed: who is removed meanwhile is still told. */
	private listeners: readonly VectorChangeListener[] = [];

	add(listener: VectorChangeListener): void {
		this.listeners = [...this.listeners, listener];
	}

	remove(listener: VectorChangeListener): void {
		this.listeners = this.listeners.filter((other) => other !== listener);
	}

	fire(answered?: readonly number[], inputSequence?: number): void {
		for (const listener of this.listeners) listener(answered, inputSequence);
	}
}

/** Of the page's whole life, whatever renderer follows. */
export const vectorChanges = new VectorChangeListeners();
