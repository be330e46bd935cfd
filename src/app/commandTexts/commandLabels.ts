/** The labels of the engine's commands, by their names without ".vyx:". A "~" stands before the access letter. */

import { _ } from '../../core/translate';

export interface LabelPair {
	menu: string;
	/** Where the command stands without its menu around it. */
	context?: string;
}

interface CommandEntry {
	global?: LabelPair;
	text?: LabelPair;
	spreadsheet?: LabelPair;
	/** Of drawings too. */
	presentation?: LabelPair;
}

const all = (menu: string, context?: string): CommandEntry => ({
	global: { menu: _(menu), context: context && _(context) },
});

export const commandLabels: ReadonlyMap<string, CommandEntry> = new Map(
	Object.entries({
		Bold: all('Bold'),
		Color: all('Font Color'),
		Copy: all('Cop~y'),
		Cut: all('Cu~t'),
		Italic: all('Italic'),
		Orientation: all('Orientation'),
		Paste: all('~Paste'),
		Redo: all('~Redo'),
		Underline: all('Underline'),
		Undo: all('~Undo'),
		WordCountDialog: all('~Word Count...'),
	}),
);
