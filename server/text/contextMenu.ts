/** What the right button offers in a text: other words for a mistake, the link under the caret, and the clipboard. */

import { type ContextMenuEntry, contextMenu } from '../../src/protocol/contextMenu';
import { argumentIn } from '../messages/arguments';
import { readPlain } from './copying/html';
import { linkAt } from './fields/fields';
import { linkedTextAt } from './fields/links';
import { errorsIn, type TextError } from './spelling';
import { rangeIn } from './TextModel';
import type { TextView } from './TextView';
import { insert, withFormatAtCaret } from './writing/editing';

/** Behind it stands the word that takes the mistake's place. */
const RULE = 'Spelling_';

const separator: ContextMenuEntry = { type: 'separator' };

/** On phones it is the only way to delete an object. The command's own name tells of cells. */
export const deletion: ContextMenuEntry = { type: 'command', command: '.vyx:Delete', text: 'Delete' };

export function openContextMenu(view: TextView): void {
	const { client, text, caret, hasSelection } = view;
	// The dialogs are for the document, and not for a text in a window.
	const { type, views } = view.document;
	const isInWindow = views.get(view.id) !== view;
	const isPage = type === 'text' && !isInWindow;
	const mayLead = type !== 'spreadsheet' && !isInWindow;
	const isPicture = view.pictures?.picture !== undefined;
	const suggestions = mistakeAt(view)?.suggestions ?? [];
	const corrections = suggestions.map(
		(word): ContextMenuEntry => ({
			type: 'command',
			text: word,
			command: `.vyx:SpellCheckApplySuggestion?ApplyRule:string=${encodeURIComponent(RULE + word)}`,
		}),
	);
	const menu = [
		...corrections,
		separator,
		...commands(linkAt(text, caret) ? ['OpenHyperlink', 'CopyHyperlinkLocation'] : []),
		...commands(mayLead && linkAt(text, caret) ? ['EditHyperlink'] : []),
		...commands(mayLead && linkedTextAt(text, caret) ? ['RemoveHyperlink'] : []),
		separator,
		...commands(['Cut', 'Copy'], hasSelection),
		...commands(['Paste']),
		...(isPicture ? [deletion] : []),
		separator,
		...(isPicture
			? commands(['TransformDialog'])
			: commands(isPage ? ['FontDialog', 'SpellingAndGrammarDialog'] : [])),
	];
	client.send(contextMenu.write({ menu }));
}

export function commands(names: string[], enabled = true): ContextMenuEntry[] {
	return names.map((name) => ({ type: 'command', command: `.vyx:${name}`, enabled }));
}

export function applySuggestion(view: TextView, args: unknown): boolean {
	const word = decodeURIComponent(String(argumentIn(args, 'ApplyRule'))).slice(RULE.length);
	const mistake = mistakeAt(view);
	if (!mistake?.suggestions.includes(word)) return false;
	const { start, end } = mistake;
	view.select(rangeIn(view.caret.paragraph, start, end - start));
	insert(view, withFormatAtCaret(view, readPlain(word)), 'correction');
	return true;
}

function mistakeAt({ text, words, caret: { paragraph, offset } }: TextView): TextError | undefined {
	return errorsIn(text.paragraphs[paragraph].text, words).find(
		({ start, end }) => start <= offset && offset <= end,
	);
}
