/** What stands beside the slides, and where their notes show: below them, on a page of their own, or nowhere. */

import { type ActionRow, inDocuments } from '../../app/actionTable';
import { app } from '../../core/app';
import type { CommandStatus } from '../../map/handler/StateChanges';

const NORMAL_VIEW = '.vyx:NormalMultiPaneGUI';

export const notesActions: ActionRow[] = inDocuments(
	['presentation'],
	[
		['notespanel', () => (app.map.notesPanel?.isVisible() ? hideNotes() : showNotesBelow())],
		['notespanelbottom', showNotesBelow],
		['notespanelhandout', showNotesPage],
		['notespanelhidden', hideNotes],
		['animationdeck', () => app.map.sidebarFromNotebookbar?.toggleAnimationsSidebar()],
		['transitiondeck', () => app.map.sidebarFromNotebookbar?.toggleTransitionsSidebar()],
	],
);

export const styleActions: ActionRow[] = inDocuments(['text'], [['showstylelistdeck', showStyleList]]);

/** The engine's command would close it where it shows. */
function showStyleList(): void {
	const { sidebar } = app.map;
	const isShown = sidebar?.isVisible() && sidebar.deckState.activeDeckId === 'StyleListDeck';
	if (!isShown) app.map.sendVyxCommand('.vyx:SidebarDeck.StyleListDeck');
}

/** Before the slides are back, the engine would fill the pane from some other page. */
function showNotesBelow(): void {
	const { map, slidra } = app;
	if (!slidra.notesMode) {
		map.notesPanel?.setOpen(true);
		return;
	}
	const waiting = new AbortController();
	const onState = ({ isOn }: CommandStatus) => {
		if (!isOn) return;
		waiting.abort();
		map.notesPanel?.setOpen(true);
	};
	map.stateChangeHandler.follow(NORMAL_VIEW, onState, waiting.signal);
	map.sendVyxCommand(NORMAL_VIEW);
}

function showNotesPage(): void {
	app.map.notesPanel?.setOpen(false);
	if (!app.slidra.notesMode) app.map.sendVyxCommand('.vyx:NotesMode');
}

function hideNotes(): void {
	app.map.notesPanel?.setOpen(false);
	if (app.slidra.notesMode) app.map.sendVyxCommand(NORMAL_VIEW);
}
