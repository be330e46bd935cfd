/** Loaded for who has a library of sources, when the first picture of the document stands. */

import { type ActionRow, addActions, inDocuments } from '../../app/actionTable';
import { app } from '../../core/app';
import type { DocumentView } from '../../map/DocumentView';
import { reportFailure, Zotero } from './Zotero';

const run = (act: (zotero: Zotero) => Promise<void> | void) => async () => {
	try {
		await act(app.map.zotero!);
	} catch (error) {
		reportFailure(error);
	}
};

const actions: ActionRow[] = [
	['zoteroaddeditcitation', run((zotero) => zotero.handleItemList())],
	['zoteroaddnote', run((zotero) => zotero.handleInsertNote())],
	['zoteroaddeditbibliography', run((zotero) => zotero.insertBibliography())],
	['zoterorefresh', run((zotero) => zotero.refreshCitationsAndBib())],
	['zoterounlink', run((zotero) => zotero.unlinkCitations())],
	['zoterosetdocprefs', run((zotero) => zotero.handleStyleList())],
];

export function startCitations(map: DocumentView, apiKey: string): void {
	if (map.zotero) return;
	addActions(inDocuments(['text'], actions));
	// What `src/publish.ts` offers to extensions and the console; these come later.
	Object.assign(window.K.Control, { Zotero });
	Object.assign(window.K.control, { zotero: () => new Zotero() });
	const zotero = new Zotero();
	zotero.apiKey = apiKey;
	map.zotero = zotero.addTo(map);
	// Their entries and buttons are there from now on.
	map.uiManager.commandBars?.refreshLayouts();
	map.menubar?._onDocLayerInit();
	zotero.updateUserID().catch((error) => app.console.error('zotero:', error.message));
}
