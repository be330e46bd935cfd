/** Commands for bullets and numbers before paragraphs, and for the levels of lists. */

import type { TextView } from '../TextView';
import { formatParagraphs } from '../writing/editing';
import { type ListKind, limitLevel, type ParagraphLook } from './paragraphLooks';

/**
 * The record needs a name for each ListKind, so a new kind doesn't compile until it has a command
 * here.
 */
const commandOf: Record<ListKind, string> = {
	bullets: '.vyx:DefaultBullet',
	numbers: '.vyx:DefaultNumbering',
};
const kinds = Object.entries(commandOf) as [ListKind, string][];

/**
 * The first paragraph decides for the whole selection: if it has this kind already, all leave
 * their lists, otherwise all but table rows get it.
 */
function toggleList(view: TextView, kind: ListKind): void {
	if (itemAt(view).list === kind) leaveList(view);
	// A bullet before the row of a table would stand beside the table.
	else formatParagraphs(view, ({ columns }) => (columns ? {} : { list: kind }));
}

/**
 * The level goes too, or a paragraph would come back at its old depth when it next becomes an
 * item.
 */
export function leaveList(view: TextView): void {
	formatParagraphs(view, { list: undefined, level: undefined });
}

/** Where the selection begins. */
function itemAt({ text, selection }: TextView): ParagraphLook {
	return text.paragraphs[selection.from.paragraph];
}

/** False outside of lists. */
export function moveInList(view: TextView, by: number): boolean {
	if (!itemAt(view).list) return false;
	// Paragraphs outside of lists stay as they are. Levels stop at both ends: 8 and one more stays
	// 8, and 0 less one gives undefined, which is read as 0 again.
	formatParagraphs(view, ({ list, level = 0 }) => (list ? { level: limitLevel(level + by) } : {}));
	return true;
}

export const listCommands: [name: string, run: (view: TextView) => unknown][] = [
	...kinds.map(([kind, name]): [string, (view: TextView) => void] => [
		name,
		(view) => toggleList(view, kind),
	]),
	['.vyx:RemoveBullets', leaveList],
	['.vyx:IncrementLevel', (view) => moveInList(view, 1)],
	['.vyx:DecrementLevel', (view) => moveInList(view, -1)],
];

type ListState = boolean | 'enabled' | 'disabled';

/**
 * Rows have both toggles disabled, in keeping with toggleList, which passes over them.
 */
export function listStates({ list, columns }: ParagraphLook): [name: string, state: ListState][] {
	return [
		...kinds.map(([kind, name]): [string, ListState] => [name, columns ? 'disabled' : kind === list]),
		...['.vyx:IncrementLevel', '.vyx:DecrementLevel', '.vyx:RemoveBullets'].map(
			(name): [string, ListState] => [name, list ? 'enabled' : 'disabled'],
		),
	];
}
