/**
 * Where copied HTML comes from. What the client puts on the clipboard names the view that copied it, so that the
 * same view can have it pasted from the engine's own clipboard, which loses nothing.
 */

import { app } from '../../core/app';
import { unescapeToken } from '../../protocol/forms';

const MARKER = 'data-vexa-origin="';
/** An address without one of these is no view's clipboard. */
const parts = ['%2Fclipboard%3FWOPISrc%3D', '%26ServerId%3D', '%26ViewId%3D', '%26Tag%3D'];

/** The clipboard's address for this view; the tag tells one copy from the next. */
export function originOf(tag: string): string {
	const { doc, urlPrefix } = app.map.options;
	const query = {
		WOPISrc: doc,
		ServerId: app.socket.RUZServer.Hash,
		ViewId: String(app.map._docLayer._viewId),
		Tag: tag,
	};
	return window.makeHttpUrl(`/${urlPrefix}/clipboard?${new URLSearchParams(query)}`);
}

/** Other programs pass over the attribute. */
export function markOrigin(html: string, origin: string): string {
	if (!html) return html;
	const element = /^\s*<\w/.test(html) ? html : `<span>${html}</span>`;
	return element.replace(/<\w+/, (tag) => `${tag} ${MARKER}${encodeURIComponent(origin)}"`);
}

/** Nothing for HTML of other programs. */
export function readOrigin(html: string): string | undefined {
	const start = html.indexOf(MARKER);
	if (start < 0) return undefined;
	const [text] = html.slice(start + MARKER.length).split('"', 1);
	if (parts.every((part) => text.includes(part))) return unescapeToken(text);
	app.console.warn(`Mis-understood foreign origin: "${text}"`);
}
