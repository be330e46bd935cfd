/**
 * A server that was started anew knows where the person was and what was selected. It has none of the windows that were
 * open, and nothing to undo. What was meant for those must not go elsewhere.
 */

import { dialogEvent, WindowId } from '../../protocol/dialogs/windows';
import { leadingWord } from '../../protocol/forms';
import { key, mouse, removeTextContext, selectText, textInput } from '../../protocol/input';
import type { DocumentType } from '../../protocol/session';

/** Windows of the server, by the messages that are only for them. */
const forWindows = ['windowkey', 'windowmouse', 'windowgesture', 'windowcommand'];
const byHistory = /^vyx \.vyx:(Undo|Redo)\b/;

/**
 * What means another place than before there. Columns and rows may have other sizes; slides and their objects have other
 * ids, which many messages name.
 */
const leadsAstray: Partial<Record<DocumentType, (word: string) => boolean>> = {
	spreadsheet: (word) => word === mouse.prefix || word === selectText.prefix,
	presentation: (word) => !typing.includes(word),
	drawing: (word) => !typing.includes(word),
};
const typing = [textInput.prefix, removeTextContext.prefix, key.prefix];

/** Tells of the messages of a page, one after the other, whether such a server can do what they say. */
export function placeable(type: DocumentType): (message: string | Blob) => boolean {
	let isAstray = false;
	return (message) => {
		const line = typeof message === 'string' ? message : '';
		const word = leadingWord(line);
		// What follows is meant for that place.
		isAstray ||= leadsAstray[type]?.(word) ?? false;
		if (isAstray || forWindows.includes(word) || byHistory.test(line)) return false;
		if (word === textInput.prefix || word === removeTextContext.prefix) return / id=0\b/.test(line);
		return word !== dialogEvent.prefix || line.startsWith(`${dialogEvent.prefix} ${WindowId.Formulabar} `);
	};
}
