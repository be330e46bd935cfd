/** Keys that stand for commands: those that the client's menus show. */

import { key } from '../../src/protocol/input';
import { VYXKey } from '../../src/protocol/keys';
import { VYXModifier } from '../../src/protocol/modifiers';
import { vyxShortcutsDocType, vyxShortcutsMap } from '../../src/protocol/shortcuts';
import type { TextView } from '../text/TextView';
import { type MessageHandler, on } from './handler';
import { pressKey } from './typing';

/** What the shortcuts call keys that are called something else here. */
const keyNames = new Map([
	['-', 'SUBTRACT'],
	['+', 'ADD'],
	['*', 'MULTIPLY'],
	[',', 'COMMA'],
	[';', 'SEMICOLON'],
]);

/** Keys for which clients send the browser's code. */
const browserCodes = new Map([
	['.', 190],
	['/', 191],
	['[', 219],
	[']', 221],
]);

const modifiers = [
	['Ctrl+', VYXModifier.CTRL],
	['Shift+', VYXModifier.SHIFT],
	['Alt+', VYXModifier.ALT],
] as const;

/** Takes the keys of a text: first those that write and move, then those of its commands. */
export function keysAndShortcuts<View extends TextView>(
	commands: readonly (readonly [name: string, run: (view: View) => unknown])[],
): MessageHandler {
	const shortcuts: Record<string, string> = { ...vyxShortcutsMap, ...vyxShortcutsDocType.text };
	const byKey = new Map(commands.map(([name, run]) => [codeOf(shortcuts[name]), run]));
	return on(key, (view: View, message) => {
		if (message.type === 'input' && !pressKey(view, message.key)) byKey.get(message.key)?.(view);
	});
}

/** "Ctrl+Shift+C" as key messages have it. */
export function codeOf(shortcut = ''): number | undefined {
	let name = shortcut;
	let held = 0;
	for (const [modifier, bit] of modifiers) {
		if (!name.startsWith(modifier)) continue;
		name = name.slice(modifier.length);
		held |= bit;
	}
	const keyName = keyNames.get(name) ?? name.toUpperCase().replace(/^\d$/, 'NUM$&');
	const code = browserCodes.get(name) ?? (VYXKey as Record<string, number>)[keyName];
	return code && code | held;
}
