/**
 * Who takes a key before the engine gets it. Every feature has its own in the `keys.ts` of its folder, also one that is
 * loaded later.
 */

import { Takers } from './Takers';

/** Where a function answers true, the key is done with. `key` is the engine's, with its modifiers. */
export interface KeyTaker {
	/** In the document, ahead of the client's shortcuts. */
	beforeShortcuts?(event: KeyboardEvent): boolean;
	/** Held with Ctrl or Command. */
	command?(key: number): boolean;
	/** Held with neither, nor with Alt, as it goes down and as it comes up. */
	plainKey?(event: KeyboardEvent): boolean;
	/** Makes a move at once that the engine would only report later. Asked in views that edit. */
	move?(key: number): boolean;
	/** Whether the engine only selects something by it. So it gets the key from views that read, too. */
	selects?(key: number): boolean;
	/** Pressed beside the document, where nothing else has a use for it. */
	besideDocument?(event: KeyboardEvent): boolean;
	/** While this is so, whatever is pressed on the page goes to `ownKey`, and not to the document. */
	hasKeyboard?(): boolean;
	ownKey?(event: KeyboardEvent): void;
}

const order = ['drags', 'objects', 'slideList', 'slides', 'cells', 'text'] as const;

export const keyTakers = new Takers<(typeof order)[number], KeyTaker>(order);

/** Whoever has the keyboard in the document's place. */
export function keyboardOwner(): KeyTaker | undefined {
	return keyTakers.first((taker) => (taker.hasKeyboard?.() ? taker : undefined));
}

/** Whether one of them is done with the key; the browser does nothing with it then. */
export function takesKey(ask: (taker: KeyTaker) => boolean | undefined, event: KeyboardEvent): boolean {
	const isTaken = keyTakers.first(ask) ?? false;
	if (isTaken) event.preventDefault();
	return isTaken;
}
