import type { ActionRow } from '../../app/actionTable';
import { app } from '../../core/app';

export const dialogActions: ActionRow[] = [
	['.vyx:Settings', () => app.QFUtil.canOpenSettings() && app.map.settings?.showSettingsDialog()],
	['.vyx:LatestUpdates', showUpdates],
	['.vyx:Feedback', () => app.map.feedback?.showFeedbackDialog()],
	[
		'zoomSettings',
		() => app.QFUtil.canOpenSettings() && app.map.settings?.showSettingsDialog('zoom-behaviour'),
	],
];

function showUpdates(): void {
	if (window.detect(window.features.welcomeSlideshow)) app.map.welcome?.showWelcomeSlideshow();
	else app.map.welcome?.showWelcomeDialog();
}
