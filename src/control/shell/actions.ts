import type { ActionRow } from '../../app/actionTable';
import { app } from '../../core/app';

/** What people show and hide around the document. */
export const barActions: ActionRow[] = [
	['fold', () => app.map.uiManager.toggleMenubar()],
	['togglemenubar', () => app.map.uiManager.toggleMenubar()],
	['showmenubar', showMenubar],
	['showstatusbar', () => app.map.uiManager.toggleStatusBar()],
	['userlist', () => app.map.userList.openDropdown()],
];

/** Whoever asks for the menus by key goes on there. */
function showMenubar(): void {
	app.map.uiManager.showMenubar();
	document.querySelector<HTMLElement>('#main-menu a')?.focus();
}
