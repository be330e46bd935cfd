/**
 * Everything that happens on the document view's event bus: the event's members and who fires it.
 * An event that isn't listed doesn't compile.
 */

import type { JSDialogCallback } from '../control/jsdialog/builder/widgetTypes';
import type { DialogEvents, OpenedWindow } from '../control/jsdialog/events';
import type { MultiClickEvent } from '../dom/multiClick';
import type { SearchResult } from '../layer/tile/search/searchResults';
import type { CommandState } from '../protocol/commands';
import type { CommentReport } from '../protocol/comments';
import type { ContextMenu } from '../protocol/contextMenu';
import type { WindowChange } from '../protocol/dialogs/paintedWindows';
import type { WidgetJSON } from '../protocol/dialogs/widgets';
import type { WindowClosing } from '../protocol/dialogs/windows';
import type { ProxyCall, ScriptResult } from '../protocol/extensions';
import type { HorizontalRuler, VerticalRuler } from '../protocol/rulers';
import type { DocumentType, HostProperties, ViewInfo } from '../protocol/session';
import type { FollowEvents } from '../protocol/slides/following';
import type { PresentationInfo, SlideLayerInfo } from '../protocol/slides/show';
import type { HostNotice } from '../protocol/windowMessages/hostMessages';
import type { DialogHost } from './controls';
import type { InsertedFile } from './files/FileInserter';
import type { AndroidEvents } from './view/androidApp';

export interface MapEvents extends FollowEvents, AndroidEvents, DialogEvents {
	// --- the session (server connection)
	/** The document layer has been made and added. */
	doclayerinit: object;
	/** Every "status:" message, with true; a failed load, with false. */
	docloaded: { status: boolean };
	/** After a drop the server has made a new view for this page: it has forgotten what the last one had open. */
	viewreplaced: object;
	/** Progress of loading and saving; also the map's "initializationcomplete" and the layer's "vexaloaded". */
	statusindicator: {
		statusType: string;
		text?: string;
		value?: number;
		forceid?: string;
		background?: boolean;
	};
	/** A batch of server messages has been handled. */
	messagesdone: object;
	/** The host's properties of the file. */
	wopiprops: HostProperties;
	// --- for extensions (server connection)
	executescriptresult: ScriptResult;
	proxycall: ProxyCall;
	consolemsg: { extensionId: string; text: string };

	/** The connection is lost, or something else forbids input: the page says so until "unblockUI". */
	blockUI: { message?: string };
	unblockUI: object;
	/** Something to read, with a link to more. Fired by extensions. */
	infobar: { msg: string; action?: string; actionLabel?: string };
	/** A script of the document uses the engine's old interface. Fired by what runs scripts. */
	legacyvyxapinotice: object;
	/** The user interface of the document's type stands (start-up stages). */
	initializedui: object;

	// --- the map's own life (document view)
	load: object;
	unload: object;
	layeradd: { layer: unknown };
	layerremove: { layer: unknown };
	zoomlevelschange: object;
	/** The map's zoom level has been set; layouts and sections place anew what is measured in pixels. */
	zoomend: object;
	/** The document takes the keyboard again. */
	editorgotfocus: object;
	/**
	 * `app.file.textCursor` has a new report of this view's caret: by something that this view has done, at another
	 * place than before, as the first answer to an input (document layer).
	 */
	caretreported: { isOwn: boolean; hasMoved: boolean; answersInput: boolean };
	/** The server names the newest input of this view that it has applied; what it has to say of it is in the same batch. */
	inputanswered: { inputSequence: number };
	/** A dialog window that the server paints takes the keyboard. */
	changefocuswidget: { winId: number; dialog?: DialogHost; acceptInput?: boolean };
	/** A message for the page that frames the editor. */
	postMessage: HostNotice;
	/** The server's findings about itself have come. Fired by the state functions. */
	receivedserveraudit: object;
	/** The page is busy once a document layer exists; the UI manager shows it. */
	showbusy: { label: string };
	hidebusy: object;
	/** The page has switched between the light and the dark theme. */
	themechanged: object;
	/** The page's root element has the attributes of another theme; what is drawn takes its colours. */
	darkmodechanged: object;
	/** The view stops editing: before its permission changes, and after. */
	closealldialogs: object;
	closemobilewizard: object;
	/** What was chosen there is done: the phone's wizard goes up a level. */
	mobilewizardback: object;
	/** The bar's groups may need another width: a gallery has got its entries. */
	refreshoverflows: { force?: boolean };
	/** On phones: a dialog that the server has described, or the client itself. */
	mobilewizard: { data: OpenedWindow | WindowClosing | WidgetJSON; callback?: JSDialogCallback };
	/** `app.languages` is filled. */
	languagesupdated: object;
	/** The list of all languages opens: for what is selected, unless it says more. */
	morelanguages: { applyto?: 'selection' | 'paragraph' | 'all' };
	/** The document has been modified at least once, and now is or isn't saved; or how long ago it was saved. */
	updatemodificationindicator: { status?: 'MODIFIED' | 'SAVED'; lastSaved?: string };
	/** The bar that shows this may begin; the time is the server's. */
	initmodificationindicator: { lastModified?: string };
	/** The bar that says whether the document is modified stands. Fired by the menubar. */
	modificationindicatorinitialized: object;
	/** What stands around the document has changed: bars show it in their buttons. */
	rulerchanged: object;
	statusbarchanged: object;
	/** A dock beside the document shows the panel with that word, or none. */
	dockcontent: { wrapper: HTMLElement; jsontype: string | null };
	/** The engine's panels: whole descriptions of them, or the word that they close. */
	sidebar: { data: OpenedWindow | WindowClosing };
	navigator: { data: OpenedWindow | WindowClosing };
	quickfind: { data: OpenedWindow | WindowClosing };
	notespanel: { data: OpenedWindow | WindowClosing };
	/** All that the engine has to say of the ribbon. */
	notebookbar: { data: OpenedWindow | WindowClosing };
	/** The user has picked a mode in the header. Fired by the switch. */
	modeselected: { mode: string };
	/** An app has restored the document after a crash; the copy is saved, or the choice of its name was given up. */
	recovered: object;
	recoveredsaved: object;
	saveascancelled: object;
	/** The start screen covers the document, and doesn't any more. Fired by it. */
	backstageshow: object;
	backstagehide: object;
	/** The host's button is an entry of the menus, as the document is only read. */
	addmenu: { id: string; label: string };
	/** The fields for searching take the keyboard. */
	focussearch: object;
	/** Screen reading is on or off, or can't be switched. */
	a11ystatechanged: object;

	// --- parts: sheets, slides, pages of a drawing (document layer, document view)
	/** There are other parts, or another one is shown. */
	updateparts: { selectedPart: number; parts: number; docType: DocumentType };
	/** The server has confirmed the part that it shows this view, or has chosen another. */
	setpart: { selectedPart: number; parts: number; docType: DocumentType };
	/** The slides have other sizes, or are drawn differently: their small pictures are out of date. */
	invalidateparts: object;
	/** The part in view has changed for the first time since it came into view; the one before it comes first. */
	updatepart: { part: number; docType: DocumentType };
	/** All parts may have other sizes; or only the one in view. */
	scrolllimits: object;
	scrolllimit: object;
	/** A small picture of a part is asked for (document view); it has come, or its part is gone (tile manager). */
	beforerequestpreview: { part: number };
	tilepreview: {
		/** What an image element shows. */
		tile: { src: string };
		id: string;
		width: number;
		height: number;
		part: string;
		/** Its place now. */
		partIndex: number;
		mode: number;
		docType: DocumentType;
	};
	/** Slides that are drawn from their objects were drawn anew: they have changed, or others are in sight. */
	slidesdrawn: object;
	/** Pages that are drawn from their objects may be behind, and so may small pictures made of them. */
	vectorcontentstale: object;
	tilepreviewgone: { id: string; part: string };
	/** 0 for slides, 1 for master pages, 2 for notes. */
	slidramodechanged: { mode: number };
	/** What is known of the sheets has changed. */
	statusupdated: object;
	/** The columns and rows of the shown sheet have other sizes, or another sheet is shown (document layer). */
	sheetgeometrychanged: object;
	/** Others of them stay in place while the rest scrolls (split panes). */
	splitposchanged: object;

	/** A comment has come beside the document, or gone (comments). */
	insertannotation: object;
	deleteannotation: object;

	// --- presentations, from the states of commands (state store)
	canvaspreviewrects: object;
	previeweditmode: object;
	previewshapeselection: object;

	// --- shows: what the server says of the slides (shows' messages)
	presentationinfo: PresentationInfo;
	/** One of the pictures of a slide, decoded; without one it can't be read. */
	slidelayer: { message: SlideLayerInfo; image?: HTMLImageElement };
	/** All pictures of a slide are there, or it can't be drawn. */
	sliderenderingcomplete: { success: boolean; message?: { slideHash?: string } };
	/** A show begins, with the index of its first slide: on the whole screen, or in the place of the editor. */
	newfullscreen: { startSlideNumber?: number };
	newpresentinwindow: { startSlideNumber?: number; isWelcomePresentation?: boolean };
	/** A show begins with the presenter console, in the place of the editor or on the whole screen. */
	newpresentinconsole: { startSlideNumber?: number; inDocumentWindow?: boolean };
	/** The speaker has clicked on their picture of the slide, at this part of its width and height (speaker's window). */
	presentercanvasclick: { relativeX?: number; relativeY?: number };
	/** A show has ended that had not the whole screen of a browser (presenter). */
	presentinwindowclose: object;
	/** The index of the slide that comes in, and then shows (playback). */
	transitionstart: { slide: number };
	transitionend: { slide: number };
	/** The picture is gone right after. `mirrored` says that the show's mirrors have drawn the slide themselves. */
	newslideshowframe: { frame: CanvasImageSource; mirrored?: boolean };
	/** Somebody waits for a slide, or no longer (layers of slides). */
	handleslideshowprogressbar: { isVisible: boolean };
	/** A show is to begin at the slide with this index, on the whole screen (actions of shows). */
	fullscreen: { startSlideNumber?: number };
	/** A show is to begin at the slide with this index, in a window of its own. */
	presentinwindow: { startSlideNumber?: number };

	// --- what the page that frames the editor asks for (host page)
	changeuimode: { mode: string; force?: boolean };
	/** The user has picked a file to link into a master document, or none. */
	linkedfilepicked: { path?: string };
	/** People whom a comment may mention. */
	mentionlist: { list: { username: string; profile: string }[] };

	// --- framed pages (dialogs)
	/** The welcome dialog was open. */
	welcomeclosed: object;
	/** Where changes of the engine's settings take effect: `app.userPresetsApplied`, `documentSettingsLive`. */
	documentsettingsscope: object;

	// --- files (file inputs, drops, host page, document layer → file inserter, print handler)
	insertgraphic: { file: InsertedFile };
	insertmultimedia: { file: InsertedFile };
	inserturl: { url: string; urltype: string };
	selectbackground: { file: InsertedFile };
	videobackground: { file: InsertedFile };
	/** The picture that stands for a video; `id` is the video's. */
	videoposter: { file: InsertedFile; id: string };
	comparedocuments: { file: InsertedFile };
	/** The server expects a file. */
	childid: { id: string };
	/** The engine wants a file from the user. */
	filepicker: { id: string; filters?: string[] };
	filedownloadready: { url: string };
	slidedownloadready: { url: string };

	// --- presentations from which slides come (document layer)
	/** `app.remoteLinks` are others now. */
	remotelinks: object;
	/** One of them has answered a question. */
	remotedoccommandresult: { source: string; textMsg?: string; imgBytes?: Uint8Array; imgIndex?: number };

	// --- the mouse over the document area, where no layer takes it (document view)
	/** Before each "click". */
	preclick: { originalEvent: MouseEvent };
	click: { originalEvent: MouseEvent };
	dblclick: { originalEvent: MouseEvent };
	mousedown: { originalEvent: MouseEvent };
	mouseup: { originalEvent: MouseEvent };
	mouseover: { originalEvent: MouseEvent };
	mouseout: { originalEvent: MouseEvent };
	mousemove: { originalEvent: MouseEvent };
	/** The third click of a fast series, and each further one. */
	trplclick: { originalEvent: MultiClickEvent };
	qdrplclick: { originalEvent: MultiClickEvent };
	dragover: { originalEvent: DragEvent };
	drop: { originalEvent: DragEvent };

	// --- the document (document layer)
	error: {
		cmd?: string;
		kind?: string;
		id?: number;
		code?: number | string;
		errorDetail?: string;
		msg?: string;
		critical?: boolean;
	};
	commandstatechanged: CommandState;
	/** One that the engine is to run. */
	commandsent: { commandName: string };
	commandresult: { commandName: string; success?: boolean; result?: unknown; isAutosave?: boolean };
	/** This view's selected text is another one, or gone. */
	textselectionchange: object;
	commandvalues: { commandName: string; commandValues: unknown };
	updatetoolbarcommandvalues: { commandName: string; commandValues: unknown };
	/** The selected text has come, in either form that the server gave. */
	textselectioncontent: { msg: string; html: string; plainText?: string };
	complexselection: { msg: string };
	sizeincreased: object;
	searchstart: object;
	searchend: object;
	/** `count` is 0 for a phrase that isn't there. */
	search: { originalPhrase: string; count: number; highlightAll?: boolean; results?: SearchResult[] };

	// --- notices of the server, as it sent them (document layer)
	linkpicker: object;
	versionbar: object;
	/** The menu for what lies under the pointer, or at the caret. */
	qfcontextmenu: ContextMenu;
	/** What the rulers show. */
	tabstoplistupdate: { tabStops: number[] };
	rulerupdate: HorizontalRuler;
	vrulerupdate: VerticalRuler;
	/** A comment has come, gone or changed. */
	comment: { comment?: CommentReport };
	/** `app.isAdminUser` is known. */
	adminuser: object;
	/** `app.slidra.sections` has changed. */
	updatesections: { sections: object[] };
	/** How the function is called that is being typed into a cell; what stands open there closes before. */
	closepopup: object;
	sendformulausagetext: { data: string };
	/** What could complete the formula there. */
	sendformulatext: { data: { name: string; description: string; namedRange?: boolean }[] };
	/** What stands in the cell of the cursor, and the address of the selected cells: "B3" or "B3:C5". */
	cellformula: { formula: string };
	celladdress: { address: string };
	/** What a drag of the cell's handle would fill in. */
	openautofillpreviewpopup: { data: { text?: string } };
	/** Dialog windows that the server paints: their life, and pictures of their areas. */
	window: WindowChange & { winType?: string };
	windowpaint: {
		id: string;
		/** None when the server took it for granted that it was kept. */
		img?: ImageBitmap;
		width?: number;
		height?: number;
		/** "x,y,width,height" */
		rectangle?: string;
		hash: string;
	};

	// --- other people in the document (document layer, document view)
	viewinfo: { views: ViewInfo[] };
	updateviewslist: object;
	updateviewpart: { viewId: number; part: string };
	/** Somebody has edited. */
	updateEditorName: { username: string };
	addview: {
		viewId: number;
		userId: string;
		username: string;
		extraInfo?: ViewInfo['userextrainfo'];
		readonly: boolean;
		parked: boolean;
		remoteLink: boolean;
	};
	removeview: { viewId: number; username: string };
	updateviewparked: { viewId: number; parked: boolean };
	updateviewreadonly: { viewId: number; readonly: boolean };
	/** Following another user ends. */
	deselectuser: { viewId: number };

	// --- scrolling (pointer, keyboard, actions → scroll section)
	/** Core pixels. */
	scrollby: { x: number; y: number };
	/** The pointer is at `pos` (CSS pixels of the canvas) with a drag running. */
	handleautoscroll: { pos: { x: number; y: number }; map: unknown };
	/** 0, 0 ends the scrolling. */
	scrollvelocity: { vx: number; vy: number };
	/** A menu of a button or bar opens. Fired by the dropdowns. */
	dropdownopen: { id: string; popupParent?: HTMLElement | string };
	/** The document is scrolled or clicked: whatever stands open over it closes. */
	closepopups: object;
}
