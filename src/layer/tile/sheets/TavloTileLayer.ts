/** The document layer of spreadsheets: the sheet that is shown, its size, and its cells. */

import { keyTakers } from '../../../app/keyTable';
import { RenderManager } from '../../../app/tiles/RenderManager';
import { TavloSplitPanesContext } from '../../../app/view/panes/TavloSplitPanesContext';
import { ViewLayoutTavlo } from '../../../app/view/ViewLayoutTavlo';
import type { CellCursorSection } from '../../../canvas/sections/cells/CellCursorSection';
import type { CellFillMarkerSection } from '../../../canvas/sections/cells/CellFillMarkerSection';
import type { CellRangeMarkerSection } from '../../../canvas/sections/cells/CellRangeMarkerSection';
import { SplitterSection } from '../../../canvas/sections/cells/SplitterSection';
import { TavloGridSection } from '../../../canvas/sections/cells/TavloGridSection';
import { pressTakers } from '../../../canvas/sections/pointer/presses';
import { app } from '../../../core/app';
import { addTopics, joinTopics } from '../../../core/joinTopics';
import type { Bounds } from '../../../geometry/Bounds';
import type { Point } from '../../../geometry/Point';
import { SimplePoint } from '../../../geometry/SimplePoint';
import { SimpleRectangle } from '../../../geometry/SimpleRectangle';
import type { DocumentView } from '../../../map/DocumentView';
import {
	type Cell,
	cellCursorCommand,
	formulaErrorCommand,
	freezeColumnsCommand,
	freezeRowsCommand,
	type ReferenceMark,
	readCell,
	type SheetGeometryReport,
	sheetGeometryCommand,
} from '../../../protocol/cells';
import type { CommandValues } from '../../../protocol/commands';
import type { CursorReport } from '../../../protocol/cursors';
import { VYXKey } from '../../../protocol/keys';
import { QFButtons, VYXModifier } from '../../../protocol/modifiers';
import type { RawRectangle } from '../../../protocol/rectangles';
import type { DocumentStatus } from '../../../protocol/session';
import { LocalCellCursor } from '../../LocalCellCursor';
import { CCellSelection } from '../../overlay/CCellSelection';
import type { CPathGroup } from '../../overlay/CPathGroup';
import type { CSelectedArea } from '../../overlay/CSelectedArea';
import { CanvasTileLayer } from '../CanvasTileLayer';
import { CStyleData } from '../CStyleData';
import type { KeyMessageType } from '../messages/inputMessages';
import { partPicks } from '../slides/partPicks';
import { CReferences } from './CReferences';
import { cellContents } from './cellContents';
import { cellCursor } from './cellCursor';
import { cellHelp } from './cellHelp';
import { cellMoves } from './cellMoves';
import { cellSelection } from './cellSelection';
import { cellKeys } from './keys';
import { outlineBars } from './outlineBars';
import { cellPresses } from './presses';
import { type Reference, references } from './references';
import { SheetSwitchViewRestore } from './SheetSwitchViewRestore';
import { sheetPlaces } from './sheetPlaces';
import { sheetStatus } from './sheetStatus';
import { splitPanes } from './splitPanes';
import { validityList } from './validityList';
import { noteWholeLines } from './wholeRows';

const topics = joinTopics(
	sheetPlaces,
	outlineBars,
	sheetStatus,
	splitPanes,
	partPicks,
	cellCursor,
	cellMoves,
	cellSelection,
	references,
	cellContents,
	cellHelp,
	validityList,
);
type Topics = typeof topics;

export interface TavloTileLayer extends Topics {}

export class TavloTileLayer extends CanvasTileLayer {
	static {
		addTopics(TavloTileLayer, topics);
	}

	_pendingPartPicks: string[] = [];
	_serverPart = '';
	readonly _sheetSwitch = new SheetSwitchViewRestore(this);
	_cellAtReturn?: Point;

	// --- Made when the layer is added.
	_cellCursorSection!: CellCursorSection;
	_fillMarker!: CellFillMarkerSection;
	_rangeMarkers!: CellRangeMarkerSection;

	/** The cells that an open formula refers to, on all sheets: as reported, as placed, and the marks of those in sight. */
	_referenceMarks: ReferenceMark[] = [];
	_referencesAll: Reference[] = [];
	_references!: CReferences;
	/** The selected ranges. */
	_cellSelections: SimpleRectangle[] = [];
	/** The cell of the cursor, and the area around the selected ones, as the server names them. */
	_cell?: Cell;
	_selectedCells?: RawRectangle;
	/** What was last told of the places of cells, by sheet. */
	readonly _geometryReports = new Map<string, SheetGeometryReport>();
	/** The sheet that the last of them was about. */
	_describedSheet = '';
	override readonly _splitPanesContext = new TavloSplitPanesContext(this);
	/** The first column and row of each sheet that scroll, as the server has said. */
	readonly _splitCells = new Map<string, Point>();
	/** The column in which a row of cells was begun that is filled by Tab: Enter goes back to it. */
	_rowBegunIn?: number | 'unknown';
	/** Whether what took the cursor where only the server knows was for a formula: that may have taken in a cell, or ended. */
	_mayBeInFormula = false;
	/** When the keyboard last went to another element of the page. */
	_focusMovedAt = 0;
	/** The user is on the way to the start of the sheet. */
	_scrollFreePaneToTopOnA1 = false;
	/** How far the sheet has a content, in print twips. */
	_usedSize = new SimplePoint(0, 0);
	/** What a drag of the marker would fill. */
	_cellAutoFillAreaPixels?: Bounds;
	/** The cell whose list of valid values is on offer. */
	_validatedCellAddress?: SimplePoint;
	/** Of the selected cells: "B3" or "B3:C5". */
	_cellAddress = '';
	/** The sheet with the cell that is being written. */
	_writtenSheet?: string;
	/** What stands in the cell of the cursor; a formula as it was typed. */
	_lastFormula?: string;
	/** The last character that changed in it: the name that is being typed ends there. */
	_newFormulaDiffIndex = 0;

	override beforeAdd(map: DocumentView): void {
		map.uiManager.initializeSpecializedUI('spreadsheet');
	}

	override onAdd(map: DocumentView): void {
		super.onAdd(map);
		const onFocus = () => {
			this._focusMovedAt = performance.now();
		};
		document.addEventListener('focusin', onFocus, { signal: this.signal });
		keyTakers.add('cells', cellKeys(this), this.signal);
		pressTakers.add('cells', cellPresses(this), this.signal);
		this._followStates(map);
		map.on('updateparts', () => this._onSheetShown(), this.signal);
		map.on('updateparts', this._hideCellHelp, this, this.signal);
		map.on('setpart', ({ selectedPart }) => this._onSheetConfirmed(selectedPart), this.signal);
		map.on('commandsent', ({ commandName }) => this._followCommand(commandName, true), this.signal);
		map.on('commandresult', ({ commandName }) => this._followCommand(commandName, false), this.signal);
		map.on('splitposchanged', () => app.activeDocument.activeLayout.updateViewData(), this.signal);
	}

	private _followStates(map: DocumentView): void {
		const { stateChangeHandler: states } = map;
		states.follow(formulaErrorCommand, ({ value }) => this._onCellFormulaError(value), this.signal);
		states.follow(freezeColumnsCommand, (status) => this._onFrozenCells('x', status), this.signal);
		states.follow(freezeRowsCommand, (status) => this._onFrozenCells('y', status), this.signal);
	}

	override _setup(canvasContainer: HTMLElement): void {
		super._setup(canvasContainer);
		app.sectionContainer.addSection(new TavloGridSection());
		app.sectionContainer.addSection(new SplitterSection(this._splitPanesContext));
		this._references = new CReferences(this._canvasOverlay!);
		this._addCellSections();
	}

	override _showPart(index: number, external?: boolean): void {
		this._sheetSwitch.save(index);
		super._showPart(index, external);
	}

	override _createLayout(): ViewLayoutTavlo {
		return new ViewLayoutTavlo();
	}

	override isTavloRTL(): boolean {
		return app.tavlo.isRTL();
	}

	/** No window is as wide as a sheet: it begins at the user's zoom, and keeps it. */
	override _applyFit(): void {
		app.activeDocument.activeLayout.applyZoom(this._getPennarDefaultZoom());
	}

	override _fitWidthZoom(): void {}

	override _updateTileTwips(): void {
		super._updateTileTwips();
		this._scaleGeometry();
		this._splitPanesContext.rescale();
	}

	override _syncTileContainerSize(): void {
		super._syncTileContainerSize();
		this._splitPanesContext.setSplitPosFromCell();
	}

	override _onZoomEnd(): void {
		this._placeOnCells();
		super._onZoomEnd();
	}

	/** On a sheet from right to left, the server has objects left of 0. */
	override _convertToTileTwips(reported: RawRectangle): RawRectangle {
		const [x, y, width, height] = reported;
		const area: RawRectangle = x < 0 && this.isTavloRTL() ? [-x - width, y, width, height] : reported;
		return this.sheetGeometry?.convertRectangleToTileTwips(area) ?? area;
	}

	override _convertToTileTwipsSheetArea(area: RawRectangle): RawRectangle {
		return this.sheetGeometry?.getTileTwipsSheetAreaFromPrint(area) ?? area;
	}

	override _getEditCursorRectangle(area: RawRectangle): RawRectangle {
		return this.sheetGeometry?.convertRectangleToTileTwipsWithoutGridSnap(area) ?? area;
	}

	/** In the text of a drawing object it goes where the object is drawn. */
	override _placeCaret(): void {
		super._placeCaret();
		const { textCursor } = app.file;
		const { reported, object } = textCursor;
		const placed = reported && RenderManager.caretInObject(reported, object);
		if (placed) textCursor.rectangle = new SimpleRectangle(...placed);
	}

	override showTextSelection(areas: readonly RawRectangle[]): void {
		super.showTextSelection(areas);
		this._noteSelectedRanges();
	}

	override _onStatusMsg(status: DocumentStatus, textMsg: string): void {
		this._takeStatus(status, textMsg);
	}

	override _onCommandValuesMsg(values: CommandValues, length?: number): void {
		if (values.commandName === sheetGeometryCommand) {
			this._onSheetGeometryMsg(values as unknown as SheetGeometryReport);
		} else if (values.commandName === cellCursorCommand.name) {
			const cell = readCell(String(values.commandValues));
			this._onCellCursorMsg({ cell, inputSequence: values.inputSequence });
		} else super._onCommandValuesMsg(values, length);
	}

	override postKeyboardEvent(type: KeyMessageType, charCode: number, keyCode: number): void {
		super.postKeyboardEvent(type, charCode, keyCode);
		if (type === 'input') this._scrollFreePaneToTopOnA1 = keyCode === (VYXKey.HOME | VYXModifier.CTRL);
		if (type === 'input' && this._map.getWinId() === 0) this._followKey(keyCode);
	}

	override _postMouseEvent(...event: Parameters<CanvasTileLayer['_postMouseEvent']>): void {
		super._postMouseEvent(...event);
		const [type, x, y, count, buttons, modifier] = event;
		const isPlain = count === 1 && buttons === QFButtons.left && !modifier;
		if (type === 'buttondown') this._followPress(isPlain ? new SimplePoint(x, y) : undefined);
	}

	/** Of the cell that was written in before the cursor went on. */
	override _onInvalidateCursorMsg(report: CursorReport): void {
		if (LocalCellCursor.takeReport(Number(report.inputSequence) || undefined))
			super._onInvalidateCursorMsg(report);
	}

	override _onCursorVisibleMsg(visible: boolean): void {
		if (visible && LocalCellCursor.isStale()) return;
		if (visible) {
			// This view may have gone on to another one already.
			this._writtenSheet ??= this._sheetId(this.getIndexFromPart(this._serverPart));
			// Shift and the space bar may have been a blank for the text.
			noteWholeLines(this._map, { columns: false, rows: false });
		} else {
			this._writtenSheet = undefined;
			// Commands end the text too, as Bold does. What is on its way is for the next.
			const { _textInput: input } = this._map;
			if (!input._isComposing && !app.socket.outbox.isTypingDue) input._emptyArea();
		}
		super._onCursorVisibleMsg(visible);
	}

	/** Cells have a border; text that is selected in one has none. */
	override _makeSelection(viewId: number): CPathGroup<CSelectedArea> {
		const isText = viewId === app.activeDocument.activeView.viewId && app.file.textCursor.visible;
		if (isText) return super._makeSelection(viewId);
		const width = new CStyleData(this._selectionsDataDiv!).getFloatPropValue('border-top-width');
		return new CCellSelection({
			...this._selectionColors(viewId),
			weight: Math.round(width * app.dpiScale),
		});
	}

	override _noteReturn(): void {
		this._cellAtReturn = this._cursorCell();
	}

	override _returnToCaret(isSinceReturn = false): boolean {
		return this._returnToCell(isSinceReturn ? this._cellAtReturn : undefined);
	}

	override _clearSelections(): void {
		super._clearSelections();
		this._showSelectedCells(undefined);
	}
}

/** For `documentLayers` in `src/main.ts`. */
export { TavloTileLayer as DocumentLayer };
