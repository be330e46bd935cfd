/** In other languages than English, some commands have other keys. Those that name a letter and no key type it. */

import { entryOfLanguage } from '../../src/protocol/entryOfLanguage';
import { key, textInput, vyx } from '../../src/protocol/input';
import type { DocumentType } from '../../src/protocol/session';
import {
	type ShortcutTable,
	vyxShortcutsDocType,
	vyxShortcutsL10N,
	vyxShortcutsMap,
} from '../../src/protocol/shortcuts';
import type { View } from '../View';
import type { MessageHandler } from './handler';
import { codeOf } from './shortcuts';

/** What a key does: the same as another one does in English, or a command that has none there; or nothing any more. */
type Meaning = { key: number } | { command: string };

const nothing: Meaning = { key: 0 };

/** By the codes of the keys that mean something else than in English. */
function meaningsIn(language: string, type: DocumentType): Map<number, Meaning> {
	const english: ShortcutTable = { ...vyxShortcutsMap, ...vyxShortcutsDocType[type] };
	const own = Object.entries(entryOfLanguage(vyxShortcutsL10N, language)?.[type] ?? {});
	const meanings = new Map<number, Meaning>();
	for (const [command] of own) {
		const code = codeOf(english[command]);
		if (code) meanings.set(code, nothing);
	}
	for (const [command, shortcut] of own) {
		const code = codeOf(shortcut);
		const inEnglish = codeOf(english[command]);
		if (code) meanings.set(code, inEnglish ? { key: inEnglish } : { command });
	}
	return meanings;
}

/** Has the handler of keys, which knows the English ones, understand those of each view's language. */
export function withOwnKeys(
	type: DocumentType,
	handlers: Map<string, MessageHandler>,
): Map<string, MessageHandler> {
	const keys = handlers.get(key.prefix.trim())!;
	const letters = handlers.get(textInput.prefix.trim())!;
	const commands = handlers.get(vyx.prefix.trim())!;
	const meaningsOf = new WeakMap<View, Map<number, Meaning>>();
	return new Map(handlers).set(keys.word, {
		word: keys.word,
		handle(view, line, payload) {
			const meanings = meaningsOf.get(view) ?? meaningsIn(view.language, type);
			meaningsOf.set(view, meanings);
			const message = key.read(line);
			const { type: event, char, sequence } = message;
			if (event === 'input' && char && !message.key) {
				letters.handle(
					view,
					textInput.write({ id: '0', text: String.fromCharCode(char), sequence }),
					payload,
				);
				return;
			}
			const meaning = meanings.get(message.key);
			if (!meaning) {
				keys.handle(view, line, payload);
				return;
			}
			if ('command' in meaning && message.type === 'input') {
				commands.handle(view, vyx.write({ command: meaning.command }), payload);
			}
			// The page waits for an answer to its key.
			keys.handle(view, key.write({ ...message, key: 'key' in meaning ? meaning.key : 0 }), payload);
		},
	});
}
