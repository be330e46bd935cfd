/**
 * The client's start: it makes the parts in order and hands them to each other. The bootstrap has set the
 * page's globals and opened the connection before; it loads this file and nothing else does.
 */

import { addActions } from './app/actionTable';
import { sessionMessages } from './app/connection/messages';
import { addMessages } from './app/connection/messageTable';
import { ServerConnectionService } from './app/connection/ServerConnectionService';
import { Socket } from './app/connection/Socket';
import { errorMessages } from './app/errorMessages';
import { LocaleService } from './app/LocaleService';
import { loadPart } from './app/loadPart';
import { onDemand } from './app/onDemand';
import { initDocumentState } from './app/state/documentState';
import { RenderManager } from './app/tiles/RenderManager';
import { textViewActions } from './app/view/actions';
import { CSections } from './canvas/CSections';
import { fieldMessages } from './canvas/sections/fields/messages';
import { scrollingActions } from './canvas/sections/scrolling/actions';
import { DebugManager } from './control/debug/DebugManager';
import { notesActions, styleActions } from './control/docks/actions';
import { IdleHandler } from './control/IdleHandler';
import { addWidgets } from './control/jsdialog/builder/widgetTable';
import { OpenDropdown, UpdateDropdown } from './control/jsdialog/dropdown/dropdowns';
import { jsDialogMessages } from './control/jsdialog/messages';
import { firstWidgets } from './control/jsdialog/widgets';
import { quickActionIds } from './control/notebookbar/quickActions';
import { wizardActions } from './control/phone/wizard/actions';
import { rulerActions } from './control/rulers/actions';
import { shapeActions } from './control/shapes/actions';
import { barActions } from './control/shell/actions';
import { assistantActions } from './control/shell/assistant';
import { UIManager } from './control/shell/UIManager';
import { Tooltip } from './control/tooltips/Tooltip';
import { app, type Permission } from './core/app';
import { _ } from './core/translate';
import { Browser } from './dom/Browser';
import { startBranding } from './initialization/branding';
import { documentToOpen } from './initialization/documentToOpen';
import { setFeatureFlags } from './initialization/featureflags';
import { isInShell } from './initialization/nativeShell';
import { caretMessages } from './layer/tile/carets/messages';
import { documentMessages } from './layer/tile/messages';
import { accessibilityMessages } from './layer/tile/notices/accessibilityMessages';
import { noticeMessages } from './layer/tile/notices/messages';
import { PennarTileLayer } from './layer/tile/PennarTileLayer';
import { searchMessages } from './layer/tile/search/messages';
import { sheetActions } from './layer/tile/sheets/actions';
import { sheetMessages } from './layer/tile/sheets/messages';
import { slideActions } from './layer/tile/slides/actions';
import { partMessages } from './layer/tile/slides/messages';
import { clipboardActions } from './map/clipboard/actions';
import { clipboardMessages } from './map/clipboard/messages';
import { commandActions } from './map/commands/actions';
import { Dispatcher } from './map/commands/Dispatcher';
import { DocumentView } from './map/DocumentView';
import { dialogActions, helpPageActions } from './map/dialogs/actions';
import { FeedbackHandler } from './map/dialogs/FeedbackHandler';
import { SettingsHandler } from './map/dialogs/SettingsHandler';
import { WelcomeHandler } from './map/dialogs/WelcomeHandler';
import { fileActions } from './map/files/actions';
import { FileInserter } from './map/files/FileInserter';
import { fileMessages } from './map/files/messages';
import { PrintHandler } from './map/files/PrintHandler';
import { Keyboard } from './map/handler/Keyboard';
import { StateChangeHandler } from './map/handler/StateChanges';
import { HostPage } from './map/host/HostPage';
import { linkActions } from './map/parts/linkActions';
import { viewActions } from './map/view/actions';
import { dialogWindow, windowPaint } from './protocol/dialogs/paintedWindows';
import { serverAudit } from './protocol/notices';
import { deleteObjectsRefused } from './protocol/objects/changes';
import { graphicSelection, shapeSelectionContent } from './protocol/objects/selection';
import { tableSelected } from './protocol/objects/tables';
import { slideShowFollow } from './protocol/slides/following';
import { slideLinks } from './protocol/slides/links';
import { presentationInfo, slideLayer, slideRenderingComplete } from './protocol/slides/show';
import { versionHistory } from './protocol/versionHistory';
import { publish } from './publish';
import { noSelection } from './selection/noSelection';

// Several parts that come later share these. In files of their own, each would cost them a request.
import './layer/tile/slides/partPicks';
import './layer/overlay/CPolygon';

const { vexaParams, mode } = window;

// --- What lower rooms know by name only
setFeatureFlags(Browser);
initDocumentState();
app.CSections = CSections;
app.UI.language.fromURL = vexaParams.get('lang');
app.presetConfigId = window.presetConfigId;
// Several entries are arrows around names that get their value further down: map, loadObjects and
// loadShows are consts, and reading them while this object is built would throw. Function
// declarations such as loadSheets and loadComments are hoisted and can be named directly.
app.definitions = {
	Socket,
	DebugManager,
	dispatcher: Dispatcher,
	documentLayers: {
		text: () => loadTexts(),
		spreadsheet: loadSheets,
		presentation: () => {
			// The show isn't needed for the first picture, so it is fetched after that, in an idle
			// moment. A failure is only logged here and doesn't touch the promise below, which
			// brings the layer.
			RenderManager.appendAfterVisualsReady(() => whenIdle(() => loadShows().catch(app.console.error)));
			return loadSlides('presentation');
		},
		// The same loading as for a presentation, but with no show to fetch ahead.
		drawing: () => loadSlides('drawing'),
	},
	a11yTextInput: () => loadPart(() => import('./layer/marker/A11yTextInput')),
	dialogWidgets: () =>
		mode.isSmallScreenDevice()
			? map.uiManager.loadMobileWizard()
			: loadPart(() => import('./control/moreWidgets')),
	tableStyles: onDemand(() => import('./control/gallery/tableStyles/feature'), {
		start: ({ startTableStyles }) => startTableStyles(),
		actions: ['tableheaderrow', 'tablebandedrows', 'tablestyles'],
	}),
	extensions: mode.isSmallScreenDevice()
		? undefined
		: () => loadPart(() => import('./control/extensions/feature')),
	citations: () => loadPart(() => import('./control/citations/feature')),
	formControls: () => loadPart(() => import('./control/formControls/feature')),
	loadObjects: () => loadObjects(),
	documentRepair: () => loadPart(() => import('./control/repair/DocumentRepair')),
	aiAssistant: mode.isSmallScreenDevice()
		? undefined
		: onDemand(() => import('./control/assistant/feature'), {
				actions: [
					...['aichat', 'helpfixformulaerror', 'aichatcreateslides', 'aichatgenerateimage'],
					...['aichatspeakernotes', 'aichatcreateformula', 'aichatcleanupdata'],
					...quickActionIds.map((id) => `aichatquick-${id}`),
				],
			}),
	comments: onDemand(loadComments, {
		// start gets what loadComments returns, which is the feature alone, although the sanitizer
		// is loaded along with it.
		start: ({ startComments }) => startComments(),
		actions: [
			...['insertcomment', 'insertannotation', 'insertthreadedcomment', '.vyx:InsertAnnotation'],
			...['.vyx:ReplyComment', '.vyx:DeleteComment', '.vyx:DeleteNote', '.vyx:DeleteAnnotation'],
			...['showannotations', 'showcommentsnavigator', 'comment_wizard'],
		],
	}),
	OpenDropdown,
	UpdateDropdown,
	graphicSelection: noSelection,
};

// --- What the features hear from the server, and what they do by name
addMessages(
	sessionMessages,
	documentMessages,
	caretMessages,
	noticeMessages,
	accessibilityMessages,
	searchMessages,
	fieldMessages,
	clipboardMessages,
	fileMessages,
	partMessages,
	sheetMessages,
	jsDialogMessages,
);
addWidgets(firstWidgets);
if (mode.isSmallScreenDevice()) addActions(wizardActions);
addActions(
	scrollingActions,
	slideActions,
	linkActions,
	sheetActions,
	clipboardActions,
	fileActions,
	textViewActions,
	rulerActions,
	barActions,
	assistantActions,
	shapeActions,
	notesActions,
	styleActions,
	dialogActions,
	helpPageActions(),
	viewActions,
	commandActions,
);

// --- What few people need
onDemand(() => import('./control/painted/feature'), {
	// Only names are registered here. The import sits inside an arrow, so the feature's code isn't
	// fetched before onDemand calls that.
	start: ({ startPaintedDialogs }) => startPaintedDialogs(),
	messages: [dialogWindow, windowPaint],
});
onDemand(() => import('./control/versionHistory/feature'), { messages: [versionHistory] });
onDemand(() => import('./control/audit/feature'), { messages: [serverAudit] });
onDemand(() => import('./control/a11yValidator/feature'), {
	actions: ['validatedialogsa11y', 'validatesidebara11y', 'validatenotebookbara11y'],
});
onDemand(() => import('./control/help/feature'), {
	actions: ['showhelp', 'online-help', 'keyboard-shortcuts'],
});
if (!mode.isSmallScreenDevice())
	onDemand(() => import('./control/cleanup/feature'), { actions: ['cleanupdeck'] });

onDemand(() => import('./slideimport/feature'), {
	start: ({ startSlideImport }) => startSlideImport(),
	messages: [slideLinks],
	actions: ['importslides', 'closeimportslides'],
});

/**
 * Kept in a const, unlike the features above, because code in this module asks for it too: for
 * slides once the first picture stands, for sheets when the first drawing object turns up.
 */
const loadObjects = onDemand(() => import('./selection/feature'), {
	start: ({ startObjects }) => startObjects(),
	messages: [graphicSelection, shapeSelectionContent, deleteObjectsRefused, tableSelected],
	actions: ['showtiepoints'],
});

/**
 * Kept likewise, for the presentation entry of the definitions. That entry reads the const only
 * after the first picture, when this line has long run.
 */
const loadShows = onDemand(() => import('./slideshow/feature'), {
	start: ({ startShows }) => startShows(),
	messages: [presentationInfo, slideLayer, slideRenderingComplete, slideShowFollow],
	actions: [
		...['presentation', 'fullscreen-presentation', 'presentation-currentslide'],
		...['presentinwindow', 'present-in-window', 'slideshow-present', 'presenttoall'],
		'presenterconsole',
		...['followmepresentation', 'presentation-follow-me', 'followpresentation', 'presentation-follow'],
	],
});

// --- The handlers of the document view, in the order in which they hear events
DocumentView.mergeOptions({
	fileInserter: true,
	printHandler: true,
	stateChangeHandler: true,
	settings: true,
	welcome: true,
	feedback: true,
	keyboard: true,
});
// The options merged above carry the names of these handlers. wopi isn't among them, since its
// option depends on the page's address and is given to the constructor below.
DocumentView.addInitHook('addHandler', 'fileInserter', FileInserter);
DocumentView.addInitHook('addHandler', 'printHandler', PrintHandler);
DocumentView.addInitHook('addHandler', 'stateChangeHandler', StateChangeHandler);
DocumentView.addInitHook('addHandler', 'wopi', HostPage);
// Has to stand after the hook that adds wopi, because it uses this.wopi.
DocumentView.addInitHook(function (this: DocumentView) {
	// A page without a storage host may frame the editor too.
	if (this.options.notWopiButIframe) this.wopi.enable();
});
// Where preferences can't be kept, settings, welcome and feedback get no handler at all, although
// their options stay true. Code that uses one of them has to reckon with its absence; welcome and
// feedback have further conditions of their own.
if (window.prefs.canPersist) {
	DocumentView.addInitHook('addHandler', 'settings', SettingsHandler);
	if (window.enableWelcomeMessage || window.detect(window.features.welcomeSlideshow)) {
		DocumentView.addInitHook('addHandler', 'welcome', WelcomeHandler);
	}
	if (window.feedbackUrl) DocumentView.addInitHook('addHandler', 'feedback', FeedbackHandler);
}
// Added last, so the keyboard hears events after the other handlers.
DocumentView.addInitHook('addHandler', 'keyboard', Keyboard);

// --- Services
app.localeService = new LocaleService();
// "view" keeps the rights that it finds.
app.setPermission('readonly');
/**
 * Taken from the page's address, so it may be missing. The next line then chooses: readonly for an
 * interactive preview, edit otherwise.
 */
const askedPermission = vexaParams.get('permission') as Permission;
app.setPermission(askedPermission || (mode.isInteractivePreview() ? 'readonly' : 'edit'));
app.serverConnectionService = new ServerConnectionService();
// Made while there is no view yet. It is given one further down, by watch.
app.idleHandler = new IdleHandler();

// --- The document view, which makes the connection, and what stands around it
const { url, malformed, parameters } = documentToOpen();
/**
 * Stands below the definitions, messages, actions, hooks and the permission because making the
 * view also makes the connection, and from then on any of them may be needed. The functions that
 * use this const, here and in the definitions, mustn't be called earlier than this line.
 */
const map = new DocumentView('map', {
	server: window.host,
	// A native app names its local document.
	doc: window.docURL || url,
	docParams: parameters,
	timestamp: vexaParams.get('timestamp'),
	docTarget: vexaParams.get('target'),
	documentContainer: 'document-container',
	debug: vexaParams.get('debug'),
	wopi: vexaParams.get('WOPISrc') !== '',
	wopiSrc: vexaParams.get('WOPISrc'),
	notWopiButIframe: vexaParams.get('NotWOPIButIframe') !== '',
	alwaysActive: vexaParams.get('alwaysactive'),
	idleTimeoutSecs: window.idleTimeoutSecs,
	outOfFocusTimeoutSecs: window.outOfFocusTimeoutSecs,
});
// Both names for the view are set before the tooltip and the UI manager are made, so that these
// can already reach it that way.
DocumentView.THIS = map;
app.map = map;
map.tooltip = new Tooltip();
// addTo runs before the assignment: as long as it works, map.uiManager isn't this manager yet, and
// code called from there can't rely on it.
map.uiManager = new UIManager().addTo(map);
// An open menu says by itself what its button offers.
map.on('dropdownopen', () => map.tooltip?.dismiss());
app.idleHandler.watch(map);
publish();
startBranding();

// Registered before either road to the document is taken, so that the event can't come too early.
map.on('statusindicator', ({ statusType }) => {
	if (statusType !== 'initializationcomplete') return;
	// Dialogs and comments will need it, the first picture doesn't.
	app.QFUtil.loadSanitizer().catch(app.console.error);
	// Only the values true and 1 switch the comparison on, and only in a document whose layer
	// answers to isPennar. This counts on the layer being there once initialization is complete.
	if (['true', '1'].includes(vexaParams.get('comparechanges')) && map._docLayer.isPennar()) {
		app.dispatcher.dispatch('viewchanges-sidebyside');
	}
});

// --- The road to the document: that of a native app, or the plain one
if (isInShell() || vexaParams.get('starterMode')) {
	// The three modules are fetched side by side, and the start goes on only when all have come.
	Promise.all([
		import('./initialization/shell/start'),
		import('./map/view/nativeApp'),
		import('./control/notices/appNotices'),
	])
		.then(([{ startInShell }, { prepareForApp }, notices]) => {
			// The notices join the definitions first, so that they can be found by name when the
			// shell starts. startInShell is handed initUI and endWithPage, which the plain road
			// below calls by itself, so here the moment for them is the shell's to choose.
			Object.assign(app.definitions, notices);
			prepareForApp(map);
			startInShell({ map, initUI, endWithPage });
		})
		.catch((error) => {
			// A failed import ends here, and so does an error thrown in the step before. The busy
			// sign has to go, as no document will come to end it, and the message takes its place.
			app.console.error(error);
			map.hideBusy();
			map.fire('blockUI', { message: _('The editor could not start. Please reload the page.') });
		});
} else {
	// The interface comes first, because it also tells the user when the address or the host is
	// missing.
	initUI();
	// Without a document or a host nothing is loaded: initUI has put up the reason by now, and
	// only the busy sign is left to remove. endWithPage is skipped too, as there is no document
	// whose changes could be lost.
	if (url && window.host) {
		map.loadDocument(window.socket);
		endWithPage();
	} else map.hideBusy();
}

/**
 * Uses map, and so can run only after the view has been made. The messages come on top of the
 * interface and don't replace it; if the document and the host are both missing, both are shown.
 */
function initUI(): void {
	if (vexaParams.get('welcome')) map.uiManager.initializeNonInteractiveUI();
	else map.uiManager.initializeBasicUI();
	// A native app names its local document in another way, so a missing address or host is no
	// error there.
	if (window.ThisIsAnApp) return;
	if (!url || malformed) {
		map.uiManager.showInfoModal('wrong-wopi-src-modal', '', errorMessages.wrongwopisrc, '', _('OK'));
	}
	if (!window.host) {
		map.uiManager.showInfoModal('empty-host-url-modal', '', errorMessages.emptyhosturl, '', _('OK'));
	}
}

/** What draws slides from their objects comes with the layer, which asks for its renderer as it is made. */
async function loadSlides(docType: 'presentation' | 'drawing') {
	// Nobody presses what they don't see yet.
	RenderManager.appendAfterVisualsReady(() => loadObjects().catch(app.console.error));
	// Both parts are fetched at once, and both must have come before the layer is handed on. If
	// the document isn't drawn from vectors, the second entry is plain false, which Promise.all
	// passes through, and nothing is imported for it. If either import fails the whole call fails,
	// so there is no layer without its renderer.
	const [layer] = await Promise.all([
		loadPart(() => import('./control/slides/feature')),
		window.startsDrawnFromVectors(docType) && loadPart(() => import('./canvas/sections/vector/slides')),
	]);
	return layer;
}

/** Without the sanitizer they would have no words. */
async function loadComments() {
	// Fetched together to save time, but the feature is returned only when the sanitizer is there
	// as well. If one of the two fails, so does the call.
	const [feature] = await Promise.all([import('./control/comments/feature'), app.QFUtil.loadSanitizer()]);
	return feature;
}

function whenIdle(run: () => void): void {
	// Some browsers don't have requestIdleCallback; there a wait of one second has to do. No
	// timeout is passed, so a busy page may put the run off for longer.
	if (window.requestIdleCallback) window.requestIdleCallback(run);
	else setTimeout(run, 1000);
}

/** Most sheets have no drawing objects: what people do with them comes with the first. */
function awaitObjectsOnSheets(): void {
	// Ends the map's listener through its signal. The listener for vector changes is taken off by
	// name, which is why look is kept in a const.
	const found = new AbortController();
	const look = () => {
		// The watch begins before the layer is loaded, so _docLayer may still be missing, and the
		// empty object then yields no part. The first sheet is part 0, hence the comparison with
		// undefined instead of a plain truth test.
		const { _selectedPart: part } = map._docLayer ?? {};
		// Either nothing is known of the sheet yet, or its list of objects is empty. In both cases
		// look stays registered and waits for the next event.
		if (part === undefined || !RenderManager.requestPart(part, 0)?.order.length) return;
		// Both listeners go before the loading starts. Otherwise every event that arrives
		// meanwhile would run look again and ask for the objects once more.
		RenderManager.offVectorChanged(look);
		found.abort();
		loadObjects().catch(app.console.error);
	};
	RenderManager.onVectorChanged(look);
	map.on('sheetgeometrychanged', look, found.signal);
}

async function loadSheets() {
	// Stands before the first await, so that the listeners are in place while the layer is still
	// on its way.
	awaitObjectsOnSheets();
	// Only the first result is used, so the layer has to stay first in the list. The vector part
	// is loaded for its effect alone.
	const [layer] = await Promise.all([
		loadPart(() => import('./control/sheets/feature')),
		window.startsDrawnFromVectors('spreadsheet') &&
			loadPart(() => import('./canvas/sections/vector/sheets/feature')),
	]);
	return layer;
}

async function loadTexts() {
	// The text layer itself is imported at the top of this module, so only the vector part has to
	// be waited for. Without that, nothing more is fetched here.
	if (window.startsDrawnFromVectors('text')) {
		await loadPart(() => import('./canvas/sections/vector/texts/feature'));
	}
	return { DocumentLayer: PennarTileLayer };
}

/**
 * To be called once for a page: each call makes new listener functions, and the browser would add
 * them beside the old ones.
 */
function endWithPage(): void {
	window.addEventListener('beforeunload', (event) => {
		// Has to come before wouldLoseWork is asked, so that a value still being typed into a cell
		// is part of what that judges.
		map.acceptPendingCellEdit();
		// Settings that still wait to be sent go out now, as the page may not get another chance.
		window.prefs.sendPendingBrowserSettingsUpdate();
		// The browser asks whether to leave.
		if (app.socket.wouldLoseWork()) event.preventDefault();
	});
	// A page that the Back button may bring back must have ended its session. "beforeunload" would be too early:
	// who then decides to stay would go on typing into a closed connection.
	window.addEventListener('pagehide', () => app.socket.close());
	// persisted is true when the browser brings the page back from memory as it was. pagehide has
	// closed its connection by then, so the session has to be taken up again. After an ordinary
	// load it is false, and nothing happens.
	window.addEventListener('pageshow', ({ persisted }) => {
		if (persisted) app.socket.resumeSession();
	});
}
