import type { ActionRow } from '../../app/actionTable';
import { app } from '../../core/app';
import type { Direction } from '../parts/parts';
import { focusRegion, topBar } from './focusRing';

export const viewActions: ActionRow[] = [
	['togglea11ystate', () => app.map.screenReading.toggle()],
	['cancelsearch', () => app.map.cancelSearch()],
	['switchtoedit', switchToEdit],
	['close', leaveEditing],
	['closemobile', leaveEditing],
	['closetablet', leaveEditing],
	['toggledarktheme', () => app.map.uiManager.toggleDarkMode()],
	['invertbackground', () => app.map.uiManager.toggleInvert()],
	['toggleuimode', toggleUIMode],
	['switchcontroldesignmode', () => app.map.setFormControlDesignMode(!app.map.areFormControlsObjects())],
	['.vyx:About', () => app.map.aboutDialog?.show()],
	['collapsenotebookbar', () => app.map.uiManager.collapseNotebookbar()],
	['focustonotebookbar', () => topBar.focus()],
	['prev', () => turnPage('prev')],
	['next', () => turnPage('next')],
	['focusnextregion', () => leaveRegion(1)],
	['focuspreviousregion', () => leaveRegion(-1)],
];

function leaveRegion(direction: 1 | -1): void {
	// An open menu would lie over wherever the keyboard goes.
	app.map.jsdialog?.closeAllDropdowns();
	focusRegion(direction);
}

function switchToEdit(): void {
	const { map } = app;
	const mayEdit = !app.isReadOnly() || map.wopi.UserCanWrite;
	// A view that an error has stopped doesn't read: it stays as it is.
	if (!mayEdit || !map.isReadOnlyMode()) return;
	const { permissionViewMode } = map.uiManager;
	if (permissionViewMode) permissionViewMode.handleModeSelection('edit');
	else map._switchToEditMode();
}

/** The way back on phones and tablets: from editing to reading, and from there out of the document. */
function leaveEditing(): void {
	if (app.map.isEditMode()) app.map.setPermission('readonly');
	else app.dispatcher.dispatch('closeapp');
}

function toggleUIMode(): void {
	const { uiManager } = app.map;
	const mode = uiManager.shouldUseNotebookbarMode() ? 'classic' : 'notebookbar';
	uiManager.onChangeUIMode({ mode, force: true });
}

function turnPage(direction: Direction): void {
	if (app.map.isText()) app.map.goToPage(direction);
	else app.map.setPart(direction);
}
