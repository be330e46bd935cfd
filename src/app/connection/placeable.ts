/**
 * A server that was started anew knows where the person was and what was selected. It has none of the windows that were
 * open, and nothing to undo. What was meant for those must not go elsewhere.
 */

import { dialogEvent, WindowId } from '../../protocol/dialogs/windows';
import { leadingWord } from '../../protocol/forms';
import { mouse, removeTextContext, selectText, textInput } from '../../protocol/input';

/** Windows of the server, by the messages that are only for them. */
const forWindows = ['windowkey', 'windowmouse', 'windowgesture', 'windowcommand'];
const byHistory = /^vyx \.vyx:(Undo|Redo)\b/;

/** Parts of the page that it has open as before. */
const ownWindows = [WindowId.Formulabar, WindowId.NotesPanel].map((id) => `${dialogEvent.prefix} ${id} `);

/** Tells of the messages of a page, one after the other, whether such a server can do what they say. */
export function placeable(isSpreadsheet: boolean): (message: string | Blob) => boolean {
	let isAstray = false;
	return (message) => {
		const line = typeof message === 'string' ? message : '';
		const word = leadingWord(line);
		// Columns and rows may have other sizes: nobody knows which cell was meant, and all that follows is for that.
		isAstray ||= isSpreadsheet && (word === mouse.prefix || word === selectText.prefix);
		if (isAstray || forWindows.includes(word) || byHistory.test(line)) return false;
		if (word === textInput.prefix || word === removeTextContext.prefix) return / id=0\b/.test(line);
		return word !== dialogEvent.prefix || ownWindows.some((start) => line.startsWith(start));
	};
}
