/** What a search has found. The search itself is an engine command. */

import { jsonForm, textForm } from './forms';

export interface SearchReport {
	searchString: string;
	highlightAll: boolean;
	/** Rectangles as in "textselection:". */
	searchResultSelection: { part: string; rectangles: string }[];
}

/** ← Comes after the reports of the caret and the selection that show the result. */
export const searchResultSelection = jsonForm<SearchReport>('searchresultselection:');

/** ← The phrase that isn't in the document. */
export const searchNotFound = textForm('searchnotfound:');
