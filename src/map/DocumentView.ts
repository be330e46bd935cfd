/**
 * The document view, `K.Map`: the one object around which the editor page is built. It owns the DOM
 * container of the document, the document layer, the handlers and controls, and it is the main event
 * bus (`events.ts`). `src/main.ts` makes it; its methods lie by topic in the files beside this one.
 */

import type { ServerAuditDialog } from '../control/audit/ServerAuditDialog';
import type { Zotero } from '../control/citations/Zotero';
import type { DebugManager } from '../control/debug/DebugManager';
import type { NotesPanel } from '../control/docks/NotesPanel';
import type { Sidebar } from '../control/docks/Sidebar';
import type { SidebarFromNotebookbarPanel } from '../control/docks/SidebarFromNotebookbarPanel';
import type { SaveState } from '../control/header/SaveState';
import type { UserList } from '../control/header/UserList';
import type { JSDialogHost } from '../control/jsdialog/host/JSDialogHost';
import type { Menubar } from '../control/menubar/Menubar';
import type { MobileSearchBar } from '../control/phone/MobileSearchBar';
import type { AddressInputField } from '../control/sheets/AddressInputField';
import type { FormulaBar } from '../control/sheets/FormulaBar';
import type { SheetTabs } from '../control/sheets/tabs/SheetTabs';
import type { UIManager } from '../control/shell/UIManager';
import type { ESignature } from '../control/signing/ESignature';
import type { PaneExpander } from '../control/slides/PaneExpander';
import type { ContextToolbar } from '../control/toolbars/ContextToolbar';
import type { StatusBar } from '../control/toolbars/StatusBar';
import type { TopToolbar } from '../control/toolbars/TopToolbar';
import type { VersionHistory } from '../control/versionHistory/VersionHistory';
import { app, type Permission } from '../core/app';
import { setOptions } from '../core/Class';
import { Evented } from '../core/Evented';
import type { Handler } from '../core/Handler';
import { addTopics, joinTopics } from '../core/joinTopics';
import { _ } from '../core/translate';
import { Browser } from '../dom/Browser';
import type { Draggable } from '../dom/Draggable';
import { Point } from '../geometry/Point';
import type { Layer } from '../layer/Layer';
import { Cursor } from '../layer/marker/Cursor';
import { ProgressOverlay } from '../layer/marker/ProgressOverlay';
import type { TextInput } from '../layer/marker/TextInput';
import type { CanvasTileLayer } from '../layer/tile/CanvasTileLayer';
import type { WidgetJSON } from '../protocol/dialogs/widgets';
import type { ViewInfo } from '../protocol/session';
import type { SlideLinks } from '../slideimport/links/SlideLinks';
import type { SlideImportPane } from '../slideimport/pane/SlideImportPane';
import type { PresenterConsole } from '../slideshow/console/PresenterConsole';
import type { SlideShow } from '../slideshow/file/SlideShow';
import type { SlideShowPresenter } from '../slideshow/presenter/SlideShowPresenter';
import { Clipboard } from './clipboard/Clipboard';
import type {
	AboutDialog,
	Assistant,
	BackstageView,
	DialogHost,
	EditedText,
	Extension,
	Navigator,
	PaintedDialogs,
	Tooltip,
} from './controls';
import type { FeedbackHandler } from './dialogs/FeedbackHandler';
import type { IFrameDialog } from './dialogs/IFrameDialog';
import type { SettingsHandler } from './dialogs/SettingsHandler';
import type { WelcomeHandler } from './dialogs/WelcomeHandler';
import type { MapEvents } from './events';
import { LastSaved } from './files/LastSaved';
import { localCopy } from './files/localCopy';
import { saving } from './files/saving';
import type { Keyboard } from './handler/Keyboard';
import type { StateChangeHandler } from './handler/StateChanges';
import { DocPartChanged } from './host/DocPartChanged';
import type { HostPage } from './host/HostPage';
import { PartPreviews } from './parts/PartPreviews';
import { parts } from './parts/parts';
import { SecurityLabel } from './securityLabel/SecurityLabel';
import { androidApp } from './view/androidApp';
import { busy } from './view/busy';
import { commandStates } from './view/commandStates';
import type { EditingTogether } from './view/EditingTogether';
import { engineCommands } from './view/engineCommands';
import { focus } from './view/focus';
import { fontMark } from './view/fontMark';
import { formControls } from './view/formControls';
import { Initialization } from './view/Initialization';
import { layers } from './view/layers';
import { MouseEvents } from './view/MouseEvents';
import { permission } from './view/permission';
import { ScreenReading } from './view/ScreenReading';
import { views } from './view/views';
import { zoom } from './view/zoom';

export interface MapOptions {
	center: [x: number, y: number];
	/** The level at which the document opens, and the one that stands for 100 %. */
	zoom: number;
	minZoom: number;
	maxZoom: number;
	/** The level at which a tile covers `tileWidthTwips`. */
	defaultZoom: number;
	/** By default 15 twips for each of the page's tile pixels. */
	tileWidthTwips: number;
	tileHeightTwips: number;
	fadeAnimation: boolean;
	markerZoomAnimation: boolean;
	/** The first segment of the server's document addresses. */
	urlPrefix: string;
	/** Folder of the mouse cursor pictures. */
	cursorURL: string;
	/** The element around the map, or its id. */
	documentContainer: string | HTMLElement;
	layers?: Layer | Layer[];

	// What the page's address and the server's template say; see `src/main.ts`.
	server: string;
	doc: string;
	/** Goes with the document's address: the access token and its time to live, or the access header. */
	docParams: Record<string, string>;
	docTarget: string;
	timestamp: string;
	/** The document is a host's, and `wopiSrc` its address there, still escaped. */
	wopi: boolean;
	wopiSrc: string;
	notWopiButIframe: boolean;
	alwaysActive: string;
	debug: string;
	idleTimeoutSecs: number;
	outOfFocusTimeoutSecs: number;

	// Handlers that are on from the start.
	keyboard: boolean;
	stateChangeHandler: boolean;
	fileInserter: boolean;
	printHandler: boolean;
	settings: boolean;
	welcome: boolean;
	feedback: boolean;
	/** False has the browser's PDF viewer print, in a tab of its own. */
	print: boolean;
	/** Milliseconds from opening a document to asking for feedback. */
	feedbackTimeout: number;
}

type Corner = `${'top' | 'bottom'}${'left' | 'right'}`;

const topics = joinTopics(
	views,
	focus,
	commandStates,
	busy,
	layers,
	engineCommands,
	permission,
	zoom,
	saving,
	formControls,
	fontMark,
	parts,
	localCopy,
	androidApp,
);
type Topics = typeof topics;

/** Containers that carry a map. */
const occupied = new WeakSet<HTMLElement>();

export interface DocumentView extends Topics {}

export class DocumentView extends Evented<MapEvents> {
	/** The page's one document view. */
	static THIS: DocumentView;

	declare options: MapOptions;

	private readonly _lifetime = new AbortController();
	/** Ends when the editor is closed. */
	readonly signal = this._lifetime.signal;

	// --- the page's elements
	readonly _container: HTMLElement;
	private readonly _panes = new Map<string, HTMLElement>();
	private readonly _mapPane: HTMLElement;
	private _downloadFrame?: HTMLIFrameElement;
	private _controlContainer?: HTMLElement;
	readonly _controlCorners = new Map<Corner, HTMLElement>();

	// --- what belongs to the view
	/** From the first status message on; code that can run earlier tests for it. */
	_docLayer!: CanvasTileLayer;
	/** As `_docLayer`. */
	_textInput!: TextInput;
	/** Set right after construction. */
	uiManager!: UIManager;
	readonly _clip: Clipboard;
	readonly _progressBar: ProgressOverlay;
	readonly _debug: DebugManager;
	private readonly _handlers: Handler[] = [];
	keyboard!: Keyboard;
	stateChangeHandler!: StateChangeHandler;
	userList!: UserList;
	/** The page that frames the editor: what it allows, and what it says about the file. */
	wopi!: HostPage;
	/** The framed pages, where there are any for this user. */
	settings?: SettingsHandler;
	welcome?: WelcomeHandler;
	feedback?: FeedbackHandler;
	formulabar?: FormulaBar;
	addressInputField?: AddressInputField;
	contextToolbar?: ContextToolbar;
	notesPanel?: NotesPanel;
	menubar?: Menubar;
	topToolbar?: TopToolbar;
	statusBar?: StatusBar;
	tabsControl?: SheetTabs;
	sidebar?: Sidebar;
	/** Once it has been used. */
	assistant?: Assistant;
	sidebarFromNotebookbar?: SidebarFromNotebookbarPanel;
	navigator?: Navigator;
	mobileSearchBar?: MobileSearchBar;
	aboutDialog?: AboutDialog;
	saveState?: SaveState;
	backstageView?: BackstageView;
	tooltip?: Tooltip;
	/** Once the server has told of its findings, which not everybody may see. */
	serverAuditDialog?: ServerAuditDialog;
	/** For who has a library of sources to cite. */
	zotero?: Zotero;
	/** Where a service signs documents. */
	eSignature?: ESignature;
	/** Once a native app has told of versions. */
	_versionHistory?: VersionHistory;
	/** Only in native apps, whose start brings it along: who else edits the document, or a copy of it. */
	editingTogether!: EditingTogether;
	/** In an app that edits a copy of a remote document: calls back once the storage has all that was written. */
	_saveAndClose?(onStored: () => void): void;
	/** Dialogs and menus that the server describes. */
	jsdialog?: JSDialogHost;
	/** Has the keyboard in the document's place. */
	editedText?: EditedText;
	/** Dialogs that it paints. */
	dialog?: PaintedDialogs;
	/** Shows of slides: from a file, and drawn by the page. While one of these is on, all keys are for it. */
	slideShow?: SlideShow;
	slideShowPresenter?: SlideShowPresenter;
	/** The window beside the show, for who presents. */
	presenterConsole?: PresenterConsole;
	/** Slides that follow others, from the first one on that does. */
	slideLinks?: SlideLinks;
	/** Where slides of other presentations are picked. Phones have none. */
	slideImportPane?: SlideImportPane;
	paneExpander?: PaneExpander;
	/** By id; empty until the document's extensions are known. */
	readonly _extensions = new Map<string, Extension>();

	// --- the assistant, as the server and the host describe it (ServerConnectionService)
	isAIConfigured = false;
	aiModelName = '';
	/** A letter; "U" when nobody has rated the model. */
	aiEthicalRating = 'U';
	/** Seconds that a request may take. */
	aiRequestTimeout = 300;
	/** The user has just set it up: the server's next view settings open it. */
	_aiJustConfigured = false;

	// --- layers (layers.ts)
	readonly _layers = new Map<number, Layer>();

	/** Whether the user last went on (1) or back (-1) through the parts: the next one is fetched ahead. */
	_partsDirection: 1 | -1 = 1;
	/** The desktop app sets it to take its small picture of the document again. */
	requestTabThumbnail?: () => void;
	/** Parts that have been asked for and aren't in the document yet. */
	_insertedParts = 0;
	readonly previews = new PartPreviews(this);

	// --- zoom (zoom.ts)
	/** The current level. The active view layout writes it when it applies a zoom. */
	_zoom: number;
	_zoomAnimated = false;

	// --- people in the document (views.ts)
	/** Everybody in the document, this view included, by view id. */
	readonly _viewInfo = new Map<number, ViewInfo>();
	/** One view for each user who has an avatar, by user name. */
	readonly _viewInfoByUserName = new Map<string, ViewInfo>();

	// --- the keyboard's owner (focus.ts)
	/** The window that owns the keyboard; 0 is the document. */
	_winId = 0;
	/** The dialog host of `_winId` when that isn't the document. */
	_activeDialog?: DialogHost;
	_isSearching = false;
	readonly screenReading = new ScreenReading(this);
	/** The open framed dialog. */
	_iframeDialog?: IFrameDialog;

	// --- the mouse
	readonly mouseEvents: MouseEvents;
	/** What is dragged over the document, set by its owner. */
	dragging?: Draggable;

	// --- the document's state
	readonly initialization = new Initialization(this);
	/** The view is ready for layers. */
	_loaded = false;
	/** What the view does now; `app.file.permission` is what the user may do. */
	_permission?: Permission;
	_docLoaded = false;
	_docLoadedOnce = false;
	/** The user has modified the document at least once. */
	_everModified = false;
	/** Microseconds for each stage of the load, as the server tells them. */
	_serverLoadTimings?: Record<string, number>;
	/** The connection has failed for good; the visible area and the zoom are no longer sent. */
	_fatal = false;
	/** The kind of thing that the selection is in; the document layer replaces the record. */
	context: { appId?: string; context: string; contexts?: string[] } = { context: '' };
	/** The selected cells are whole columns or rows of the sheet. */
	wholeColumnSelected = false;
	wholeRowSelected = false;
	/** The list of all functions, on phones. */
	_functionWizardData?: WidgetJSON;
	/** Engine commands whose values feed the toolbars; their answers come as "updatetoolbarcommandvalues". */
	readonly vyxToolbarCommands: readonly string[] = ['.vyx:StyleApply', '.vyx:CharFontName'];
	readonly lastSaved = new LastSaved(this);
	readonly securityLabel: SecurityLabel;

	constructor(id: string, options: Partial<MapOptions> = {}) {
		super();
		const tileTwips = window.tileSize * 15;
		setOptions<DocumentView>(this, {
			tileWidthTwips: tileTwips,
			tileHeightTwips: tileTwips,
			cursorURL: app.QFUtil.getURL('cursors'),
			...options,
		});
		const { documentContainer } = this.options;
		if (typeof documentContainer === 'string') {
			this.options.documentContainer = document.getElementById(documentContainer) ?? documentContainer;
		}
		this._clip = new Clipboard(this);

		this._container = takeContainer(id);
		this._mapPane = this._initLayout();
		// Until the first permission arrives.
		if (window.mode.isDesktop()) document.getElementById('toolbar-wrapper')?.classList.add('readonly');
		this.mouseEvents = new MouseEvents(this);
		this._followWindowFocus();
		// The document scrolls through the canvas alone.
		const stay = () => this._container.scrollTo(0, 0);
		this._container.addEventListener('scroll', stay, { signal: this.signal });

		this._zoom = this._limitZoom(this.options.zoom);
		this._loaded = Boolean(this.options.center && this.options.zoom !== undefined);
		Cursor.imagePath = this.options.cursorURL;
		app.setCursorVisibility(true);

		// The handlers: their listeners come before those of any control.
		this.callInitHooks();
		this._addLayers(this.options.layers);

		const { signal } = this;
		app.socket = new app.definitions.Socket(this);
		this._progressBar = new ProgressOverlay(new Point(150, 25));
		this._debug = new app.definitions.DebugManager(this);

		app.events.on('updatepermission', ({ detail }) => this._onUpdatePermission(detail.perm), signal);
		this.on('doclayerinit', this._onDocLayerInit, signal);
		this.on('updatetoolbarcommandvalues', this._onToolbarCommandValues, signal);
		this.showBusy(_('Initializing...'));
		this.on('statusindicator', this._onUpdateProgress, signal);
		this.on('editorgotfocus', this._onEditorGotFocus, signal);
		this.on('changefocuswidget', this._onChangeFocusWidget, signal);
		const onSearch = ({ type }: { type: string }) => {
			this._isSearching = type === 'searchstart';
		};
		this.on('searchstart searchend', onSearch, signal);

		new DocPartChanged((message) => this.fire('postMessage', message)).listenTo(this);
		this.on('commandresult', this._onSaveResult, signal);
		this.on('viewreplaced', this._takeForUnchanged, signal);
		this.on('commandvalues', this._onLanguages, signal);
		this.securityLabel = new SecurityLabel(this);
		const states = this.stateChangeHandler;
		states.follow('.vyx:ModifiedStatus', ({ isOn }) => this._onModifiedStatus(isOn === true), signal);
		states.follow('.vyx:CharFontName', () => this._markMissingFont(), signal);
		this.on('updatetoolbarcommandvalues', () => this._markMissingFont(), signal);
		this.on('docloaded', this._onDocLoaded, signal);
		if (window.ThisIsTheAndroidApp) this._listenToAndroidApp();
		this.on('commandresult', this._onPartInserted, signal);
		this.on('statusindicator', this._forgetInsertedParts, signal);

		this.fire('postMessage', { msgId: 'App_LoadingStatus', args: { Status: 'Initialized' } });
	}

	/** Takes the connection that the page opened early; without one, the socket opens a new one. */
	loadDocument(socket?: WebSocket): void {
		app.socket.connect(socket);
		this._clip.clearSelection();
	}

	/** Makes the handler a member of the map, and switches it on when the option of its name is true. */
	addHandler(name: string, HandlerClass?: new (map: DocumentView) => Handler): this {
		if (!HandlerClass) return this;
		const handler = new HandlerClass(this);
		Object.assign(this, { [name]: handler });
		this._handlers.push(handler);
		if (this.options[name as keyof MapOptions] === true) handler.enable();
		return this;
	}

	/** Calls back at once when the map is ready for layers, else as soon as it is. */
	whenReady(callback: (event: { target: DocumentView }) => void, context: unknown = this): this {
		if (this._loaded) callback.call(context, { target: this });
		else this.on('load', () => callback.call(context, { target: this }));
		return this;
	}

	/** Closes the editor: all that is on the map goes, and nothing of it listens any more. */
	remove(): this {
		for (const handler of this._handlers) handler.disable();
		if (this._loaded) this.fire('unload');
		// What was added last may need the others.
		for (const layer of [...this._layers.values()].reverse()) this.removeLayer(layer);
		this._clip.remove();
		this._progressBar.end();
		this._lifetime.abort();
		app.socket.close();
		occupied.delete(this._container);
		this._mapPane.remove();
		this._downloadFrame?.remove();
		this._controlContainer?.remove();
		this._controlCorners.clear();
		return this;
	}

	getContainer(): HTMLElement {
		return this._container;
	}

	/** A layer's place in the map; a named one is found again with `getPane`. */
	createPane(name?: string, container: HTMLElement = this._mapPane): HTMLElement {
		const pane = document.createElement('div');
		pane.className = name ? `tarnel-pane tarnel-${name.replace('Pane', '')}-pane` : 'tarnel-pane';
		container.append(pane);
		if (name) this._panes.set(name, pane);
		return pane;
	}

	getPane(pane: string | HTMLElement): HTMLElement | undefined {
		return typeof pane === 'string' ? this._panes.get(pane) : pane;
	}

	/** The document layer's painter, which knows what part of the document the canvas shows. */
	getTileSectionMgr(): CanvasTileLayer['_painter'] | undefined {
		return this._docLayer?._painter;
	}

	/** The element over the canvas that holds carets. */
	getCursorOverlayContainer(): HTMLElement | undefined {
		return this._docLayer?._cursorOverlayDiv;
	}

	getSplitPanesContext(): ReturnType<CanvasTileLayer['getSplitPanesContext']> | undefined {
		return this._docLayer?.getSplitPanesContext();
	}

	/** Hidden; downloads are opened in it. It is made for the first one, as a frame takes a while to make. */
	get _fileDownloader(): HTMLIFrameElement {
		if (!this._downloadFrame) {
			const frame = document.createElement('iframe');
			frame.style.display = 'none';
			this._container.append(frame);
			frame.contentWindow?.addEventListener('contextmenu', (event) => event.preventDefault());
			this._downloadFrame = frame;
		}
		return this._downloadFrame;
	}

	/** Classes, panes and control corners; returns the map pane. */
	private _initLayout(): HTMLElement {
		const { classList, style } = this._container;
		classList.add('tarnel-container');
		if (window.touch.hasAnyTouchscreen()) classList.add('tarnel-touch');
		if (Browser.retina) classList.add('tarnel-retina');
		if (Browser.safari) classList.add('tarnel-safari');
		if (this.options.fadeAnimation && Browser.any3d) classList.add('tarnel-fade-anim');
		const { position } = getComputedStyle(this._container);
		if (!['absolute', 'relative', 'fixed'].includes(position)) style.position = 'absolute';

		const mapPane = this.createPane('mapPane', this._container);
		this.createPane('overlayPane', mapPane);

		this._controlContainer = document.createElement('div');
		this._controlContainer.className = 'tarnel-control-container';
		document.getElementById('document-container')?.append(this._controlContainer);
		for (const vertical of ['top', 'bottom'] as const) {
			for (const horizontal of ['left', 'right'] as const) {
				const corner = document.createElement('div');
				corner.className = `tarnel-${vertical} tarnel-${horizontal}`;
				this._controlContainer.append(corner);
				this._controlCorners.set(`${vertical}${horizontal}`, corner);
			}
		}
		return mapPane;
	}

	static {
		addTopics(DocumentView, topics);
		DocumentView.mergeOptions({
			center: [0, 0],
			docParams: {},
			zoom: 10,
			minZoom: 1,
			maxZoom: 18,
			defaultZoom: 10,
			fadeAnimation: false,
			markerZoomAnimation: true,
			urlPrefix: 'vexa',
			wopiSrc: '',
			print: true,
			feedbackTimeout: 30_000,
			docTarget: '',
			documentContainer: 'document-container',
		} satisfies Partial<MapOptions>);
	}
}

/** The element for a new map. */
function takeContainer(id: string): HTMLElement {
	const container = document.getElementById(id);
	container?.classList.remove('initialized');
	if (!container) throw new Error('Map container not found.');
	if (occupied.has(container)) throw new Error('Map container is already initialized.');
	occupied.add(container);
	return container;
}
