/** Windows and panels made of widgets: how they come, change and go, and what people do in them. */

import { type Importance, sentAs } from '../delivery';
import { excerpt, jsonForm, MessageError, type MessageForm, payloadOf } from '../forms';
import { dialogWindow } from './paintedWindows';
import type { CommonMembers, WidgetAction, WidgetJSON } from './widgets';

/**
 * The windows of the server have numbers, those of the client names. In JSON both may stand, so windows are kept
 * by the id as text.
 */
export type WindowKey = number | string;

/** Bars and panels that the server fills and the client owns. No window of the server has one of these numbers. */
export const WindowId = {
	Notebookbar: -10,
	Sidebar: -11,
	Formulabar: -12,
	NotesPanel: -13,
	Navigator: -14,
	QuickFind: -15,
} as const;

interface WindowMessage {
	id: WindowKey;
	/** "dialog" and "popup" are windows. Each bar and panel has a word of its own: "sidebar", "notebookbar". */
	jsontype: string;
}

/** A whole window, with its widgets as `children`. */
export interface WindowDescription extends WindowMessage, CommonMembers {
	action?: undefined;
	/** "dialog", "messagebox", "modalpopup", "dropdown" or "snackbar" */
	type: string;
	/** The window's name, which all windows of its kind have: "FindReplaceDialog". */
	dialogid?: string;
	/** Without one there is no title bar. */
	title?: string;
	hasClose?: boolean;
	/** Lies over the page, which can't be used meanwhile. */
	hasOverlay?: boolean;
	/** Escape and a click beside it close the window. */
	cancellable?: boolean;
	/** A click anywhere does. */
	clickToDismiss?: boolean;
	init_focus_id?: string;
	/** The id of the element beside which a popup opens. "_POPOVER_" means the point at `posx` and `posy`. */
	popupParent?: string;
	posx?: number;
	posy?: number;
	/** Of a sheet: the point is counted from its corner. Only the client knows where that is on the page. */
	cell?: { column: number; row: number };
	/** Below the element when absent; "top-end" is beside its end. */
	popupAnchor?: string;
	isSubmenu?: boolean;
	gridKeyboardNavigation?: boolean;
	/** What the buttons that end the dialog answer. */
	responses?: { id: string; response: number | string }[];
	/** Milliseconds until a snackbar goes. */
	timeout?: number;
}

/** One widget has changed. It is found by its id. */
export interface WindowUpdate extends WindowMessage {
	action: 'update';
	control: WidgetJSON;
}

export interface WindowAction extends WindowMessage {
	action: 'action';
	data: WidgetAction;
}

export interface WindowClosing extends WindowMessage {
	action: 'close' | 'fadeout';
	/** Whoever closes it takes care of the focus. */
	focusHandled?: boolean;
}

export type DialogMessage = WindowDescription | WindowUpdate | WindowAction | WindowClosing;

/** ← Also written by the client itself, for its own windows. */
export const jsDialog: MessageForm<DialogMessage> = {
	...jsonForm<DialogMessage>('jsdialog:'),
	read(line) {
		const message = jsonForm<DialogMessage>('jsdialog:').read(line);
		const isKey = ['number', 'string'].includes(typeof message?.id);
		const isWhole =
			message?.action === 'update'
				? isObject(message.control)
				: message?.action === 'action'
					? isObject(message.data)
					: true;
		if (!isKey || typeof message.jsontype !== 'string' || !isWhole) {
			throw new MessageError(`"jsdialog:" without what it needs: ${excerpt(line)}`);
		}
		return message;
	},
};

function isObject(value: unknown): boolean {
	return typeof value === 'object' && value !== null;
}

/** Whether a message of the server opens, changes or closes a window, as these do and those that it paints. */
export function isAboutWindow(line: string): boolean {
	return line.startsWith(jsDialog.prefix) || line.startsWith(dialogWindow.prefix);
}

/** What somebody did with a widget. */
export interface WidgetEvent {
	windowId: string;
	/** The widget's. */
	id: string;
	/** What happened: "click", "change", "selected". */
	cmd: string;
	/** Always text: "true", "12", "" for nothing; objects as JSON. */
	data: string;
	/** The kind of widget that reports. */
	type: string;
}

/** → */
export const dialogEvent = sentAs<MessageForm<WidgetEvent>>(importanceOfEvent, {
	prefix: 'dialogevent',
	write: ({ windowId, id, cmd, data, type }) =>
		`dialogevent ${windowId} ${JSON.stringify({ id, cmd, data, type })}`,
	read(line) {
		const [, windowId, json] = /^(\S+) (\{.*\})$/s.exec(payloadOf(line, 'dialogevent')) ?? [];
		try {
			return { windowId, ...JSON.parse(json) };
		} catch {
			throw new MessageError(`Unreadable event of a dialog: ${excerpt(line)}`);
		}
	},
});

function importanceOfEvent(line: string): Importance {
	return /"cmd":"(grab_focus|textselection|close|render_entry)"/.test(line) ? 'view' : 'work';
}

/** How a value travels in `data`. */
export function writeEventData(value: unknown): string {
	if (value === undefined || value === null) return '';
	return typeof value === 'object' ? JSON.stringify(value) : String(value);
}
