/**
 * Comments and tracked changes. The server has one list of each; every change of it goes to every view as the whole
 * record. Places are twips, and rectangles are written as in "rectangles.ts".
 */

import { jsonForm, type Whole } from './forms';

/** What has become of a comment while changes are recorded. */
export const CommentLayoutStatus = {
	INVISIBLE: 0,
	VISIBLE: 1,
	INSERTED: 2,
	DELETED: 3,
	NONE: 4,
	HIDDEN: 5,
} as const;

type Action = 'Add' | 'Remove' | 'RedlinedDeletion' | 'Modify' | 'Resolve' | 'SearchHighlight' | 'Focus';

export interface CommentReport {
	/** None in a list. */
	action?: Action;
	id: Whole;
	/** The comment that it answers; "0" for none. `parentId` counts where both are there. */
	parent?: Whole;
	parentId?: Whole;
	author?: string;
	text?: string;
	/** The comment's text with its formats, in texts. */
	html?: string;
	/** On the author's clock, and in UTC. */
	dateTime?: string;
	dateTimeUtc?: string;
	resolved?: 'true' | 'false';
	threaded?: 'true';
	layoutStatus?: string;

	/** Texts: where it is about, and each line of that. */
	anchorPos?: string;
	textRange?: string;
	/** Slides and drawings: their page, and the marker or the area on it. */
	part?: string;
	rectangle?: string;
	hasArea?: boolean;
	/** Sheets: the index of the sheet, and the first and the last cell as "column, row, column, row". */
	tab?: Whole;
	cellRange?: string;

	/** What a search has found in it: two places, each a paragraph and an index. */
	searchSelection?: string;
	searchText?: string;
	searchOccurrence?: number;
}

export interface ChangeReport {
	action?: Action;
	/** Its number in the document. */
	index: number;
	author?: string;
	dateTime?: string;
	/** What somebody says of the change, and what it did. */
	comment?: string;
	description?: string;
	textRange?: string;
}

/** ← A comment has come, gone or changed. */
export const comment = jsonForm<{ comment: CommentReport }>('comment:');
/** ← The same for a tracked change: what is said of it, or the change itself. */
export const redlineTableModified = jsonForm<{ redline: ChangeReport }>('redlinetablemodified:');
export const redlineTableChanged = jsonForm<{ redline: ChangeReport }>('redlinetablechanged:');

/** → Ask for the lists; ← they come without the command's name, as `comments` and as `redlines`. */
export const commentsCommand = '.vyx:ViewAnnotations';
export const changesCommand = '.vyx:AcceptTrackedChanges';
