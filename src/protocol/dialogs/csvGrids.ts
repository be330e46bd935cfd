/** The preview of a text that is about to become rows and columns. The server splits it. */

import type { WidgetJSON } from './widgets';

export interface CsvGrid {
	/** How many characters the longest line has: the length of the ruler. */
	posCount?: number;
	/** The lines are split at fixed places, which the ruler shows. */
	isFixedMode?: boolean;
	/** Those places: characters before them. */
	splits?: number[];
	columns?: CsvColumn[];
	rows?: CsvRow[];
	/** The lines before this one stay out. */
	firstImportedLine?: number;
	/** What a column can be; its position is the number of a type. */
	typeNames?: string[];
}

export interface CsvColumn {
	index: number;
	/** In characters. */
	width: number;
	selected?: boolean;
	typeName?: string;
}

export interface CsvRow {
	/** Of the text, from 0. */
	lineIndex: number;
	cells: { text?: string }[];
}

/** The grid may stand in a member of its own. */
export interface CsvGridJSON extends WidgetJSON, CsvGrid {
	data?: CsvGrid;
}

/** The data of the events "selectcolumn" and "setcolumntype". */
export interface CsvColumnChoice {
	column: number;
	ctrl: boolean;
	shift: boolean;
}
export interface CsvTypeChoice {
	column: number;
	type: number;
}
