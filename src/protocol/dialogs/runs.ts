/** What the fields have in common whose text the server owns: stretches that look alike, and places in the text. */

/** Covers the text from `start` up to but not including `end`, in UTF-16 units. Runs follow each other. */
export interface TextRun {
	start: number;
	end: number;
}

/** In UTF-16 units; a caret has both the same. */
export interface FlatSelection {
	start: number;
	end: number;
}
