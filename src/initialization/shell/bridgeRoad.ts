/**
 * Opens what a desktop shell shows. A document in an integrator's storage comes to this computer first: the
 * shell writes a local copy, and its engine opens that.
 */

import { app } from '../../core/app';
import { toBase64 } from '../../core/base64';
import type { CollabFailure, RemoteInfo } from '../nativeShell';
import { _druvSyncAccountPresets } from './accountPresets';
import { askShell, messageOf, serverOf } from './bridge';
import { _druvWireCollabNotifications } from './collabNotices';
import type { ShellPage } from './start';

export async function _druvBridgeBootstrap(page: ShellPage): Promise<void> {
	const answer = await askShell((bridge, answer) => bridge.getRemoteInfo(answer));
	if (!answer) {
		page.initUI();
		page.map.loadDocument(window.socket);
		return;
	}
	try {
		await openRemoteDocument(page, answer);
	} catch (failure) {
		goOtherWay(page, failure as CollabFailure);
	}
}

async function openRemoteDocument({ map, initUI }: ShellPage, info: string): Promise<void> {
	const collab = window.collab!;
	const remote = JSON.parse(info) as RemoteInfo;
	window._druvRemoteInfo = remote;
	app.console.log(`DRUV: remote doc, wopiSrc=${remote.wopiSrc}`);
	const { url, filename, fileInfo } = await collab.fetchFile(
		remote.wopiSrc,
		remote.accessToken,
		serverOf(remote),
	);
	if (!filename) throw new Error('CheckFileInfo returned an empty BaseFileName');
	// The bars are built after what the host allows.
	window.druvRemoteFileInfo = fileInfo;
	if (!fileInfo.UserCanWrite) app.setPermission('readonly');
	map.fire('wopiprops', fileInfo);
	initUI();

	app.console.log(`DRUV: fetch URL: ${url}`);
	Object.assign(map.wopi, { BaseFileName: filename, BreadcrumbDocName: filename });
	const response = await fetch(url);
	if (!response.ok) throw new Error(`GET ${url} returned ${response.status}`);
	const bytes = toBase64(new Uint8Array(await response.arrayBuffer()));
	const path = await askShell((bridge, answer) => bridge.writeRemoteDocFile(filename, bytes, answer));
	if (!path) throw new Error('the app could not write a local copy of the document');
	app.console.log(`DRUV: wrote local temp file ${path}`);

	window.docURL = map.options.doc = `file://${path}`;
	document.title = `${filename} - ${window.brandProductName}`;
	// The connection then asks for the document by itself.
	window.postMobileMessage?.('HULLO');
	map.loadDocument(window.socket);
	_druvWireCollabNotifications(map, collab);
	_druvSyncAccountPresets();
}

/** The server's editor has the document, or the shell says why there is none: the page shows nothing yet. */
function goOtherWay({ initUI }: ShellPage, failure: CollabFailure): void {
	const { cleanExport, tooOld } = failure;
	if (cleanExport === false) {
		app.console.log('DRUV: no local copy allowed, opening through the server');
		initUI();
		window.switchToServerMode?.();
	} else if (tooOld && window.bridge?.useServerEditor) {
		app.console.log(`DRUV: the ${tooOld} is too old, opening the server's own editor`);
		window.bridge.useServerEditor(tooOld === 'server' ? 'unsupported' : 'outdated');
	} else {
		const message = messageOf(failure);
		app.console.error(`DRUV: remote bootstrap failed: ${message}`);
		window.postMobileMessage?.(`REMOTEBOOTSTRAPFAILED ${message}`);
	}
}
