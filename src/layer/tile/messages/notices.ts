/** Notices of the server that other rooms act on: errors, the selected text, whose rendering is shared. */

import { showLastingNotice } from '../../../app/lastingNotice';
import { RenderManager } from '../../../app/tiles/RenderManager';
import { app } from '../../../core/app';
import { _ } from '../../../core/translate';
import type { MapEvents } from '../../../map/events';
import type { canonicalIdChange } from '../../../protocol/session';
import type { CanvasTileLayer } from '../CanvasTileLayer';

/** The kind of an error, by the command that failed. */
const errorIds = new Map([
	['load', 2],
	['save', 5],
	['saveas', 5],
]);
const INTERNAL_ERROR = 1;

/** What the user reads when a command has failed that they wait for. */
const errorTexts = new Map([
	['save', _('The document could not be saved.')],
	['saveas', _('The document could not be saved.')],
	['downloadas', _('The document could not be exported in this format.')],
]);

export const notices = {
	/** "error:" */
	_onErrorMsg(
		this: CanvasTileLayer,
		{ cmd, kind, code, detail }: { cmd: string; kind: string; code?: string; detail?: string },
	): void {
		// No result will come.
		this._map.hideBusy();
		this._map.fire('error', {
			cmd,
			kind,
			id: errorIds.get(cmd) ?? INTERNAL_ERROR,
			code: code ?? -1,
			errorDetail: detail,
		});
	},

	/**
	 * The user is told what concerns them, and the log the rest. An error that came with a text ends the editing,
	 * unless it says that it isn't critical; the document stays readable.
	 */
	_mapOnError(this: CanvasTileLayer, { msg, critical, cmd = '', kind }: MapEvents['error']): void {
		const text = msg || errorTexts.get(cmd);
		// The next try costs nothing: this needn't hold back what else there is to say.
		if (cmd === 'downloadas') this._map.uiManager.showSnackbar(text!, '', undefined, 10_000, false, true);
		else if (text) showLastingNotice(text);
		else app.console.error(`The server failed to carry out "${cmd}": ${kind}`);
		if (msg && critical !== false && this._map.isEditMode()) this._map.setPermission('view');
	},

	/** "textselectioncontent:", by format. */
	_onTextSelectionContentMsg(this: CanvasTileLayer, content: Record<string, string>, msg: string): void {
		const html = content['text/html'] ?? '';
		const markdown = Object.entries(content).find(([format]) => format.includes('markdown'))?.[1];
		const plainText = content['text/plain;charset=utf-8'] ?? markdown;
		this._map._clip.setTextSelectionHTML(html, plainText);
		this._map.fire('textselectioncontent', { msg, html, plainText });
	},

	/** "canonicalidchange:": the first one of a session lets the tiles begin, a later one changes them all. */
	_onCanonicalIdChangeMsg(this: CanvasTileLayer, change: ReturnType<typeof canonicalIdChange.read>): void {
		const { canonicalid, viewid, state } = change;
		const text = `Canonical id changed to: ${canonicalid} for view id: ${viewid} with view renderend state: ${state}`;
		this._map._debug?.setOverlayMessage('canonicalViewId', text);
		// The old ones stay on the screen until the new ones come.
		if (this._canonicalIdInitialized) {
			RenderManager.refreshTilesInBackground();
			this._invalidateAllPreviews();
		}
		this._canonicalIdInitialized = true;
		RenderManager.update();
	},
};
