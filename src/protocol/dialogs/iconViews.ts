/** How views of pictures are described, from which one is picked: symbols, styles, layouts. */

import type { WidgetJSON } from './widgets';

export interface IconViewJSON extends WidgetJSON {
	entries?: IconViewEntry[];
	/** "multiple", or a single choice. */
	selectionmode?: string;
	/** One click uses an entry, in place of two. */
	singleclickactivate?: boolean;
	/** Entries show their texts under their pictures. */
	textWithIconEnabled?: boolean;
	/** Without it, the first entry is selected when none is. */
	allowNoSelection?: boolean;
	/** The server hears which row people scroll to. */
	notifytoprowscrolled?: boolean;
}

export interface IconViewEntry {
	/** Names the entry in events; actions name its position. They are the same where the engine draws on demand. */
	row?: number | string;
	/** A heading with its `text`, or a line. */
	separator?: boolean;
	text?: string;
	tooltip?: string;
	selected?: boolean;

	// --- The picture is the first of these that is there
	/** Its icon. */
	command?: string;
	/** A path of the engine's icon theme, and the name of an icon file beside it. */
	iconpath?: string;
	icon?: string;
	/** The engine draws it once it is in sight. */
	ondemand?: boolean;
	/** As an address. */
	image?: string;

	/** In CSS pixels; only both together count. */
	width?: number;
	height?: number;
	/** Changes with the picture. */
	imagechecksum?: string;
}
