/** How the messages of a client find the code that handles them: each topic lists its own. */

import type { MessageForm } from '../../src/protocol/forms';
import { tellViews } from '../reports';
import type { View } from '../View';

export interface MessageHandler {
	/** The word that the message begins with. */
	word: string;
	/** `payload` is what follows the line in a binary message. */
	handle(view: View, line: string, payload: Uint8Array): void;
}

/** The list that it stands in is only for documents whose views are of that type. */
export function on<Fields, Viewed extends View = View>(
	{ prefix, read }: MessageForm<Fields>,
	handle: (view: Viewed, fields: Fields, payload: Uint8Array) => void,
): MessageHandler {
	return {
		word: prefix.trim(),
		handle(view, line, payload) {
			const fields = read(line);
			const { sequence } = fields as { sequence?: number };
			if (sequence !== undefined) view.inputSequence = sequence;
			try {
				handle(view as Viewed, fields, payload);
			} finally {
				// Input is answered also when it fails.
				tellViews(view.document, view, sequence !== undefined);
			}
		},
	};
}

/** A message that is fine and changes nothing here. */
export function ignore(word: string): MessageHandler {
	return { word, handle() {} };
}
