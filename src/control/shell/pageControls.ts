/** The bars and panes around the document, in the order in which they are made. Loaded behind the first picture. */

import { loadPart } from '../../app/loadPart';
import { app } from '../../core/app';
import type { DocumentView } from '../../map/DocumentView';
import type { DocumentType } from '../../protocol/session';
import { LatePanes } from '../docks/LatePanes';
import { NavigatorPanel } from '../docks/NavigatorPanel';
import { NotesPanel } from '../docks/NotesPanel';
import { Sidebar } from '../docks/Sidebar';
import { SidebarFromNotebookbarPanel } from '../docks/SidebarFromNotebookbarPanel';
import { showCloseButton } from '../header/closeButton';
import { DocumentNameInput } from '../header/DocumentNameInput';
import { showDocumentLogo } from '../header/documentLogo';
import { leadToDocument, scrollMenusByWheel } from '../header/headerPointer';
import { MobileEditButton } from '../header/MobileEditButton';
import { People } from '../header/People';
import { PermissionViewMode } from '../header/PermissionViewMode';
import { SaveState, saveWidgets } from '../header/SaveState';
import { addWidgets } from '../jsdialog/builder/widgetTable';
import '../moreWidgets';
import { addKeyTips } from '../keyTips/addKeyTips';
import '../menus/insertTable/tableSizeGrid';
import { createNotebookbar } from '../notebookbar/definitions';
import { OnboardingTourController } from '../onboarding/OnboardingTourController';
import { MobileSearchBar } from '../phone/MobileSearchBar';
import { PhoneBars } from '../phone/PhoneBars';
import '../shapes/galleries';
import { startPresentation } from '../slides/presentationStart';
import { SlideColumn } from '../slides/SlideColumn';
import { ContextToolbar } from '../toolbars/ContextToolbar';
import { StatusBar } from '../toolbars/StatusBar';
import { CommandBars } from './CommandBars';
import type { UIManager } from './UIManager';
import { followWayBack } from './wayBack';

// Runs as soon as this module is loaded, so these widgets are in the table before the function
// below builds its first bar.
addWidgets(saveWidgets);

/**
 * A set `commandBars` marks the bars as made, and a later call then returns at once. Small screens
 * share the first half, get their own bars and leave early; what follows that return is for larger
 * screens.
 */
export async function addPageControls(ui: UIManager, docType: DocumentType): Promise<void> {
	if (ui.commandBars || window.mode.isInteractivePreview()) return;
	const map = ui._map!;
	if (!window.mode.isSmallScreenDevice()) {
		if (docType === 'spreadsheet') {
			// Started but not yet awaited, so both parts load side by side. Both are in before the
			// ribbon is created.
			const formats = loadPart(() => import('../menus/conditionalFormats/formatGalleries'));
			(await loadPart(() => import('../menus/functions/functionMenus'))).addFunctionMenus();
			await formats;
		}
		// Small screens skip this, so `CommandBars` gets no ribbon from here.
		ui.notebookbar = createNotebookbar(map, docType);
	}
	map.formulabar?.addButtons();
	map.saveState = new SaveState(map);
	// From here on `showButton` and `showCommand` log an error for an id or command that they find
	// nowhere; before, they keep silent.
	ui.commandBars = new CommandBars(map, ui.notebookbar);
	void app.definitions.comments?.();
	// Not awaited, so the bars don't wait for signing to load.
	if (window.documentSigningEnabled) void startSigning(map);
	if (map.isPresentationOrDrawing()) startPresentation(map);
	ui.documentNameInput = new DocumentNameInput(map);
	// Needs the user list that `initializeBasicUI` has put on the map.
	map.userList.people = new People(map, map.userList);
	document.getElementById('toolbar-wrapper')!.classList.add('built');
	app.onboardingTour = new OnboardingTourController();
	if (window.mode.isSmallScreenDevice()) {
		await addSheetTabs(map);
		new PhoneBars(map);
		map.mobileSearchBar = new MobileSearchBar(map);
		new MobileEditButton(map);
		followWayBack(map);
		// No sidebar is made on this path, so there is nothing to wait for.
		app.serverConnectionService.onSidebarSettled();
		return;
	}
	leadToDocument(map);
	scrollMenusByWheel(map);
	ui.permissionViewMode = new PermissionViewMode(map);
	showDocumentLogo(map);
	showCloseButton(map);
	map.statusBar = new StatusBar(map, docType);
	const sidebar = new Sidebar(map);
	map.sidebar = sidebar;
	// Spreadsheets get no navigator; drawings share the slide column with presentations.
	if (map.isText()) map.navigator = new NavigatorPanel(map);
	else if (map.isPresentationOrDrawing()) map.navigator = new SlideColumn(map);
	if (docType === 'presentation') {
		map.notesPanel = new NotesPanel(map);
		// The ribbon is there for certain: small screens have returned above, and all others
		// created it.
		ui.notebookbar!.listen();
		map.sidebarFromNotebookbar = new SidebarFromNotebookbarPanel(map, sidebar, ui.notebookbar!.model);
	}
	if (window.mode.isDesktop()) addKeyTips();
	map.contextToolbar = new ContextToolbar(map);
	new LatePanes(map);
	const onSidebarSettled = () => app.serverConnectionService.onSidebarSettled();
	// A sidebar that opens on load counts as settled at its first `sidebar` event, otherwise at
	// once. `once` keeps later events from reporting it again.
	if (ui.sidebarOpensOnLoad()) map.once('sidebar', onSidebarSettled);
	else onSidebarSettled();
	// Comes last because it waits for another part to load; everything above stands by then.
	await addSheetTabs(map);
}

/**
 * Other types return before the import, so they never load the tabs.
 */
async function addSheetTabs(map: DocumentView): Promise<void> {
	if (map.getDocType() !== 'spreadsheet') return;
	const { addSheetsBar } = await loadPart(() => import('../sheets/tabs/SheetsBar'));
	addSheetsBar(map, !window.mode.isSmallScreenDevice());
}

async function startSigning(map: DocumentView): Promise<void> {
	// Calls the loaded part's function of the same name, not this one again.
	(await loadPart(() => import('../signing/feature'))).startSigning(map);
}
