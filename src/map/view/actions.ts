import type { ActionRow } from '../../app/actionTable';
import { app } from '../../core/app';
import { focusRegion } from './focusRing';
import type { Direction } from './parts';

export const viewActions: ActionRow[] = [
	['togglea11ystate', () => app.map.toggleAccessibilityState()],
	['cancelsearch', () => app.map.cancelSearch()],
	['switchtoedit', switchToEdit],
	['toggledarktheme', () => app.map.uiManager.toggleDarkMode()],
	['prev', () => turnPage('prev')],
	['next', () => turnPage('next')],
	['focusnextregion', () => focusRegion(1)],
	['focuspreviousregion', () => focusRegion(-1)],
];

function switchToEdit(): void {
	const { map } = app;
	const mayEdit = !app.isReadOnly() || map.wopi.UserCanWrite;
	// A view that an error has stopped doesn't read: it stays as it is.
	if (!mayEdit || !map.isReadOnlyMode()) return;
	// It may say how to get here.
	map.uiManager.closeSnackbar();
	map._switchToEditMode();
}

function turnPage(direction: Direction): void {
	if (app.map.isText()) app.map.goToPage(direction);
	else app.map.setPart(direction);
}
