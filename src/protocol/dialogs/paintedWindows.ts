/**
 * Dialog windows that the server paints: how they come and change, and what people do in them. Places and sizes are
 * pixels of the window, which are CSS pixels on the page.
 */

import { sentAs } from '../delivery';
import {
	excerpt,
	jsonForm,
	MessageError,
	type MessageForm,
	number,
	numbers,
	optional,
	payloadOf,
	type TokenFields,
	tokenForm,
	type Whole,
	word,
} from '../forms';

/** What a window message can say. Lists are texts: "300, 200". */
export interface WindowChange {
	id: Whole;
	/** "dialog" and "dropdown" are windows; "child" and "tooltip" belong to one. */
	type?: string;
	/** "created", "invalidate", "size_changed", "cursor_invalidate", "cursor_visible", "close" and others. */
	action: string;
	size?: string;
	/** Of a window in twips of the document; of a child in its window. */
	position?: string;
	title?: string;
	/** The window of a child. */
	parentId?: Whole;
	/** Names the kind of window: "FormulaDialog". */
	unique_id?: string;
	/** "x, y, width, height" of what has changed, or of the text cursor. */
	rectangle?: string;
	/** "true" or "false": the text cursor. */
	visible?: string;
}

/** ← A window has come, gone or changed. */
export const dialogWindow = jsonForm<WindowChange>('window:');

const request = tokenForm('paintwindow', {
	id: word,
	/** x, y, width and height in pixels of the screen; `dpiscale` of them make one of the window. */
	rectangle: numbers,
	dpiscale: number,
});

/** → Asks for the picture of an area. The window's id stands there without a name. */
export const paintWindow: typeof request = {
	prefix: request.prefix,
	write: (fields) => request.write(fields).replace(' id=', ' '),
	read: (line) => request.read(line.replace(' ', ' id=')),
};

const paintTokens = {
	id: word,
	width: optional(number),
	height: optional(number),
	/** "x,y,width,height" of the painted area, in pixels of the screen. */
	rectangle: optional(word),
	/** Of the picture: equal pictures have equal ones. */
	hash: optional(word),
};
const paint = tokenForm('windowpaint:', paintTokens);

export interface WindowPaint extends TokenFields<typeof paintTokens> {
	/** The client has the picture already. */
	nopng?: boolean;
}

/** ← Part of a window. Its picture follows the line as PNG, unless `nopng` is there. */
export const windowPaint: MessageForm<WindowPaint> = {
	prefix: paint.prefix,
	write: ({ nopng, ...tokens }) => `${paint.write(tokens)}${nopng ? ' nopng' : ''}`,
	read: (line) => ({ ...paint.read(line), nopng: /\snopng(\s|$)/.test(line) }),
};

/**
 * How many pictures the client keeps by their hashes. The server leaves out what it takes for kept.
 */
export const KEPT_PICTURES = 100;

/** → */
export const windowMouse = sentAs(
	(line) => (/ type=move .*\bbuttons=0\b/.test(line) ? 'request' : 'view'),
	tokenForm('windowmouse', {
		id: word,
		/** "buttondown", "buttonup" or "move" */
		type: word,
		x: number,
		y: number,
		count: number,
		buttons: number,
		modifier: number,
	}),
);

/** → A finger on a child window. */
export const windowGesture = tokenForm('windowgesture', {
	id: word,
	/** "panBegin", "panUpdate" or "panEnd" */
	type: word,
	/** Where it came down. */
	x: number,
	y: number,
	/** How far it has moved up since then. */
	offset: number,
});

/** → The user has closed a window. */
export const windowClose: MessageForm<{ id: string }> = {
	prefix: 'windowcommand',
	write: ({ id }) => `windowcommand ${id} close`,
	read(line) {
		const [, id] = /^(\S+) close$/.exec(payloadOf(line, 'windowcommand')) ?? [];
		if (!id) throw new MessageError(`Unknown command for a window: ${excerpt(line)}`);
		return { id };
	},
};

/** The engine's numbers come as texts, and without fractions. */
export function wholeNumber(value: unknown): number {
	return Number.parseInt(String(value), 10);
}

export function wholeNumbers(list = ''): number[] {
	return list.trim() ? list.split(',').map(wholeNumber) : [];
}
