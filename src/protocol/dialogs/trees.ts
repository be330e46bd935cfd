/** How lists, tables and trees are described. All of them are the widget "treelistbox". */

import type { WidgetJSON } from './widgets';

export interface TreeViewJSON extends WidgetJSON {
	entries?: TreeViewEntry[];
	/** When there are fewer than columns, they stand over the last ones. */
	headers?: TreeViewHeader[];
	/** "tree", "treegrid", "listbox" or "grid"; without one it follows from the entries. */
	role?: string;
	/** What an entry's `state` shows as: "radio", or a checkbox. */
	checkboxtype?: string;
	/** Only false keeps the rows where they are. */
	draggable?: boolean;
	/** What was searched for. In the texts of the entries the server puts each hit into square brackets. */
	highlightTerm?: string;
	singleclickactivate?: boolean;
	/** The server hears of keys that the list has no use for. */
	fireKeyEvents?: boolean;
	hideIfEmpty?: boolean;
	noSearchField?: boolean;
	/** How many rows show at once. */
	heightRows?: number;
	/** A click on a heading sorts at once, and the server hears nothing of it. */
	sortLocally?: boolean;
	/** False: the server doesn't hear where the arrow keys lead. */
	serverSyncSelection?: boolean;
}

export interface TreeViewEntry {
	/** Names the entry in events and actions. 3 and "3" are the same. */
	row: number | string;
	text?: string;
	columns?: TreeViewCell[];
	children?: TreeViewEntry[];
	/** Whether it is checked. An entry without a state has no checkbox. */
	state?: boolean;
	enabled?: boolean;
	selected?: boolean;
	/** The children come when somebody expands the entry. */
	ondemand?: boolean;
	collapsed?: boolean;
	/** Hexadecimal, without the "#". */
	textcolor?: string;
	separator?: boolean;
}

export interface TreeViewCell {
	text?: string;
	link?: string;
	/** An icon of the engine. Which of the two says nothing about the entry. */
	collapsed?: string;
	expanded?: string;
	/** The address of the icon's picture. */
	collapsedimage?: string;
	expandedimage?: string;
	/** Whether the checkbox in the cell is checked, and the column that it reports. */
	toggle?: boolean;
	togglecolumn?: number;
	editable?: boolean;
	customEntryRenderer?: boolean;
	separator?: boolean;
}

export interface TreeViewHeader {
	text?: string;
	sortable?: boolean;
	/** How the server has sorted by this column: "up" or "down". */
	arrow?: string;
	/** A name that can be changed, as for the series of a chart, and their colour. */
	headerName?: string;
	headerNameAriaLabel?: string;
	color?: string;
}

/** A list of search hits has the numbers of the pages between them: entries whose text stands between these. */
export const PAGE_ENTRY_PREFIX = '-$#~';
export const PAGE_ENTRY_SUFFIX = '~#$-';
