/**
 * The page's start in a native app, or with the engine inside the page; `src/main.ts` loads it only there. It
 * chooses how the document is opened, and keeps the storage up to date where the page edits a local copy.
 */

import { app } from '../../core/app';
import type { DocumentView } from '../../map/DocumentView';
import { _druvBridgeBootstrap } from './bridgeRoad';
import { openInPageEngine } from './engineRoad';
import { switchToServerMode } from './switchToServerMode';
import { Uploads } from './Uploads';

export interface ShellPage {
	map: DocumentView;
	/** Builds the user interface that every document has. */
	initUI(): void;
	/** Has the session end in order when the page is left. */
	endWithPage(): void;
}

export function startInShell(page: ShellPage): void {
	const { map } = page;
	app.showDropOverlay = () => app.definitions.dropFileOverlay?.show();
	app.hideDropOverlay = () => app.definitions.dropFileOverlay?.hide();
	if (window.vexaParams.get('starterMode')) startWithoutDocument(map);
	else startWithDocument(page);
}

/** The start screen, with the user's files and the templates. */
function startWithoutDocument(map: DocumentView): void {
	map.hideBusy();
	const show = () => map.uiManager.initializeBackstageView();
	if (window.ThisIsTheQtApp && !window.bridgeReady) {
		window.addEventListener('bridgeready', show, { once: true });
		return;
	}
	show();
	app.definitions.crashReportPrompt?.check(map);
}

function startWithDocument(page: ShellPage): void {
	const { map } = page;
	const { ThisIsTheQtApp, ThisIsTheWindowsApp, ThisIsTheEmscriptenApp, druvRemotePage } = window;
	if (ThisIsTheWindowsApp) map.once('docloaded', () => app.definitions.crashReportPrompt?.check(map));
	window.switchToServerMode = () => switchToServerMode(map);
	const uploads = new Uploads(map, window.collab!);
	if (ThisIsTheQtApp || ThisIsTheWindowsApp || druvRemotePage) {
		map.on('commandresult', (result) => uploads._onSaveResult(result), map.signal);
	}
	if (druvRemotePage) {
		map._saveAndClose = (onStored) => uploads.saveAndClose(onStored);
		// The shell asks before it closes the window. It must hear this while the session still stands.
		window.addEventListener('pagehide', () => tellOfUnsavedWork(uploads));
	}
	page.endWithPage();

	if (ThisIsTheEmscriptenApp) void openInPageEngine(page, uploads);
	else if (ThisIsTheQtApp || druvRemotePage) {
		const open = () => void _druvBridgeBootstrap(page);
		if (window.bridgeReady) open();
		else window.addEventListener('bridgeready', open, { once: true });
	} else {
		page.initUI();
		map.loadDocument(window.socket);
	}
	if (window.mode.isOVDesktop()) window.postMobileMessage?.('SYNCSETTINGS');
}

function tellOfUnsavedWork(uploads: Uploads): void {
	const message = `REMOTEUNSAVED uploadpending=${uploads.isPending ? 1 : 0}`;
	if (window.postMobileMessageKeepAlive) window.postMobileMessageKeepAlive(message);
	else window.postMobileMessage?.(message);
}
