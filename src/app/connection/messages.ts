/** What the server says about the session: who it is, how far loading has come, whether there is a document. */

import { app } from '../../core/app';
import {
	error,
	lastModifiedTime,
	lockAccessibilityOn,
	progress,
	ruzServer,
	status,
	wopiProps,
} from '../../protocol/session';
import { browserSetting, viewSetting } from '../../protocol/settings';
import { on, onAnytime } from './messageTable';

export const sessionMessages = [
	onAnytime(ruzServer, (identity) => {
		app.socket.RUZServer = identity;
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
		if (state.statusType === 'finish') app.map._fireInitComplete('statusindicatorfinish');
	}),
	on(lastModifiedTime, (layer, time) => layer._map.updateModificationIndicator(time)),
	on(lockAccessibilityOn, (layer) => layer._map.lockAccessibilityOn()),
	onAnytime(status, (state, textMsg) => app.socket._onStatus(state, textMsg)),
	onAnytime(error, (report, textMsg) => {
		const layer = app.map._docLayer;
		if (report.cmd === 'load') app.socket._onLoadError(report.kind);
		else if (layer) layer._onErrorMsg(report);
		else app.socket._beforeLayer.push({ textMsg });
	}),
];
