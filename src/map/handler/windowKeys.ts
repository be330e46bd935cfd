/** Keys while a window that the server paints has the keyboard: nothing that is pressed then is for the document. */

import { Browser } from '../../dom/Browser';
import { VYXModifier } from '../../protocol/modifiers';
import { engineKeyOf } from './documentKeys';
import type { Keyboard } from './Keyboard';

export const windowKeys = {
	/** A key that comes through the document's text input. What it makes text of goes out from there. */
	_passToWindow(this: Keyboard, event: KeyboardEvent, pressWasSent: boolean): void {
		event.stopPropagation();
		if (event.type === 'keyup') {
			if (pressWasSent) this._postKey('up', 0, windowKeyOf(event));
		} else if (!makesText(event)) {
			event.preventDefault();
			this._pressed.add(event.keyCode);
			this._postKey('input', 0, windowKeyOf(event));
			this._map._textInput?._emptyArea();
		}
	},
};

/** Keys that come as bits of those that are pressed with them. */
const modifiers = new Set(['Shift', 'Control', 'Alt', 'AltGraph', 'Meta', 'Dead']);

/**
 * Whether the window gets no key for the press, but the text that the browser makes of it: something is typed, or pasted
 * from the system's clipboard.
 */
export function makesText(event: KeyboardEvent): boolean {
	const { key, ctrlKey, metaKey, altKey } = event;
	if (modifiers.has(key)) return true;
	const isCommand = ctrlKey || metaKey || (altKey && !Browser.mac);
	if (!isCommand || event.getModifierState('AltGraph')) return key.length === 1;
	return (ctrlKey || metaKey) && key.toLowerCase() === 'v';
}

/** With Alt, a letter presses the button on which it is underlined; on a Mac it is typed. */
export function windowKeyOf(event: KeyboardEvent): number {
	return engineKeyOf(event) | (event.altKey && !Browser.mac ? VYXModifier.ALT : 0);
}
