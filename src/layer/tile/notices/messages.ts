/**
 * What the server tells beside the document's content. Most of it goes on as an event of the map, to whoever
 * shows it.
 */

import { type MessageRow, on } from '../../../app/connection/messageTable';
import { RenderManager } from '../../../app/tiles/RenderManager';
import { app } from '../../../core/app';
import type { MapEvents } from '../../../map/events';
import { comment, redlineTableChanged, redlineTableModified } from '../../../protocol/comments';
import { contextMenu } from '../../../protocol/contextMenu';
import { exportFile, linkedFiles, linkedFilesRefresh, openLinkedDocument } from '../../../protocol/files';
import type { MessageForm } from '../../../protocol/forms';
import {
	adminUser,
	applicationBackgroundColor,
	changePageZoom,
	colorPalettes,
	context,
	documentBackgroundColor,
	linkPicker,
	redlineRecordingForAllViews,
	removeSession,
	signatureStatus,
	tooltip,
	versionBar,
} from '../../../protocol/notices';
import { horizontalRuler, tabStopList, verticalRuler } from '../../../protocol/rulers';

/**
 * Each row ties a message form to what is done with its content. Rows that need the layer's state
 * call one of its methods, relay() makes those that only pass a record on, and the rest act on the
 * app or its host directly.
 */
export const noticeMessages = [
	on(context, (layer, place) => layer._onContextMsg(place)),
	on(tooltip, (layer, report) => layer._onTooltipMsg(report)),

	on(comment, (layer, change) => {
		// The comment list hears of the change before the listeners of the map do. The two redline
		// rows below tell the list alone and fire no event here.
		layer._tellCommentList(change);
		layer._map.fire('comment', change);
	}),
	on(redlineTableModified, (layer, change) => layer._tellCommentList(change)),
	on(redlineTableChanged, (layer, change) => layer._tellCommentList(change)),
	on(redlineRecordingForAllViews, (layer, { viewId }) =>
		layer._onRedlineRecordingForAllViewsMsg(Number(viewId)),
	),

	on(colorPalettes, (layer, report) => layer._updateColorPalettes(report)),
	on(applicationBackgroundColor, (_layer, color) => {
		// The colour comes without its "#". Untrimmed, " ffffff" would become "# ffffff", which is
		// no colour.
		app.sectionContainer.setClearColor(`#${color.trim()}`);
		if (window.mode.isOVDesktop()) RenderManager.markThumbnailStale();
	}),
	on(documentBackgroundColor, (_layer, color) =>
		app.sectionContainer.setDocumentBackgroundColor(`#${color.trim()}`),
	),

	relay(linkPicker, 'linkpicker'),
	relay(versionBar, 'versionbar'),
	relay(contextMenu, 'qfcontextmenu'),
	relay(tabStopList, 'tabstoplistupdate'),
	relay(horizontalRuler, 'rulerupdate'),
	relay(verticalRuler, 'vrulerupdate'),

	on(changePageZoom, (layer, text) => layer._onChangePageZoomMsg(text)),

	on(openLinkedDocument, (layer, link) => layer._onOpenLinkedDocumentMsg(link)),
	on(linkedFiles, (layer, { links }) => layer._onLinkedFilesMsg(links)),
	on(linkedFilesRefresh, (_layer, list) => {
		// The other apps read the files where they are.
		const copiesFiles = window.ThisIsTheAndroidApp || window.ThisIsTheiOSApp;
		if (copiesFiles) window.postMobileMessage?.(`LINKEDFILESREFRESH ${list}`);
	}),
	on(exportFile, (layer, { url }) => {
		// The busy state ends even when no address came, or a failed export would leave it
		// showing.
		layer._map.hideBusy();
		if (url) window.postMobileMessage?.(`exportfile url=${url}`);
	}),

	on(removeSession, (layer, viewId) => {
		// Text without a number gives NaN, which equals no view id, so such a message closes
		// nothing.
		if (Number.parseInt(viewId, 10) === layer._viewId) app.dispatcher.dispatch('closeapp');
	}),
	on(signatureStatus, (layer, state) =>
		layer._map.fire('commandstatechanged', { commandName: 'SignatureStatus', state: state.trim() }),
	),
	on(adminUser, (layer, text) => {
		// Text such as "maybe" gives undefined, which stays apart from a plain false. The value
		// has to be set before the event fires, as the event carries no record and listeners can
		// only read it from the app.
		app.isAdminUser = { true: true, false: false }[text.trim()];
		layer._map.fire('adminuser');
	}),
];

/** The record goes on as it came. */
function relay<Name extends keyof MapEvents>(form: MessageForm<MapEvents[Name]>, event: Name): MessageRow {
	// The cast only satisfies the type of fire(), which can't match a generic name with its
	// record. The real name is still what fires: 'linkpicker' stays 'linkpicker'.
	return on(form, ({ _map }, record) => _map.fire(event as 'adminuser', record));
}
