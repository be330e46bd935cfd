/*
 * Ties command names to the dialogs and pages they open, as rows for an action table. Handlers are
 * looked up on `app.map` only when an action runs, whereas the help addresses are read when
 * `helpPageActions` is called.
 */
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

/** Pages of the deployment, where it has them. */
export function helpPageActions(): ActionRow[] {
	const pages = [
		['.vyx:ForumHelp', window.forumUrl],
		['.vyx:ReportIssue', window.issueTrackerUrl],
	];
	return pages
		.filter(([, address]) => address)
		.map(([name, address]) => [name, () => window.open(address, '_blank', 'noopener')]);
}

/**
 * Passes no argument to the slideshow, so the server hears that somebody asked for it.
 */
function showUpdates(): void {
	if (window.detect(window.features.welcomeSlideshow)) app.map.welcome?.showWelcomeSlideshow();
	else app.map.welcome?.showWelcomeDialog();
}
