/** The shortcuts that extensions bring. They get the keys that neither the client nor the engine uses. */

import { app } from '../../core/app';
import type { ShortcutTable } from '../../protocol/shortcuts';
import type { KeyboardShortcuts } from './Shortcuts';
import { Mod } from './shortcutTables';

declare global {
	interface Window {
		/** The engine's shortcuts by command, such as "Ctrl+Shift+B"; empty for a command without one. */
		vyxShortcutsMap?: ShortcutTable;
	}
}

const modifiers = new Map<string, number>([
	['ctrl', Mod.CTRL],
	['alt', Mod.ALT],
	['shift', Mod.SHIFT],
]);

/** Extensions come in the order of their ids, whatever order they were found in: the first one keeps a key. */
export function addExtensionShortcuts(shortcuts: KeyboardShortcuts): void {
	const { map, definitions } = shortcuts;
	if (!map || !window.enableExperimentalFeatures) return;
	const extensions = [...map._extensions].sort(([a], [b]) => (a < b ? -1 : 1));
	for (const [id, { options }] of extensions) {
		const { commands = [], keybindings = [] } = options.manifest.contributes ?? {};
		for (const { command, key, modifier: names = [] } of keybindings) {
			const modifier = names.reduce((bits, name) => bits | (modifiers.get(name) ?? 0), 0);
			const refuse = (why: string) => app.console.warn(`extension ${id}: keybinding ${why}`);
			if (!commands.some(({ id }) => id === command)) {
				refuse(`references unknown command "${command}"`);
			} else if (!(modifier & (Mod.CTRL | Mod.ALT))) {
				// The key types or moves something in the document.
				refuse(`for "${command}" ("${key}") needs ctrl or alt, not shift alone or no modifier`);
			} else if (shortcuts.collidesWithExisting(map.getDocType(), modifier, key)) {
				refuse(`for "${command}" ("${key}") collides with an existing shortcut and was not registered`);
			} else {
				definitions.get('default')?.push({ modifier, key, dispatchAction: `ext:${id}:${command}` });
			}
		}
	}
}

/** Whether the engine has a command on the key. */
export function isEngineShortcut(modifier: number, key: string): boolean {
	return Object.values(window.vyxShortcutsMap ?? {}).some((text) => {
		const shortcut = parseEngineShortcut(text);
		return shortcut?.modifier === modifier && shortcut.key.toLowerCase() === key.toLowerCase();
	});
}

/** What the engine calls keys that browsers call something else. */
const keyNames = new Map([
	['Return', 'Enter'],
	['Space', ' '],
	['Up', 'ArrowUp'],
	['Down', 'ArrowDown'],
	['Left', 'ArrowLeft'],
	['Right', 'ArrowRight'],
	['Esc', 'Escape'],
	['Del', 'Delete'],
	['Ins', 'Insert'],
]);

/** Reads "Ctrl+Shift+B" and the like; "Ctrl++" is Ctrl and the plus key. */
export function parseEngineShortcut(text: string): { modifier: number; key: string } | undefined {
	const [, held, name] = /^((?:(?:Ctrl|Alt|Shift)\+)*)(\+|[^+]+)$/.exec(text) ?? [];
	if (!name) return undefined;
	const names = held.toLowerCase().split('+').slice(0, -1);
	const modifier = names.reduce((bits, name) => bits | modifiers.get(name)!, 0);
	return { modifier, key: keyNames.get(name) ?? name };
}
