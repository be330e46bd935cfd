/**
 * What the developer's tools have switched on; `map._debug`. Whoever has something to tell a tool reads its field here,
 * and finds nothing while the tool is off. The panel with the tools is loaded when it is first opened.
 */

import { loadPart } from '../../app/loadPart';
import type { TileContent } from '../../app/tiles/messages';
import type { TileCoordData } from '../../app/tiles/TileCoordData';
import { app } from '../../core/app';
import type { DocumentView } from '../../map/DocumentView';
import type { EventDelayWatch } from './measurements/EventDelayWatch';
import type { Ping } from './measurements/Ping';
import type { TileData } from './measurements/TileData';
import type { TileInvalidations } from './measurements/TileInvalidations';
import { VectorData } from './measurements/VectorData';
import type { DebugPanel } from './panel/DebugPanel';
import type { PageChangesWatch } from './tools/PageChangesWatch';
import type { TypedTextWait } from './tools/TypedTextWait';

const { vexaParams } = window;

export class DebugManager {
	/** The panel is open, or on its way. It marks what is on its way from the server, too. */
	debugOn = false;
	panel?: DebugPanel;

	// --- What is shown
	/** The caret is red where the next letter would show at once. */
	predictedCaretOn = false;
	/** The pages of a text that are drawn from their objects are drawn anew in each frame. */
	vectorCacheOff = false;
	/** The user has chosen what documents are drawn from: the server has no say in it any more. */
	vectorSwitched = false;
	/** 3D scenes are drawn here, and not by the server. */
	webGLOn = vexaParams?.get('webgl') === 'true';

	// --- What is done
	/** The cell cursor moves ahead of the server. */
	localCellCursorOn = vexaParams?.get('localcellcursor') !== 'false';
	/** Messages wait so many milliseconds in each direction. */
	messageDelayOn = false;
	messageDelayMs = 100;
	typedTextWait?: TypedTextWait;

	// --- What is logged
	logIncomingMessages = false;
	logOutgoingMessages = false;
	logKeyboardEvents = false;
	logTrace = false;
	logDialogs = false;
	logDelta?: (coords: TileCoordData, content: TileContent) => void;

	// --- What is measured
	/** The lines over the document, by who writes them. */
	overlayMessages?: Map<string, string>;
	readonly vectorData = new VectorData();
	tileData?: TileData;
	tileInvalidations?: TileInvalidations;
	ping?: Ping;
	eventDelayWatch?: EventDelayWatch;
	pageChangesWatch?: PageChangesWatch;

	constructor(readonly _map: DocumentView) {
		const roundTrip = Number.parseInt(vexaParams?.get('messagedelay') ?? '', 10);
		if (roundTrip > 0) {
			this.messageDelayOn = true;
			this.messageDelayMs = roundTrip / 2;
			app.socket.enableMessageDelay(this.messageDelayMs);
		}
		if (_map.options.debug) _map.once('docloaded', () => this.toggle());
	}

	/** Opens the panel, or closes it. Without a document there is nothing to look into. */
	async toggle(): Promise<void> {
		if (!this._map._docLayer) return;
		this.debugOn = !this.debugOn;
		try {
			const { DebugPanel } = await loadPart(() => import('./panel/DebugPanel'));
			// It may have been closed meanwhile.
			if (this.debugOn === Boolean(this.panel)) return;
			if (this.debugOn) this.panel = new DebugPanel(this);
			else this.panel?.close();
		} catch (failure) {
			this.debugOn = false;
			app.console.error('The debug panel could not be opened:', failure);
		}
	}

	setOverlayMessage(id: string, message: string): void {
		if (!this.overlayMessages || this.overlayMessages.get(id) === message) return;
		this.overlayMessages.set(id, message);
		app.sectionContainer.requestReDraw();
	}

	clearOverlayMessage(id: string): void {
		if (this.overlayMessages?.delete(id)) app.sectionContainer.requestReDraw();
	}

	/** These bracket what may change the page. */
	enterRAF(): void {
		this.pageChangesWatch?.pause();
	}
	exitRAF(): void {
		this.pageChangesWatch?.goOn();
	}
}
