import type { ActionRow } from '../../app/actionTable';
import { app } from '../../core/app';

export const dialogActions: ActionRow[] = [
	[
		'zoomSettings',
		() => app.QFUtil.canOpenSettings() && app.map.settings?.showSettingsDialog('zoom-behaviour'),
	],
];
