/**
 * The dispatch table: which handler gets which message of the server, by the message's first word. Every
 * feature lists its rows in its own `messages.ts`, and `src/main.ts` hands them in.
 */

import type { JSDialogCallback } from '../../control/jsdialog/builder/widgetTypes';
import type { CanvasTileLayer } from '../../layer/tile/CanvasTileLayer';
import { leadingWord, type MessageForm } from '../../protocol/forms';

export interface MessageRow {
	word: string;
	/** The message is about the open document: it waits until the document has its layer. */
	needsLayer: boolean;
	/**
	 * `payload` is what follows the line in a binary frame, as it came: a tile, a picture, a font. `callback` comes
	 * with the client's own messages.
	 */
	handle(layer: CanvasTileLayer, textMsg: string, payload?: Uint8Array, callback?: JSDialogCallback): void;
}

const table = new Map<string, MessageRow>();

/** Takes the lists of features. Two rows for one word are a mistake, whoever brings them. */
export function addMessages(...lists: MessageRow[][]): void {
	for (const row of lists.flat()) {
		if (table.has(row.word)) throw new Error(`Two handlers for the message "${row.word}"`);
		table.set(row.word, row);
	}
}

export function removeMessages(words: string[]): void {
	for (const word of words) table.delete(word);
}

export function rowOf(textMsg: string): MessageRow | undefined {
	return table.get(leadingWord(textMsg));
}

/**
 * A message about the open document. A feature that comes with one type of document may name that type's own
 * layer as the type of the first argument.
 */
export function on<Fields, Layer extends CanvasTileLayer = CanvasTileLayer>(
	form: MessageForm<Fields>,
	handle: (layer: Layer, fields: Fields, textMsg: string, payload?: Uint8Array) => void,
): MessageRow {
	return onLine<Layer>(form, (layer, textMsg, payload) =>
		handle(layer, form.read(textMsg), textMsg, payload),
	);
}

/** A message about the open document, whose handler reads the line itself. */
export function onLine<Layer extends CanvasTileLayer = CanvasTileLayer>(
	{ prefix }: { prefix: string },
	handle: (layer: Layer, textMsg: string, payload?: Uint8Array) => void,
): MessageRow {
	return { word: leadingWord(prefix), needsLayer: true, handle: handle as MessageRow['handle'] };
}

/** A message that also comes when no document is open, as the question for its password does. */
export function onAnytime<Fields>(
	form: MessageForm<Fields>,
	handle: (fields: Fields, textMsg: string, payload?: Uint8Array, callback?: JSDialogCallback) => void,
): MessageRow {
	return {
		word: leadingWord(form.prefix),
		needsLayer: false,
		handle: (_layer, textMsg, ...rest) => handle(form.read(textMsg), textMsg, ...rest),
	};
}
