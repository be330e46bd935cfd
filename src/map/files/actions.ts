import type { ActionRow } from '../../app/actionTable';
import { app } from '../../core/app';

/** Runs the engine's export; the file comes as a download. */
const exportBy = (command: string) => () =>
	app.map.sendVyxCommand(command, { SynchronMode: { type: 'boolean', value: false } });

const pick = (inputId: string) => () => app.QFUtil.openFilePicker(inputId);

export const fileActions: ActionRow[] = [
	['save', (source) => save(typeof source === 'string' ? source : 'toolbar')],
	['savecomments', () => app.isCommentEditingAllowed() && saveUnlessTaken()],
	// The classic menubar has an entry of its own.
	['saveas', () => app.map.uiManager.getCurrentMode() === 'notebookbar' && app.map.openSaveAs()],
	['closeapp', closeDocument],
	['print', () => app.map.print()],
	['.vyx:Print', () => app.map.print()],
	['.vyx:SaveAs', () => app.map.openSaveAs()],
	[
		'print-notespages',
		() =>
			app.map.print({
				ExportNotesPages: { type: 'boolean', value: true },
				ExportOnlyNotesPages: { type: 'boolean', value: true },
			}),
	],
	['shareas', () => app.map.openShare()],
	['rev-history', () => app.map.openRevisionHistory()],

	['createmasterdocument', () => app.map.sendVyxCommand('.vyx:NewGlobalDoc')],
	['exportpdf', exportBy('.vyx:ExportToPDF')],
	['exportdirectpdf', exportBy('.vyx:ExportDirectToPDF')],
	['exportepub', exportBy('.vyx:ExportToEPUB')],

	['localgraphic', pick('insertgraphic')],
	['insertmultimedia', pick('insertmultimedia')],
	['localcomparedocuments', pick('comparedocuments')],

	// The page that frames the editor has a choice of its own.
	['remotelink', () => app.map.fire('postMessage', { msgId: 'UI_PickLink' })],
	['remoteaicontent', () => app.map.fire('postMessage', { msgId: 'UI_InsertAIContent' })],
	['remotegraphic', pickGraphicAtHost],
	['insertremotegraphic', pickGraphicAtHost],
	['remotemultimedia', () => pickAtHost('Action_InsertMultimedia', app.QFUtil.mediaMimeFilter)],
	['remotecomparedocuments', () => pickAtHost('Action_CompareDocuments', app.QFUtil.documentMimeFilter)],
];

function save(source: string): void {
	if (!app.map.isReadOnlyMode() && !app.map.wopi.HideSaveOption) saveUnlessTaken(source);
}

/** The host hears of it first, and may do it in the client's place. */
function saveUnlessTaken(source?: string): void {
	app.map.fire('postMessage', { msgId: 'UI_Save', args: source ? { source } : undefined });
	if (app.map.wopi.doesItself('UI_Save')) return;
	app.map.saveState?.markUserSave();
	app.map.save(false, false);
}

function closeDocument(): void {
	const { map } = app;
	const isNative = window.ThisIsAnApp && !window.ThisIsTheEmscriptenApp;
	if (isNative && map._saveAndClose) {
		// The app deletes its copy as it hears of the end.
		map._saveAndClose(() => {
			window.collab?.leave();
			tellHostOfEnd();
			window.postMobileMessage?.('BYE');
			removeUnlessTaken();
		});
		return;
	}
	if (isNative) window.postMobileMessage?.('BYE');
	else {
		map.acceptPendingCellEdit();
		window.prefs.sendPendingBrowserSettingsUpdate();
		const args = { EverModified: map._everModified, Deprecated: true } as const;
		map.fire('postMessage', { msgId: 'close', args });
		tellHostOfEnd();
	}
	removeUnlessTaken();
}

function tellHostOfEnd(): void {
	app.map.fire('postMessage', { msgId: 'UI_Close', args: { EverModified: app.map._everModified } });
}

function removeUnlessTaken(): void {
	if (app.map.wopi.doesItself('UI_Close')) return;
	app.map.remove();
	// The host may leave the page where it is. Without a document, none of its bars does anything.
	document.body.hidden = true;
}

function pickGraphicAtHost(): void {
	app.map.fire('postMessage', { msgId: 'UI_InsertGraphic' });
}

function pickAtHost(
	callback: 'Action_InsertMultimedia' | 'Action_CompareDocuments',
	mimeTypeFilter: readonly string[],
): void {
	app.map.fire('postMessage', { msgId: 'UI_InsertFile', args: { callback, mimeTypeFilter } });
}
