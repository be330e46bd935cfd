/** How wide the columns of a list are. */

import type { TreeViewJSON } from '../../../protocol/dialogs/trees';
import { cellText, type ListKind } from './description';

/** For columns that say very little, or very much. */
const FEWEST_LETTERS = 4;
const MOST_LETTERS = 60;

/**
 * Gives the list its grid tracks. In a short one all rows share them, and the browser measures their texts. In a long
 * one each row has its own, so they follow from the number of letters.
 */
export function setTracks({ style }: HTMLElement, data: TreeViewJSON, kind: ListKind, isLong: boolean): void {
	const narrow = isLong ? 'var(--treeview-narrow-column)' : 'min-content';
	let allLetters = 0;
	const longest = Array.from({ length: kind.columns }, () => 0);
	for (const entry of data.entries ?? []) {
		for (const [at, cell] of (entry.columns ?? []).entries()) {
			longest[at] = Math.max(longest[at], cellText(entry, cell).length);
		}
	}
	const tracks = longest.map((letters, at) => {
		if (kind.toggleColumns.has(at) || (!letters && data.entries?.length)) return narrow;
		const share = Math.min(Math.max(letters, FEWEST_LETTERS), MOST_LETTERS);
		allLetters += share;
		return isLong ? `minmax(0, ${share}fr)` : 'auto';
	});
	// The sign that opens a row lies over the beginning of its first cell.
	if (kind.isRealTree) tracks.unshift('0');
	if (kind.hasState) tracks.unshift(narrow);
	style.setProperty('--treeview-tracks', tracks.join(' '));
	style.setProperty('--treeview-letters', String(allLetters));
}
