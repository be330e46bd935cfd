/*
 * Binds the names of actions to what they do to the bars, the document's name, languages and view
 * settings. Each row is a name with a function that looks up `app.map` or another service only
 * when it runs, so the table can be built before there is a map. Rows within `inDocuments` are
 * tied to the given types of documents, and those for presenting are made from the values of
 * `PresentFrom` and `PresentView`.
 */
import { type ActionRow, inDocuments } from '../../app/actionTable';
import { app } from '../../core/app';
import { _ } from '../../core/translate';
import { getBorderStyleVYXCommand } from '../../protocol/borders';
import { goOffline } from '../../protocol/session';
import { PresentFrom, PresentView } from './documentTypePreferences';

/** What people show and hide around the document. */
export const barActions: ActionRow[] = [
	['fold', () => app.map.uiManager.toggleMenubar()],
	['togglemenubar', () => app.map.uiManager.toggleMenubar()],
	['showmenubar', showMenubar],
	['showstatusbar', () => app.map.uiManager.toggleStatusBar()],
	['renamedocument', renameDocument],
	['home-search', () => app.map.uiManager.focusSearch()],
	['userlist', () => app.map.userList.openDropdown()],
	['backstage-new', () => app.map.backstageView?.show('new')],
	['onboardingtour', () => app.onboardingTour?.start()],
	['languagemenu', () => app.map.fire('morelanguages', {})],
	['morelanguages-selection', () => app.map.fire('morelanguages', { applyto: 'selection' })],
	['morelanguages-paragraph', () => app.map.fire('morelanguages', { applyto: 'paragraph' })],
	['morelanguages-all', () => app.map.fire('morelanguages', { applyto: 'all' })],
	['togglewasm', () => app.socket.sendMessage(goOffline)],
	...inDocuments(
		['spreadsheet'],
		[
			['columnrowhighlight', toggleHighlight],
			['defaultborderstyle', () => app.map.sendVyxCommand(getBorderStyleVYXCommand(0, 0, 1, 0, 0, 0, 0))],
		],
	),
	...inDocuments(
		['presentation'],
		[
			...Object.values(PresentFrom).map(
				(value): ActionRow => [`presentfrom-${value}`, () => app.map.uiManager.setPresentFrom(value)],
			),
			...Object.values(PresentView).map(
				(value): ActionRow => [`presentview-${value}`, () => app.map.uiManager.setPresentView(value)],
			),
		],
	),
	...inDocuments(['text'], [['.vyx:ShowResolvedAnnotations', toggleResolvedComments]]),
];

/**
 * The stored preference is the only state: it is read, reversed and written back, and
 * `setHighlightMode` also reports the new state for the buttons.
 */
function toggleHighlight(): void {
	const { uiManager } = app.map;
	uiManager.setHighlightMode(!uiManager.getHighlightMode());
}

function toggleResolvedComments(): void {
	const { map } = app;
	// The last state reported for the command decides, not a flag kept here; if it is on, the
	// comments are hidden.
	const isShown = map.stateChangeHandler.statusOf('.vyx:ShowResolvedAnnotations').isOn;
	map.showResolvedComments(!isShown);
}

/**
 * Only asks for the name. The answer goes to `documentNameInput`, and nothing happens with it
 * where that control doesn't exist. The field starts with the host's file name, or empty if there
 * is none.
 */
function renameDocument(): void {
	const { uiManager, wopi } = app.map;
	uiManager.showInputModal(
		'rename-modal',
		_('Rename Document'),
		_('Enter new name'),
		wopi.BaseFileName ?? '',
		_('Rename'),
		(name) => uiManager.documentNameInput?.documentNameConfirm(name),
	);
}

/** Whoever asks for the menus by key goes on there. */
function showMenubar(): void {
	// Has to come first, because the browser gives no focus to a link within a hidden row. It
	// takes effect at once, so the focus can move right after it.
	app.map.uiManager.showMenubar();
	document.querySelector<HTMLElement>('#main-menu a')?.focus();
}
