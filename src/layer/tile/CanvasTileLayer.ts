/**
 * The document layer: the one object through which the client shows and edits the open document. It builds
 * the canvas and everything that stands on it, gets every server message, and turns the user's input into
 * messages. The connection makes one, of the document's type, on the first "status:".
 *
 * This file holds its fields and its life; what it does lies in a file per topic beside it.
 */

import { RenderManager } from '../../app/tiles/RenderManager';
import { DocumentBase } from '../../app/view/DocumentBase';
import type { SplitPanesContext } from '../../app/view/panes/SplitPanesContext';
import type { ViewLayoutBase } from '../../app/view/ViewLayoutBase';
import { ViewLayoutPennar } from '../../app/view/ViewLayoutPennar';
import { CanvasSectionContainer } from '../../canvas/CanvasSectionContainer';
import { CSections } from '../../canvas/CSections';
import { CanvasOverlay } from '../../canvas/sections/CanvasOverlay';
import type { InPlaceCellCursorSection } from '../../canvas/sections/cells/InPlaceCellCursorSection';
import { CompareChangesLabelSection } from '../../canvas/sections/pages/CompareChangesLabelSection';
import { MouseControl } from '../../canvas/sections/pointer/MouseControl';
import { ScrollSection } from '../../canvas/sections/scrolling/ScrollSection';
import { ZoomControl } from '../../canvas/sections/scrolling/ZoomControl';
import { TilesSection } from '../../canvas/sections/tiles/TilesSection';
import type { DocumentRepair } from '../../control/repair/DocumentRepair';
import type { PartsPreview } from '../../control/slides/PartsPreview';
import { app, type Permission, type TextCursor } from '../../core/app';
import { addTopics, joinTopics } from '../../core/joinTopics';
import { _ } from '../../core/translate';
import { DomUtil } from '../../dom/DomUtil';
import { DPIChangeListener } from '../../dom/DPIChangeListener';
import type { SimplePoint } from '../../geometry/SimplePoint';
import type { SimpleRectangle } from '../../geometry/SimpleRectangle';
import type { SheetGeometry } from '../../geometry/sheet/SheetGeometry';
import type { DocumentView } from '../../map/DocumentView';
import type { Preview } from '../../map/parts/PartPreviews';
import { setClientPart } from '../../protocol/parts';
import type { RawRectangle } from '../../protocol/rectangles';
import type { DocumentStatus, DocumentType } from '../../protocol/session';
import { Layer, type LayerOptions } from '../Layer';
import type { Cursor } from '../marker/Cursor';
import { TextSelections } from '../TextSelections';
import { caretInSight } from './carets/caretInSight';
import { showLinksUnderCaret } from './carets/linkUnderCaret';
import { localMoves } from './carets/localMoves';
import { otherViews } from './carets/otherViews';
import { textCursor } from './carets/textCursor';
import { textSelection } from './carets/textSelection';
import { commands } from './messages/commands';
import { dispatch } from './messages/dispatch';
import { inputMessages } from './messages/inputMessages';
import { notices } from './messages/notices';
import { pageLinks } from './messages/pageLinks';
import { shownPart } from './messages/shownPart';
import { tileInvalidations } from './messages/tileInvalidations';
import { colorPalettes } from './notices/colorPalettes';
import { documentNotices } from './notices/documentNotices';
import { droppedFiles } from './notices/droppedFiles';
import { linkedFiles } from './notices/linkedFiles';
import { searchResults } from './search/searchResults';
import { cellsInPlace } from './sheets/cellsInPlace';
import type { TavloTileLayer } from './sheets/TavloTileLayer';
import { containerSize } from './size/containerSize';
import { defaultTileWidth, zoom } from './size/zoom';
import type { SlidraTileLayer } from './slides/SlidraTileLayer';
import { TileSectionManager } from './TileSectionManager';
import './CanvasTileLayer.css';

/** The tiles of a page in the background give their graphics memory back after this time, in ms. */
const BLUR_TIMEOUT = 500;

export interface DocumentLayerOptions extends LayerOptions {
	docType: DocumentType;
	/** This view's id. */
	viewId: number;
	documentWidthTwips?: number;
	/** The first zoom leaves room for them. */
	partHasComments?: boolean;
	/** Twips that the width of a tile covers at the default zoom. */
	tileWidthTwips?: number;
}

const topics = joinTopics(
	dispatch,
	commands,
	notices,
	documentNotices,
	linkedFiles,
	droppedFiles,
	colorPalettes,
	searchResults,
	inputMessages,
	pageLinks,
	tileInvalidations,
	shownPart,
	zoom,
	containerSize,
	textCursor,
	localMoves,
	caretInSight,
	textSelection,
	otherViews,
	cellsInPlace,
);
type Topics = typeof topics;

export interface CanvasTileLayer extends Topics {}

export abstract class CanvasTileLayer extends Layer {
	declare options: DocumentLayerOptions & { tileWidthTwips: number };
	declare _map: DocumentView;

	readonly _docType: DocumentType;

	// --- The session. The first four start anew with each connection.
	/** This view's id. */
	_viewId?: number;
	/** The last status message. No tile is asked for while it is empty. */
	_documentInfo = '';
	/** The last status message as a record, for spreadsheets. */
	_lastStatusJSON?: DocumentStatus;
	/** The server has said whose rendering this view shares. No tile is asked for before. */
	_canonicalIdInitialized = false;
	/** The last "clientzoom" that the server is known to have. */
	_clientZoom = '';
	_selectedPart = 0;
	_parts = 1;

	// --- Elements and companions, made when the layer is added.
	_container?: HTMLElement;
	_canvasContainer?: HTMLElement;
	_canvas?: HTMLCanvasElement;
	/** Never seen: its style gives the selection's colours to what draws on the canvas. */
	_selectionsDataDiv?: HTMLElement;
	/** Lies over the canvas and holds the caret. */
	_cursorOverlayDiv?: HTMLElement;
	_painter?: TileSectionManager;
	/** Only a sheet has one. */
	readonly _splitPanesContext?: SplitPanesContext;
	/** Only presentations and drawings have one. */
	readonly _preview?: PartsPreview;
	_canvasOverlay?: CanvasOverlay;

	// --- Zoom and size.
	/** The zoom level that the tiles are made for. */
	_tileZoom?: number;
	/** A fit has chosen the zoom; from then on it is the user's. */
	_firstFitDone = false;
	/** The level that the last fit chose. */
	_fittedZoom?: number;
	readonly _pixelRatioListener = new DPIChangeListener(() => this._onPixelRatioChange());
	onDocumentBlurTimeout?: number;

	// --- Messages.
	_toolbarCommandValues = new Map<string, unknown>();
	/** Once somebody has asked for the steps in which the document was changed. */
	_docRepair?: DocumentRepair;
	/** Toolbar commands whose values have been asked for and are not here yet. */
	_pendingToolbarCommandValues = new Set<string>();
	/** The offer to read the files that the document links to has been made. */
	_linkedFilesOffered = false;
	/** The phrase that was found last, while it is marked. */
	_searchTerm?: string;
	/** The pointer that the server wants over the document, as a CSS cursor. */
	_coreMousePointer = '';

	// --- The caret.
	_cursorMarker?: Cursor;
	/** The first and the last letters of the selected text, as the server has named them. */
	_selectionStart?: RawRectangle;
	_selectionEnd?: RawRectangle;
	/** The mouse selects text within a cell: the sheet stays where it is. */
	_mousePressedDuringCellEdit = false;
	/** Until then (page clock, ms) a caret report scrolls to the caret even if it did not move. */
	_followCursorJumpUntil = 0;
	/** The number of the last message about the mouse: what answers it needs no search for the caret. */
	_lastMouseInput = 0;
	/** The newest input that a caret report has answered, and whether that was the pointer's. */
	_answeredInput = 0;
	_isCaretByPointer = false;
	/** Where people found it who came back to a page without a connection. */
	_caretAtReturn?: TextCursor;

	// --- Cells, in sheets and in tables
	/** Around the selected ones, in twips; none while there is only the cell cursor. */
	_cellSelectionArea?: SimpleRectangle;
	_inPlaceCellCursorSection?: InPlaceCellCursorSection;
	sheetGeometry?: SheetGeometry;
	/** A sheet isn't shown before. */
	_gotFirstCellCursor = false;

	/** The view that edited last; -1 while nobody has. */
	_editorId = -1;

	static {
		addTopics(CanvasTileLayer, topics);
	}

	constructor(options: DocumentLayerOptions) {
		super({ tileWidthTwips: defaultTileWidth(), ...options } as LayerOptions);
		this._docType = options.docType;
		app.file.textCursor.reported = undefined;
		if (!this.isPennar()) app.setCursorVisibility(false);
		app.setFollowingUser(options.viewId);
		RenderManager.initialize(options.docType);
	}

	/** How the document is shown at first. */
	_createLayout(): ViewLayoutBase {
		return new ViewLayoutPennar();
	}

	/** "status:" and "statusupdate:". */
	abstract _onStatusMsg(status: DocumentStatus, textMsg: string): void;

	override onAdd(map: DocumentView): void {
		this._initContainer();
		TextSelections.initiate();

		const { signal } = this;
		map.on('zoomend', this._onZoomEnd, this, signal);
		map.on('error', this._mapOnError, this, signal);
		map.on('updateparts', this._updateOtherViewMarks, this, signal);
		showLinksUnderCaret(map, signal);
		const onPermission = ({ detail }: CustomEvent<{ perm: Permission }>) => {
			if (detail.perm !== 'edit') this._clearSelections();
			RenderManager.update();
		};
		app.events.on('updatepermission', onPermission, signal);

		map.setPermission(map._shouldStartReadOnly() ? 'readonly' : app.file.permission);
		map.fire('statusindicator', { statusType: 'vexaloaded' });
		map.sendInitVYXCommands();
		this.setInitialZoom();
		map.on('darkmodechanged', () => app.activeDocument.refreshSelectionColors(), signal);
		map.on('sizeincreased', () => RenderManager.update(), signal);
	}

	override onRemove(map: DocumentView): void {
		this._pixelRatioListener.stop();
		app.timerRegistry.clearTimeout(this.onDocumentBlurTimeout);
		this._container?.remove();
		this._container = undefined;
		this._tileZoom = undefined;
		app.activeDocument.activeView?.clearTextSelection();
		if (this._cursorMarker?.isDomAttached()) this._cursorMarker.remove();
		TextSelections.dispose();
		RenderManager.dispose();
		app.activeDocument.activeLayout.dispose();
		app.sectionContainer.removeAllSections();
		this._canvasContainer?.remove();
		this._canvasContainer = undefined;
		// As before the first status: the next one opens a document.
		map._docLayer = undefined as never;
	}

	_initContainer(): void {
		if (this._container) return;
		this._container = DomUtil.create('div', 'tarnel-layer', this.getPane());
		const place = document.getElementById('document-container') ?? undefined;
		this._canvasContainer = DomUtil.create('div', 'tarnel-canvas-container', place);
		this._canvasContainer.id = 'canvas-container';
		this._setup(this._canvasContainer);
	}

	/** The canvas and its standing sections, in the order in which they need each other. */
	_setup(canvasContainer: HTMLElement): void {
		this._canvas = DomUtil.createWithId('canvas', 'document-canvas', canvasContainer);
		// The section container shows it after its first layout.
		this._canvas.style.visibility = 'hidden';
		this._canvas.role = 'img';
		this._canvas.ariaLabel = _('Online Editor');
		this._selectionsDataDiv = DomUtil.create('div', 'selections-data', canvasContainer);
		this._cursorOverlayDiv = DomUtil.create('div', 'cursor-overlay', canvasContainer);

		app.sectionContainer = new CanvasSectionContainer(this._canvas, this.isTavlo());
		app.activeDocument = new DocumentBase(this._createLayout());
		this._painter = new TileSectionManager();

		const sections = app.sectionContainer;
		sections.addSection(new TilesSection());
		sections.setDocumentAnchorSection(CSections.Tiles.name);
		RenderManager.matchVectorSections();
		if (this.isPennar()) sections.addSection(new CompareChangesLabelSection());
		app.activeDocument.mouseControl = new MouseControl();
		sections.addSection(app.activeDocument.mouseControl);
		this._canvasOverlay = new CanvasOverlay(this._map, sections.getContext());
		sections.addSection(this._canvasOverlay);
		sections.addSection(new ScrollSection(() => this.isTavloRTL()));
		sections.addSection(new ZoomControl());

		const { signal } = this;
		this._map.on('zoomend', this._painter.update, this._painter, signal);
		this._map.on('messagesdone', () => RenderManager.sendProcessedResponse(), signal);
		window.addEventListener('blur', this._onDocumentBlur, { signal });
		window.addEventListener('focus', this._onDocumentFocus, { signal });
		this._pixelRatioListener.start();
		this._syncTileContainerSize();
	}

	_onDocumentBlur = (): void => {
		app.timerRegistry.clearTimeout(this.onDocumentBlurTimeout);
		this.onDocumentBlurTimeout = app.timerRegistry.setTimeout(
			'documentblur',
			() => {
				this.onDocumentBlurTimeout = undefined;
				// A show in another window, or led from there, needs all slides.
				if (this._map.slideShowPresenter?._checkAlreadyPresenting()) return;
				RenderManager.clearPreFetch();
				RenderManager.pruneTiles();
				RenderManager.reclaimGraphicsMemory();
			},
			BLUR_TIMEOUT,
		);
	};

	_onDocumentFocus = (): void => {
		if (this.onDocumentBlurTimeout === undefined) {
			RenderManager.resetPreFetching(false);
			return;
		}
		app.timerRegistry.clearTimeout(this.onDocumentBlurTimeout);
		this.onDocumentBlurTimeout = undefined;
	};

	// --- Document type

	isPennar(): boolean {
		return this._docType === 'text';
	}
	isTavlo(): this is TavloTileLayer {
		return this._docType === 'spreadsheet';
	}
	isSlidra(): this is SlidraTileLayer {
		return this._docType === 'presentation';
	}
	isSketo(): this is SlidraTileLayer {
		return this._docType === 'drawing';
	}
	/** Right-to-left sheets are drawn mirrored. */
	isTavloRTL(): boolean {
		return false;
	}

	// --- Parts: sheets, slides or pages. Tiles and messages name one by its identifier, which is a text.

	getSelectedPart(): string {
		return this.getPartFromIndex(this._selectedPart);
	}

	/** Empty for what isn't an index. */
	getPartFromIndex(index: number): string {
		return index >= 0 ? String(index) : '';
	}

	getIndexFromPart(part: string): number {
		const index = Number.parseInt(part, 10);
		return Number.isNaN(index) ? -1 : index;
	}

	/** The size of a part in twips. */
	getPartDimensions(_index: number): SimplePoint {
		return app.activeDocument.fileSize;
	}

	// --- From where the server says that something lies, to where the tiles show it. Only in sheets that differs.

	_convertToTileTwips(area: RawRectangle): RawRectangle {
		return area;
	}
	/** Whole cells. */
	_convertToTileTwipsSheetArea(area: RawRectangle): RawRectangle {
		return area;
	}
	/** Carets are as high as their letters, whatever they stand on. */
	_getEditCursorRectangle(area: RawRectangle): RawRectangle {
		return area;
	}

	/** Asks the server to show a part to this view. */
	_requestPart(part: string): void {
		app.socket.sendMessage(setClientPart.write({ part }));
	}

	/** "setpart:". A text has one part. */
	_onSetPartMsg(_part: string): void {}

	// --- A new connection: the server needs every piece of view state again.

	_resetClientVisArea(): void {
		this._clientZoom = '';
		app.activeDocument.activeLayout.resetClientVisibleArea();
	}
	_resetCanonicalIdStatus(): void {
		this._canonicalIdInitialized = false;
	}
	_resetViewId(): void {
		this._viewId = undefined;
	}
	_resetDocumentInfo(): void {
		this._documentInfo = '';
	}

	// --- What only some document types have

	/** Sheets grow with what is written into them. */
	extendDocumentSizeToInclude(_point: SimplePoint): void {}
	/** Cells are being chosen for a formula. */
	isPickingFormulaReference(): boolean {
		return false;
	}

	// Small pictures of slides and pages.
	isPreviewNeeded(_preview: Preview): boolean {
		return false;
	}
	_onPartInvalidated(_part: string, _mode: number, _area: SimpleRectangle): void {}
	_invalidateAllPreviews(): void {}

	/** The panes of a split sheet. */
	getSplitPanesContext(): SplitPanesContext | undefined {
		return this._splitPanesContext;
	}
}
