/** What the server says about the session: who it is, how far loading has come, whether there is a document. */

import { app } from '../../core/app';
import { consoleMessage, proxyCall, scriptResult } from '../../protocol/extensions';
import {
	documentIdle,
	error,
	handover,
	lastModifiedTime,
	loadTimings,
	lockAccessibilityOn,
	pong,
	progress,
	received,
	recycling,
	ruzServer,
	status,
	stored,
	warning,
	wopiProps,
} from '../../protocol/session';
import { browserSetting, viewSetting } from '../../protocol/settings';
import { RenderManager } from '../tiles/RenderManager';
import { on, onAnytime } from './messageTable';
import { onWarning, readTimings } from './serverNotices';

/**
 * Rows made with `on` wait until the document has its layer, while those made with `onAnytime` run
 * at once and must cope without one. `status` has to be of the second kind: its handler makes the
 * layer, so waiting for one would never end. A word may stand here only once, as `addMessages`
 * throws on a second row for it.
 */
export const sessionMessages = [
	onAnytime(ruzServer, (identity) => {
		app.socket.RUZServer = identity;
		// Only these two fall back to an empty string, and only when the field is undefined.
		const { Version, Hash, Options, OSInfo = '', ServerId = '' } = identity;
		app.serverInfo = {
			vexawsdVersion: Version,
			vexawsdHash: Hash,
			ruzOptions: Options,
			osInfo: OSInfo,
			serverId: ServerId,
		};
	}),
	onAnytime(wopiProps, (properties) => app.map.fire('wopiprops', properties)),
	onAnytime(browserSetting, (settings) => window.prefs.takeStoredBrowserSettings(settings)),
	onAnytime(viewSetting, (settings) => app.serverConnectionService.onViewSetting(settings)),
	onAnytime(progress, (state) => {
		app.map.fire('statusindicator', state);
		// Other status types go no further than the event above.
		if (state.statusType === 'finish') app.map.initialization.meet('statusindicatorfinish');
	}),
	on(lastModifiedTime, (layer, time) => layer._map.lastSaved.update(time)),
	on(lockAccessibilityOn, (layer) => layer._map.screenReading.lock()),
	onAnytime(documentIdle, () => app.idleHandler.onDocumentIdle()),
	onAnytime(recycling, (state) => {
		// Anything but the exact text "true" clears the flag, and so does the first status of a
		// session.
		app.idleHandler._serverRecycling = state === 'true';
	}),
	onAnytime(handover, (stage) => app.socket.handover.follow(stage)),
	onAnytime(warning, (text) => onWarning(text)),
	onAnytime(loadTimings, (text) => {
		// Replaces the earlier timings as a whole; entries without a finite number are left out.
		app.map._serverLoadTimings = readTimings(text);
		app.map._debug.panel?.dumpServerLoadTimings();
	}),
	onAnytime(pong, (tiles) => app.map._debug.ping?.answered(tiles)),
	onAnytime(scriptResult, (result) => app.map.fire('executescriptresult', result)),
	onAnytime(proxyCall, (answer) => app.map.fire('proxycall', answer)),
	onAnytime(consoleMessage, (message) => app.map.fire('consolemsg', message)),
	onAnytime(status, (state, textMsg) => app.socket._onStatus(state, textMsg)),
	onAnytime(received, (count) => {
		const { outbox } = app.socket;
		// Counted first, so that the check below already takes this answer into account.
		outbox.arrived(count);
		if (!outbox.isAnswerDue) RenderManager.allHandled();
	}),
	onAnytime(stored, (count) => app.socket.outbox.stored(count)),
	onAnytime(error, (report, textMsg) => {
		const layer = app.map._docLayer;
		// Comes before the look at the layer: a failed load ends the session whether or not a
		// document is on the screen.
		if (report.cmd === 'load') app.socket._onLoadError(report.kind);
		else if (layer) layer._onErrorMsg(report);
		else app.socket.inbox.keepForLayer({ textMsg });
	}),
];
