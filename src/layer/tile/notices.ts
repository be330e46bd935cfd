/** Notices of the server that other rooms act on: errors, the selected text, whose rendering is shared. */

import { RenderManager } from '../../app/tiles/RenderManager';
import type { MapEvents } from '../../map/events';
import type { CanvasTileLayer } from './CanvasTileLayer';

/** The user-facing kind of an error, by the command that failed. */
const errorIds = new Map([
	['load', 2],
	['save', 5],
	['saveas', 5],
]);
const INTERNAL_ERROR = 1;

export const notices = {
	/** "error:": the map decides what the user sees. */
	_onErrorMsg(
		this: CanvasTileLayer,
		{ cmd, kind, code, detail }: { cmd: string; kind: string; code?: string; detail?: string },
	): void {
		this._map.fire('error', {
			cmd,
			kind,
			id: errorIds.get(cmd) ?? INTERNAL_ERROR,
			code: code ?? -1,
			errorDetail: detail,
		});
	},

	/** An error that has a text for the user ends the editing; the document stays readable. */
	_mapOnError(this: CanvasTileLayer, { msg, critical }: MapEvents['error']): void {
		if (msg && critical !== false && this._map.isEditMode()) this._map.setPermission('view');
	},

	/** "textselectioncontent:", by format. */
	_onTextSelectionContentMsg(this: CanvasTileLayer, content: Record<string, string>): void {
		const html = content['text/html'] ?? '';
		const plainText = content['text/plain;charset=utf-8'];
		this._map._clip.setTextSelectionHTML(html, plainText);
		this._map.fire('textselectioncontent');
	},

	/** "canonicalidchange:": the first one of a session lets the tiles begin, a later one changes them all. */
	_onCanonicalIdChangeMsg(this: CanvasTileLayer): void {
		const isFirst = !this._canonicalIdInitialized;
		this._canonicalIdInitialized = true;
		if (isFirst) RenderManager.update();
		else RenderManager.redraw();
	},
};
