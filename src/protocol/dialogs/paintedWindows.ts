/** Dialog windows that the server paints. */

import { jsonForm, type MessageForm, number, optional, type TokenFields, tokenForm, word } from '../forms';

/** ← A window has come, gone or changed. */
export const dialogWindow = jsonForm<{ type?: string; [name: string]: unknown }>('window:');

const paintTokens = {
	id: word,
	width: optional(number),
	height: optional(number),
	/** "x,y,width,height" of the painted area. */
	rectangle: optional(word),
	/** The same picture has the same one. */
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
