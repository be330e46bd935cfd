/** The labels of the engine's commands, by their names without ".vyx:". A "~" stands before the access letter. */

import { _ } from '../../core/translate';
import { commonLabels } from './commonLabels';
import { shapeLabels } from './shapeLabels';
import { presentationLabels, spreadsheetLabels, textLabels } from './typeLabels';

export interface LabelPair {
	menu: string;
	/** Where the command stands without its menu around it. */
	context?: string;
}

/** In English: one label, or a second one for where the command stands without its menu around it. */
export type Labels = Readonly<Record<string, string | readonly [menu: string, context: string]>>;

const labels = {
	global: { ...commonLabels, ...shapeLabels },
	text: textLabels,
	spreadsheet: spreadsheetLabels,
	/** Of drawings too. */
	presentation: presentationLabels,
};

type CommandEntry = Partial<Record<keyof typeof labels, LabelPair>>;

export const commandLabels: ReadonlyMap<string, CommandEntry> = byCommand();

function byCommand(): Map<string, CommandEntry> {
	const entries = new Map<string, CommandEntry>();
	for (const [component, table] of Object.entries(labels)) {
		for (const [command, label] of Object.entries(table)) {
			// Translations have no access letters: the client finds its own.
			const [menu, context] = [label].flat().map((text) => _(text.replace('~', '')));
			const pair = { menu, context };
			entries.set(command, { ...entries.get(command), [component]: pair });
		}
	}
	return entries;
}
