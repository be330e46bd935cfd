/** Opens the document with the engine inside the page, which fetches it and saves it through the server. */

import { app } from '../../core/app';
import type { DocumentView } from '../../map/DocumentView';
import { writeQuery } from '../../protocol/address';
import type { CollabFailure, EngineModule, FetchedFile } from '../nativeShell';
import { messageOf } from './bridge';
import { _druvWireCollabNotifications } from './collabNotices';
import type { ShellPage } from './start';
import type { Uploads } from './Uploads';

export async function openInPageEngine({ map, initUI }: ShellPage, uploads: Uploads): Promise<void> {
	const wopiSrc = window.vexaParams.get('WOPISrc');
	if (!wopiSrc) {
		initUI();
		startEngine(map, 'local', map.options.doc);
		return;
	}
	const collab = window.collab!;
	// Set before the file is fetched, so it is there on each road that starts the engine below,
	// the direct fetch included. It doesn't reject when an upload fails: the user is told instead,
	// as of a save of their own, because `false` says that it was no autosave.
	window.collabSaveToServer = async (bytes) => {
		try {
			await uploads._druvUploadOnSave(bytes, 'WASM');
		} catch (failure) {
			// For the engine the document is saved, and there is no local copy to try again with.
			uploads._tellOfFailedUpload(failure as CollabFailure, false);
		}
	};
	let file: FetchedFile;
	try {
		file = await collab.fetchFile(wopiSrc, window.accessToken);
	} catch (failure) {
		openThroughServer(map, initUI, failure as CollabFailure);
		return;
	}
	const { url, filename } = file;
	app.console.log(`WASM: Using collab fetch URL: ${url}`);
	if (filename) {
		Object.assign(map.wopi, { BaseFileName: filename, BreadcrumbDocName: filename });
		window.collabFilename = filename;
	}
	initUI();
	startEngine(map, 'collab', url);
	_druvWireCollabNotifications(map, collab);
}

function openThroughServer(map: DocumentView, initUI: () => void, failure: CollabFailure): void {
	// Only an explicit `false` forbids the copy. A failure without the field, such as a broken
	// network, goes on to the direct fetch.
	if (failure.cleanExport === false) {
		app.console.log('WASM: no local copy allowed, opening through the server');
		initUI();
		window.switchToServerMode?.();
		return;
	}
	app.console.error(`WASM: Collab fetch failed: ${messageOf(failure)}, falling back to direct fetch`);
	initUI();
	// The address is one argument of the engine, so it is encoded as a whole, over the encoding
	// that its query already has: a space in a token is `%20` in the address and `%2520` here.
	startEngine(map, 'server', encodeURIComponent(addressWithParameters(map)));
}

function addressWithParameters({ options: { doc, docParams } }: DocumentView): string {
	const query = writeQuery(docParams);
	return query ? `${doc}${doc.includes('?') ? '&' : '?'}${query}` : doc;
}

function startEngine(map: DocumentView, ...source: EngineModule['arguments']): void {
	// The document is loaded only when the engine reports that its runtime is ready, so the
	// callback has to be in place before the module is created.
	window.Module = { arguments: source, onRuntimeInitialized: () => map.loadDocument(window.socket) };
	window.createOnlineModule!(window.Module);
}
