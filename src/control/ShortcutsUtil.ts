/**
 * Which keys stand for a command, as menus, tooltips and the help show it; `JSDialog.ShortcutsUtil`. Which key runs
 * what is the matter of `src/map/commands/Shortcuts.ts`.
 */

import { app } from '../core/app';
import { _ } from '../core/translate';
import { keyboardShortcuts } from '../map/commands/Shortcuts';
import { entryOfLanguage } from '../protocol/entryOfLanguage';
import type { ShortcutTable } from '../protocol/shortcuts';

declare global {
	interface Window {
		/** The engine's tables, once they are loaded: for all, by the type of document, and by language. */
		vyxShortcutsMap?: ShortcutTable;
		vyxShortcutsDocType?: Readonly<Record<string, ShortcutTable>>;
		vyxShortcutsL10N?: Readonly<Record<string, Partial<Record<string, ShortcutTable>>>>;
		/** What "Ctrl", "Shift" and "Alt" are called in a language. */
		vyxShortcutsModifierL10N?: Readonly<Record<string, ShortcutTable>>;
	}
}

/** Menu entries and actions of the client that do what a command of the engine does. */
const VYX_ALIASES = new Map([
	['print', '.vyx:Print'],
	['save', '.vyx:Save'],
	['insertcomment', '.vyx:InsertAnnotation'],
	['hyperlinkdialog', '.vyx:HyperlinkDialog'],
]);

const EXPLICIT_ALIASES = new Map([
	['keyboard-shortcuts', 'Ctrl+Shift+?'],
	['find', 'Ctrl+F'],
	['switchtoedit', 'Ctrl+Shift+E'],
]);

const PASTE_SPECIAL = 'Ctrl+Shift+Alt+V';

const modifiers = ['Ctrl', 'Shift', 'Alt'];
const macSymbols = new Map([
	['⌘', 'Command'],
	['⌥', 'Option'],
]);

class ShortcutsUtilClass {
	private readonly _maps = new Map<string, Map<string, string>>();

	docType(): string {
		return app.map?._docLayer?._docType ?? '';
	}

	map(): Map<string, string> {
		const docType = this.docType();
		let map = this._maps.get(docType);
		if (!map) {
			map = this.buildMap(docType);
			if (window.vyxShortcutsMap) this._maps.set(docType, map);
		}
		return map;
	}

	buildMap(docType: string): Map<string, string> {
		const map = new Map(
			[
				window.vyxShortcutsMap,
				window.vyxShortcutsDocType?.[docType],
				entryOfLanguage(window.vyxShortcutsL10N, app.UI.language.fromURL)?.[docType],
			].flatMap((table) => Object.entries(table ?? {})),
		);
		// No menu names a key on which the client does something else, or nothing.
		for (const [command, shortcut] of map) {
			if (runs(shortcut, command, docType) !== false) continue;
			const common = window.vyxShortcutsMap?.[command] ?? '';
			if (runs(common, command, docType)) map.set(command, common);
			else map.delete(command);
		}
		// Browsers paste plain text on the engine's own key.
		if (runs(PASTE_SPECIAL, '.vyx:PasteSpecial', docType)) map.set('.vyx:PasteSpecial', PASTE_SPECIAL);
		for (const [alias, command] of VYX_ALIASES) {
			const shortcut = map.get(command);
			if (shortcut) map.set(alias, shortcut);
		}
		for (const [alias, shortcut] of EXPLICIT_ALIASES) map.set(alias, shortcut);
		return map;
	}

	hasShortcut(command: string): boolean {
		return Boolean(this.map().get(command));
	}

	/** In the words of the language and the signs of the computer. */
	getShortcutText(command: string): string | undefined {
		const shortcut = this.map().get(command);
		return shortcut ? app.util.replaceCtrlAltInMac(this.localizeModifiers(shortcut)) : undefined;
	}

	getTooltipLabel(label: string, command: string): string {
		const shortcut = this.getShortcutText(command);
		return shortcut ? `${_(label).replace('~', '')} (${shortcut})` : label;
	}

	/** Markup for an entry of a menu. */
	getMenuLabel(label: string, command: string): string {
		const shortcut = this.getShortcutText(command);
		if (!shortcut) return label;
		return `${_(label).replace('~', '')} <span class="shortcut">${app.QFUtil.escapeHtml(shortcut)}</span>`;
	}

	/** "Bold (Ctrl+B)" has a shortcut at its end, "Red (dark)" has none. */
	splitTooltip(tooltip: string): { label: string; shortcut: string } | null {
		const [, label, shortcut] = /^(.*\S)\s*\(([^()]+)\)$/s.exec(tooltip) ?? [];
		if (!shortcut) return null;
		const first = shortcut.split('+')[0];
		const known = [
			...modifiers,
			...macSymbols.keys(),
			...modifiers.map((name) => this.localizeModifiers(name)),
		];
		const isShortcut = shortcut.includes('+') ? known.includes(first) : /^F\d+$/.test(shortcut);
		return isShortcut ? { label, shortcut } : null;
	}

	/** The keys as they are drawn in help pages and tooltips. */
	createKeyCap(shortcut: string): HTMLElement {
		const cap = document.createElement('kbd');
		for (const key of shortcut.split(/\+(?=.)/)) {
			if (cap.hasChildNodes()) cap.append(span('+', { className: 'kbd--plus' }));
			const name = macSymbols.get(key);
			cap.append(name ? span(key, { role: 'img', ariaLabel: _(name) }) : key);
		}
		return cap;
	}

	/** The help has an element for each key. Those with a plus between them become one. */
	groupKeys(container: HTMLElement): void {
		for (const first of container.querySelectorAll('kbd')) {
			if (!first.isConnected && !container.contains(first)) continue;
			let text = first.textContent;
			for (let plus = first.nextSibling; isPlus(plus) && plus.nextSibling?.nodeName === 'KBD'; ) {
				const key = plus.nextSibling;
				text += `+${key.textContent}`;
				const following = key.nextSibling;
				plus.remove();
				key.remove();
				plus = following;
			}
			first.replaceWith(this.createKeyCap(text));
		}
	}

	localizeModifiers(text: string): string {
		const names = entryOfLanguage(window.vyxShortcutsModifierL10N, app.UI.language.fromURL) ?? {};
		const local = Object.entries(names).reduce((text, [english, name]) => text.replace(english, name), text);
		return local.replace(/(?<=\+)Space$/, () => _('Space'));
	}
}

/** Keys that the client doesn't send, and "#", for which the engine gets a digit. */
const neverSent = /^(Shift\+)?F(1|3|4|6|7|8|10|11|12)$|#$/;

/** Whether the client runs the command on the shortcut; undefined where it leaves that to the engine. */
function runs(shortcut: string, command: string, docType: string): boolean | undefined {
	const action = keyboardShortcuts.actionAheadOf(shortcut, docType);
	if (action === undefined) return neverSent.test(shortcut) ? false : undefined;
	return (VYX_ALIASES.get(action) ?? action) === command;
}

function isPlus(node: Node | null): node is HTMLElement {
	return node instanceof HTMLElement && node.classList.contains('kbd--plus');
}

function span(text: string, members: Partial<HTMLElement>): HTMLElement {
	const element = document.createElement('span');
	element.textContent = text;
	return Object.assign(element, members);
}

export const ShortcutsUtil = new ShortcutsUtilClass();
