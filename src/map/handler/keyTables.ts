/** The legacy numbers by which browsers name keys, and what the engine calls them. */

import { VYXKey } from '../../protocol/keys';

export const keyCodes = {
	BACKSPACE: 8,
	TAB: 9,
	ENTER: 13,
	PAUSE: 19,
	CAPSLOCK: 20,
	ESCAPE: 27,
	SPACE: 32,
	PAGEUP: 33,
	PAGEDOWN: 34,
	END: 35,
	HOME: 36,
	LEFT: 37,
	UP: 38,
	RIGHT: 39,
	DOWN: 40,
	INSERT: 45,
	DELETE: 46,
	/** With the digit added; on the keypad it is 96 and the digit. */
	NUM0: 48,
	A: 65,
	C: 67,
	D: 68,
	K: 75,
	L: 76,
	M: 77,
	N: 78,
	O: 79,
	R: 82,
	V: 86,
	X: 88,
	Y: 89,
	Z: 90,
	CONTEXTMENU: 93,
	F1: 112,
	F2: 113,
	F3: 114,
	F5: 116,
	F9: 120,
	F10: 121,
	F12: 123,
	COMMA: 188,
	PERIOD: 190,
	/** An input method has taken the key. */
	COMPOSING: 229,
} as const;

/** `count` keys whose numbers follow each other on both sides. */
function run(browserKey: number, engineKey: number, count: number): [number, number][] {
	return Array.from({ length: count }, (_, i) => [browserKey + i, engineKey + i]);
}

/** Keys that aren't listed go to the engine under the browser's number. */
const engineKeys = new Map<number, number>([
	[8, VYXKey.BACKSPACE],
	[9, VYXKey.TAB],
	[13, VYXKey.RETURN],
	[27, VYXKey.ESCAPE],
	[32, VYXKey.SPACE],
	[33, VYXKey.PAGEUP],
	[34, VYXKey.PAGEDOWN],
	[35, VYXKey.END],
	[36, VYXKey.HOME],
	[37, VYXKey.LEFT],
	[38, VYXKey.UP],
	[39, VYXKey.RIGHT],
	[40, VYXKey.DOWN],
	[45, VYXKey.INSERT],
	[46, VYXKey.DELETE],
	...run(48, VYXKey.NUM0, 10),
	...run(65, VYXKey.A, 26),
	[93, VYXKey.CONTEXTMENU],
	...run(96, VYXKey.NUM0, 10),
	[106, VYXKey.MULTIPLY],
	[107, VYXKey.ADD],
	[109, VYXKey.SUBTRACT],
	[110, VYXKey.DECIMAL],
	[111, VYXKey.DIVIDE],
	...run(112, VYXKey.F1, 12),
	[144, VYXKey.NUMLOCK],
	[145, VYXKey.SCROLLLOCK],
	[173, VYXKey.SUBTRACT],
	[186, VYXKey.SEMICOLON],
	[187, VYXKey.EQUAL],
	[188, VYXKey.COMMA],
	[189, VYXKey.SUBTRACT],
]);

export function toVYXKeyCode(browserKey: number): number {
	return engineKeys.get(browserKey) ?? browserKey;
}

/** Keys that type nothing and go to the engine as they are pressed. The text input sends the others. */
export const handleOnKeyDownKeys: ReadonlySet<number> = new Set([
	keyCodes.TAB,
	keyCodes.PAUSE,
	keyCodes.CAPSLOCK,
	keyCodes.ESCAPE,
	keyCodes.PAGEUP,
	keyCodes.PAGEDOWN,
	keyCodes.END,
	keyCodes.HOME,
	keyCodes.LEFT,
	keyCodes.UP,
	keyCodes.RIGHT,
	keyCodes.DOWN,
	keyCodes.INSERT,
	keyCodes.CONTEXTMENU,
	keyCodes.F2,
	keyCodes.F5,
	keyCodes.F9,
]);

/** Keys that the engine gets too, but that by themselves neither move the caret nor change the text. */
export const passiveKeys: ReadonlySet<string> = new Set(['Shift', 'Alt', 'AltGraph', 'CapsLock', 'Escape']);

/** The levels that a zoom key changes: "=", "+" and "-" have other numbers in every browser. */
export const zoomKeys: ReadonlyMap<number, number> = new Map([
	...[187, 107, 61, 171].map((key) => [key, 1] as const),
	...[189, 109, 173].map((key) => [key, -1] as const),
]);

/** The key belongs to an input method, also when it only confirms or cancels there. */
export function isComposing(event: KeyboardEvent): boolean {
	return event.isComposing || event.keyCode === keyCodes.COMPOSING;
}

export function holdsNothing({ ctrlKey, altKey, shiftKey, metaKey }: KeyboardEvent): boolean {
	return !(ctrlKey || altKey || shiftKey || metaKey);
}
