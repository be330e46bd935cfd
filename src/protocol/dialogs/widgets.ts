/**
 * How dialogs and bars are described: a tree of widgets, each with a type and what it shows. The server sends
 * such trees, and the client builds its own windows from them too. What only one kind of widget reads is in a
 * type of its own, beside the code that builds it.
 */

export interface WidgetJSON extends CommonMembers {
	/** Events report it, updates and actions name it. Behind a ":" stands the name of a menu. */
	id?: string;
	/** What only this type of widget has. */
	[member: string]: unknown;
}

/** What means the same for all widgets, and for the window around them. */
export interface CommonMembers {
	type: string;
	/** The label, title or value. A "~" stands before the letter of its access key. */
	text?: string;
	tooltip?: string;
	/** Only false disables. */
	enabled?: boolean;
	/** False and "false" hide: the widget is built all the same, and a later action may show it. */
	visible?: boolean | string;
	/** As said by the client's own descriptions. */
	hidden?: boolean;
	children?: WidgetJSON[];
	/** The description in whose `children` this one is. Never sent; the builder sets it. */
	readonly parent?: WidgetJSON;

	/** A column in place of a row. What scrolls describes its scroll bar here. */
	vertical?: boolean | string | object;
	/** For the main element of the widget, and for the element that stands in the window. */
	class?: string;
	cssClass?: string;
	/** ".vyx:Bold", which may have arguments behind a "?", or the name of an action of the client. */
	command?: string;

	// --- For assistive technology
	aria?: WidgetAria;
	/** The ids of the fixed texts that name the widget. */
	labelledBy?: string | string[];
	allyRole?: string;
	ariaLive?: string;
	tabIndex?: number;

	// --- The place in a grid, counted from 0, and how many columns and rows the widget takes there
	left?: number | string;
	top?: number | string;
	width?: number | string;
	height?: number | string;
	/** Takes what its column or row has to spare. */
	hexpand?: boolean;
	vexpand?: boolean;
	valign?: string;
	/** Grids that name the same group have columns of the same width. */
	sizeGroupId?: string;

	// --- Values and pictures, as several widgets have them
	checked?: boolean;
	entries?: unknown[];
	selectedEntries?: (string | number)[];
	selectedCount?: number;
	/** The name of an icon file. */
	icon?: string;
	/** A picture that the engine has drawn, as an address. */
	image?: string;
	/** Where an icon lies in the engine's own theme. */
	iconpath?: string;
	symbol?: string;
	/** The engine draws the entries of the list when they are asked for. */
	customEntryRenderer?: boolean;
	accessibility?: KeyTip;
}

/** Which letters press something while the key tips show. */
export interface KeyTip {
	/** The document has the keyboard again afterwards. */
	focusBack?: boolean;
	combination?: string;
	/** Other letters where the page speaks it: `de`. */
	[language: string]: unknown;
}

export interface WidgetAria {
	label?: string;
	description?: string;
	describedBy?: string;
	role?: string;
	pressed?: boolean;
	expanded?: boolean;
	haspopup?: boolean;
}

/** What one widget of an open window is told to do. */
export interface WidgetAction {
	control_id: string;
	/** "show", "hide", "enable", "disable", "select", "setText", "grab_focus", "reedit_cell", "entrypicture" */
	action_type: string;
	/** The entry that "select" and "entrypicture" mean. It may also stand in `data`. */
	position?: number | string;
	data?: { position?: number | string };
	text?: string;
	/** Of the text in the formula bar: "startX;endX;startY;endY". */
	selection?: string;
	row?: number | string;
	col?: number | string;
	/** The picture of an entry; a persistent one never changes. */
	image?: string;
	persistent?: boolean;
}

/** The element of a widget has what stands before the ":" as its id. */
export function elementIdOf(widgetId: string): string {
	const colon = widgetId.indexOf(':');
	return colon < 0 ? widgetId : widgetId.slice(0, colon);
}

/** Only these two hide: absent is shown, and so is any other word. */
export function isShown({ visible }: Pick<WidgetJSON, 'visible'>): boolean {
	return visible !== false && visible !== 'false';
}
