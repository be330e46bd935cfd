/** A document view on a real page with a scripted connection, for unit tests. */

import { initDocumentState } from '../src/app/state/documentState';
import { DebugManager } from '../src/control/debug/DebugManager';
import { IdleHandler } from '../src/control/IdleHandler';
import { PartsPreview } from '../src/control/slides/PartsPreview';
import { app } from '../src/core/app';
import type { Definitions } from '../src/core/definitions';
import { setPageGlobals } from '../src/initialization/pageGlobals';
import type { CanvasTileLayer } from '../src/layer/tile/CanvasTileLayer';
import { DocumentView, type MapOptions } from '../src/map/DocumentView';
import { StateChangeHandler } from '../src/map/handler/StateChanges';
import { HostPage } from '../src/map/host/HostPage';
import { noSelection } from '../src/selection/noSelection';

export interface TestMap {
	map: DocumentView;
	/** What the map has sent. */
	sent: (string | Blob)[];
	/** The texts of the snackbars. */
	notices: string[];
	/** The page messages that the host would get. */
	hostMessages: { msgId: string; args?: object }[];
}

// As on the page: the view itself follows states from its first moment.
DocumentView.addInitHook('addHandler', 'stateChangeHandler', StateChangeHandler);

let running: DocumentView | undefined;

export function createTestMap(options: Partial<MapOptions> = {}): TestMap {
	running?.remove();
	document.body.innerHTML = '<div id="document-container"><div id="map"></div></div>';
	setPageGlobals();
	initDocumentState();
	app.idleHandler = new IdleHandler();

	const sent: TestMap['sent'] = [];
	class ScriptedSocket {
		RUZServer = { Version: '', Hash: 'sample', Options: '' };
		/** All input is answered at once. */
		outbox = { isInputDue: false, isTypingDue: false, isTypingLast: true };
		sendMessage(message: string | Blob): void {
			sent.push(message);
		}
		sendWhenHeard(message: string): void {
			sent.push(message);
		}
		_onInputAnswered(): void {}
		connect(): void {}
		close(): void {}
	}
	app.definitions = {
		Socket: ScriptedSocket,
		DebugManager,
		partsPreview: PartsPreview,
		graphicSelection: noSelection,
	} as unknown as Definitions;

	const map = new DocumentView('map', { stateChangeHandler: true, ...options });
	app.map = running = map;
	app.serverConnectionService = { onWopiProps() {} } as unknown as typeof app.serverConnectionService;
	map.addHandler('wopi', HostPage);
	const notices: string[] = [];
	map.uiManager = {
		isUIBlocked: () => false,
		isBackgroundDark: () => false,
		showSnackbar: (text: string) => notices.push(text),
	} as unknown as DocumentView['uiManager'];
	const hostMessages: TestMap['hostMessages'] = [];
	map.on('postMessage', ({ msgId, args }) => hostMessages.push({ msgId, args }));
	return { map, sent, notices, hostMessages };
}

/** Gives the map a document layer that does nothing but what `members` say. */
export function addTestLayer(map: DocumentView, members: object = {}): void {
	map._docLayer = {
		_docType: 'text',
		_onUpdateCursor() {},
		_commentSection() {},
		_clearSelections() {},
		_updateCursorAndOverlay() {},
		...members,
	} as unknown as CanvasTileLayer;
}
