/** How recorded changes look in a text. */

import { Mark } from '../text/TextModel';

export interface Look {
	/** Unless the letters have a colour of their own. */
	ink?: string;
	/** Behind the letters. */
	ground?: string;
	rule?: 'below' | 'through';
}

const unchanged: Look = {};

/** What has no look leaves its room empty. */
export interface ChangesLook {
	inserted?: Look;
	deleted?: Look;
}

const inline: ChangesLook = {
	inserted: { ink: '#1e7a3c', rule: 'below' },
	deleted: { ink: '#b3261e', rule: 'through' },
};

/**
 * By the modes in which a text is looked at: as people write, and the two sides of a comparison. Their lines stand beside
 * each other, so each has room for both texts.
 */
export const changesLooks = [inline, { deleted: { ground: '#ffd9d6' } }, { inserted: { ground: '#d3f2da' } }];

/** `hidden` marks take no room, and the text stands there as if it had always been so. */
export function changeOf(marks: number, hidden: number, looks: ChangesLook = inline): Look | undefined {
	if (hidden) return marks & hidden ? undefined : unchanged;
	if (marks & Mark.inserted) return looks.inserted;
	return marks & Mark.deleted ? looks.deleted : unchanged;
}
