/**
 * Keeps the cells of spreadsheets that the client draws itself, in blocks. It asks for those that the view names, takes
 * their changes, and gives them their places at the zoom of the view.
 */

import type { CanvasSectionObject } from '../../../canvas/CanvasSectionObject';
import { app } from '../../../core/app';
import { Bounds } from '../../../geometry/Bounds';
import { Point } from '../../../geometry/Point';
import type { SimpleRectangle } from '../../../geometry/SimpleRectangle';
import type { CursorReport } from '../../../protocol/cursors';
import { excerpt, MessageError } from '../../../protocol/forms';
import type { RawRectangle } from '../../../protocol/rectangles';
import {
	MOST_BLOCKS,
	type VectorPrimitives,
	type VectorPrimitivesDelta,
	vectorPrimitivesRequest,
} from '../../../protocol/vectors/pages';
import type {
	BlockPart,
	SheetBlockUpdate,
	SheetContent,
	SheetPrimitives,
	SheetPrimitivesDelta,
	SheetTextEdit,
} from '../../../protocol/vectors/sheets';
import {
	type PlacedBlock,
	type SheetBlock,
	type SheetVectorData,
	tavloApplyTextStyles,
	tavloBlockKey,
	tavloUpdatedBlock,
} from '../../../vector/sheets/blocks';
import {
	type ObjectPlacement,
	tavloMessageHasPositions,
	tavloMessageInPrintTwips,
	tavloPlacedCaret,
} from '../../../vector/sheets/objectMessages';
import type { ObjectPlacing } from '../../../vector/sheets/objectPlacing';
import type { VectorPrimitiveRenderer } from '../../../vector/VectorPrimitiveRenderer';
import { RenderManager } from '../../tiles/RenderManager';
import { drawsScenes } from '../scenes/loading';
import { vectorChanges } from '../VectorChangeListeners';
import type { VectorPartData } from '../VectorPartData';
import { VectorPartManagerBase } from '../VectorPartManagerBase';
import { CellTyping } from './CellTyping';
import { PlacedBlocks } from './PlacedBlocks';
import { TavloObjectView } from './TavloObjectView';

/** Blocks out of sight that are kept: people scroll to and fro. */
const KEPT_BLOCKS = 24;
/** Requests that may be out at once: who scrolls fast passes far more blocks than can be seen. */
const MOST_REQUESTS = 2;

type BlockIndex = readonly [blockRow: number, blockColumn: number];

export class TavloVectorManager extends VectorPartManagerBase {
	private readonly _textStyles = new Map<string, object>();
	/** By the ids of their sheets. */
	private readonly _sheets = new Map<string, SheetVectorData>();
	private readonly _epochs = new Map<string, number>();
	private readonly _placedBlocks = new PlacedBlocks();
	/** Blocks that may be out of date, by sheet. They are shown until others come. */
	private readonly _staleBlocks = new Map<string, Set<string>>();
	/** Blocks that the server hasn't given: they aren't asked for again until something has changed. */
	private readonly _missing = new Map<string, Set<string>>();
	private _lastPartIds: readonly string[] = [];
	private _geometryVersion = 0;
	/** Also of the browser's own fonts. */
	private _fontLoads = 0;
	private readonly _reclaimListeners = new Set<() => void>();
	private readonly _typing = new CellTyping(this);
	/** By the ids of their sheets, with all that they were placed for. */
	private readonly _objectViews = new Map<string, { view: TavloObjectView; placedFor: unknown[] }>();

	constructor(protected readonly _makeSection: (manager: TavloVectorManager) => CanvasSectionObject) {
		super();
	}

	kind(): 'sheet' {
		return 'sheet';
	}

	override initialize(): void {
		super.initialize();
		const { signal } = this._lifetime;
		const onGeometry = () => {
			this._geometryVersion++;
		};
		app.map.on('sheetgeometrychanged', onGeometry, signal);
		const onFonts = () => {
			this._fontLoads++;
		};
		document.fonts.addEventListener('loadingdone', onFonts, { signal });
		app.map.on('updateparts', () => this.partIdsChanged(), signal);
	}

	get renderer(): VectorPrimitiveRenderer {
		return this._renderer;
	}

	/** Changes whenever a picture or a font arrives. */
	resourceVersion(): number {
		return this.resources.version + this._fontLoads;
	}

	onReclaimGraphicsMemory(listener: () => void): void {
		this._reclaimListeners.add(listener);
	}

	offReclaimGraphicsMemory(listener: () => void): void {
		this._reclaimListeners.delete(listener);
	}

	// --- What the view draws

	getSheet(part: number): SheetVectorData | undefined {
		return this._sheets.get(this._idOf(part));
	}

	/** Nothing while the places of its cells aren't known. */
	placedBlock(sheet: SheetVectorData, block: SheetBlock): PlacedBlock | undefined {
		const { sheetGeometry: geometry } = app.map._docLayer;
		if (geometry?.getPart() !== sheet.part) return undefined;
		try {
			const shown = { ...sheet, textEdits: this.textEditsOf(sheet) };
			return this._placedBlocks.get(shown, block, {
				geometry,
				geometryVersion: this._geometryVersion,
				pixel: app.tile.size.x / RenderManager.tileSize,
				mirrored: app.tavlo.isRTL(),
			});
		} catch (failure) {
			app.console.error(`Block ${block.blockRow}:${block.blockColumn} has no places for its cells:`, failure);
			// It shows nothing until another one comes.
			this._dropBlock(sheet, tavloBlockKey(block.blockRow, block.blockColumn));
			this._noteMissing(sheet.id, tavloBlockKey(block.blockRow, block.blockColumn));
			return undefined;
		}
	}

	textEditsOf({ id, textEdits }: SheetVectorData): readonly SheetTextEdit[] {
		return this._typing.editsOf(id, textEdits);
	}

	/** The drawing objects, in twips of the tiles. */
	objectsOf(part: number): VectorPartData | undefined {
		return this._objectViewOf(part)?.data;
	}

	/** From print twips of the sheet to the tiles. */
	objectPlacingOf(part: number, objectId: number): ObjectPlacing | undefined {
		return this._objectViewOf(part)?.placingOf(objectId);
	}

	/** The caret in the text of an object; nothing for others. */
	caretInObject([x, y, width, height]: RawRectangle, objectId: number): RawRectangle | undefined {
		const { _selectedPart: part } = app.map._docLayer;
		if (!this.objectPlacingOf(part, objectId)) return undefined;
		const caret = new Bounds(new Point(x, y), new Point(x + width, y + height));
		const { min, max } = tavloPlacedCaret(caret, objectId, (id) => this.objectPlacingOf(part, id));
		return [min.x, min.y, max.x - min.x, max.y - min.y];
	}

	/** Places on the tiles go out as the engine measures them. */
	asEngineHears(message: string): string {
		if (!tavloMessageHasPositions(message)) return message;
		const placement = this._objectPlacement();
		return placement ? tavloMessageInPrintTwips(message, placement) : message;
	}

	private _objectPlacement(): ObjectPlacement | undefined {
		const { _selectedPart: part, sheetGeometry: geometry } = app.map._docLayer;
		const view = this._objectViewOf(part);
		if (!view || !geometry) return undefined;
		const { objects } = view.data;
		const outermostOf = (id: number) => {
			let outermost = id;
			const met = new Set<number>();
			for (
				let parent = objects.get(id)?.parent;
				parent && !met.has(parent);
				parent = objects.get(parent)?.parent
			) {
				met.add(parent);
				outermost = parent;
			}
			return outermost;
		};
		const groups = new Set(Array.from(objects.values(), ({ parent }) => parent));
		return {
			placingOf: (id) => view.placingOf(id),
			placingAt: (id, corner) => view.placingAt(id, corner, geometry, app.tavlo.isRTL()),
			outermostOf,
			// Changes name the objects that draw, and not the groups around them.
			membersOf(id) {
				const group = outermostOf(id);
				if (group === id) return [id];
				return [...objects.keys()].filter((member) => !groups.has(member) && outermostOf(member) === group);
			},
		};
	}

	override requestPart(index: number): VectorPartData | undefined {
		return this.objectsOf(index);
	}

	private _objectViewOf(part: number): TavloObjectView | undefined {
		const sheet = this.getSheet(part);
		const { sheetGeometry: geometry } = app.map._docLayer;
		if (!sheet || geometry?.getPart() !== part) return undefined;
		let known = this._objectViews.get(sheet.id);
		if (!known) {
			known = { view: new TavloObjectView(sheet.id), placedFor: [] };
			this._objectViews.set(sheet.id, known);
		}
		const isRtl = app.tavlo.isRTL();
		const placedFor = [sheet.objects, sheet.drawOrder, this._geometryVersion, app.tile.size.x, isRtl];
		if (placedFor.some((value, i) => value !== known.placedFor[i])) {
			known.view.update(sheet, geometry, isRtl);
			known.placedFor = placedFor;
			this._localObjects.layAgain(sheet.id, known.view.data);
		}
		return known.view;
	}

	protected override _heldKeyOf(pageId: string): string {
		return pageId;
	}

	protected override _heldPart(id: string): VectorPartData | undefined {
		return this._objectViews.get(id)?.view.data;
	}

	/** While it is dragged, the selection draws it at its new place. */
	isDrawnElsewhere(objectId: number): boolean {
		return this._drawnElsewhere.has(objectId);
	}

	// --- What is typed shows before the server has answered

	override inputSent(message: string | Blob): void {
		this._typing.inputSent(message);
	}

	override inputDropped(): void {
		this._typing.inputDropped();
		this._localObjects.forgetAdded();
	}

	inputAnswered(inputSequence: number): void {
		this._typing.inputAnswered(inputSequence);
	}

	override keepPredictedCaret({ inputSequence = 0 }: CursorReport): boolean {
		this._typing.inputAnswered(Number(inputSequence));
		return this._typing.isAhead;
	}

	override hasOpenedText(): boolean {
		return this._typing.isWriting;
	}

	override canPredictAtCaret(): boolean {
		return this._typing.canType;
	}

	heldSheets(): Iterable<SheetVectorData> {
		return this._sheets.values();
	}

	sheetById(id: string): SheetVectorData | undefined {
		return this._sheets.get(id);
	}

	/** Whether the block holds all that the server has told of it. */
	isBlockCurrent(id: string, key: string): boolean {
		return !this._staleBlocks.get(id)?.has(key);
	}

	// --- Asking for blocks

	/**
	 * `blocks` are in the order in which the view wants them, and `view` says how many of them a pane shows: these are asked
	 * for first, and the others when they are there, those ahead of the view first.
	 */
	requestBlocks(
		part: number,
		blocks: readonly BlockIndex[],
		[across, down]: readonly [dx: number, dy: number],
		{ rows, columns }: { rows: number; columns: number },
	): void {
		const id = this._idOf(part);
		if (!id || !blocks.length) return;
		const out = this._requests
			.requests()
			.filter(({ keys }) => [...keys].some((key) => key.startsWith(`${id}/`)));
		if (out.length >= MOST_REQUESTS) return;
		const sheet = this._sheets.get(id);
		const [stale, missing] = [this._staleBlocks.get(id), this._missing.get(id)];
		const isWanted = (key: string) =>
			(!sheet?.blocks.has(key) || stale?.has(key)) &&
			!missing?.has(key) &&
			!this._requests.isOut(`${id}/${key}`);
		const [[middleRow, middleColumn]] = blocks;
		const inView = rows * columns;
		const isAhead = ([row, column]: BlockIndex) =>
			(down !== 0 && Math.sign(row - middleRow) === down) ||
			(across !== 0 && Math.sign(column - middleColumn) === across);
		const later = blocks.slice(inView);
		const inOrder = [
			...blocks.slice(0, inView),
			...later.filter(isAhead),
			...later.filter((block) => !isAhead(block)),
		];
		const wanted = [...new Set(inOrder.map(([row, column]) => tavloBlockKey(row, column)))].filter(isWanted);
		if (!wanted.length) return;
		const keys = wanted.slice(0, Math.min(inView, MOST_BLOCKS));
		const held = sheet && { since: sheet.version, epoch: this._epochs.get(id) };
		this._requests.requestKeys(
			keys.map((key) => `${id}/${key}`),
			undefined,
			(requestId) =>
				app.socket.sendMessage(
					vectorPrimitivesRequest({
						partId: id,
						mode: 0,
						requestId,
						blocks: keys,
						...held,
						drawsScenes: drawsScenes(),
					}),
				),
		);
	}

	/** The view needs only these, and some more may stay. */
	evict(part: number, keep: ReadonlySet<string>): void {
		const sheet = this.getSheet(part);
		if (!sheet) return;
		for (const key of sheet.blocks.keys()) {
			if (sheet.blocks.size <= keep.size + KEPT_BLOCKS) return;
			if (!keep.has(key)) this._dropBlock(sheet, key);
		}
	}

	private _dropBlock({ id, blocks }: SheetVectorData, key: string): void {
		blocks.delete(key);
		this._placedBlocks.forget(id, key);
		this._staleBlocks.get(id)?.delete(key);
	}

	markPartStale(part: number): void {
		const sheet = this.getSheet(part);
		if (sheet) this._markStale(sheet);
		app.sectionContainer?.requestReDraw();
	}

	private _markStale({ id, blocks }: SheetVectorData): void {
		this._staleBlocks.set(id, new Set(blocks.keys()));
		this._missing.delete(id);
	}

	// --- The server's answers

	/** Those about sheets have a form of their own. */
	override handleVectorPrimitivesResponse(answer: VectorPrimitives): void {
		this._takeBlocks(answer as unknown as SheetPrimitives);
	}

	override handleVectorPrimitivesDelta(change: VectorPrimitivesDelta): void {
		this._takeChange(change as unknown as SheetPrimitivesDelta);
	}

	private _takeBlocks(answer: SheetPrimitives): void {
		const { partId, requestId, epoch, version, blockRows, blockColumns, blocks = [], inputSequence } = answer;
		const asked = requestId === undefined ? undefined : this._requests.takeRequest(requestId);
		if (!partId || !(version >= 0 && blockRows > 0 && blockColumns > 0) || !Array.isArray(blocks)) {
			throw new MessageError(`Unusable cells of a sheet: ${excerpt(JSON.stringify(answer))}`);
		}
		const id = String(partId);
		const sheet = this._sheetFor(id, answer);
		if (this._epochs.get(id) !== epoch) {
			// The server has begun anew, and counts its changes from the start.
			for (const block of sheet.blocks.values()) block.current = version;
			this._markStale(sheet);
			sheet.shifts = [];
		}
		this._epochs.set(id, epoch);
		this._takeContent(sheet, answer);
		const given = new Set<string>();
		for (const update of blocks) {
			const block = this._updated(undefined, update, version);
			if (!block) continue;
			const key = tavloBlockKey(block.blockRow, block.blockColumn);
			given.add(key);
			// The newest last: the oldest are the first to go.
			sheet.blocks.delete(key);
			sheet.blocks.set(key, block);
			this._staleBlocks.get(id)?.delete(key);
		}
		for (const name of asked?.keys ?? []) {
			const key = name.slice(id.length + 1);
			if (given.has(key)) continue;
			this._noteMissing(id, key);
		}
		sheet.version = version;
		this._typing.sheetAnswered(id, inputSequence, answer.caret);
		vectorChanges.fire(undefined, inputSequence);
		this.setVisualsReady();
	}

	private _noteMissing(id: string, key: string): void {
		this._missing.set(id, (this._missing.get(id) ?? new Set()).add(key));
	}

	private _sheetFor(id: string, { blockRows, blockColumns, version }: SheetPrimitives): SheetVectorData {
		let sheet = this._sheets.get(id);
		if (sheet?.blockRows !== blockRows || sheet.blockColumns !== blockColumns) {
			sheet = {
				id,
				part: this._partOf(id),
				...{ version, blockRows, blockColumns },
				...{
					blocks: new Map(),
					objectBlocks: [],
					drawOrder: [],
					objects: new Map(),
					textEdits: [],
					shifts: [],
				},
			};
			this._sheets.set(id, sheet);
		}
		return sheet;
	}

	private _takeChange(change: SheetPrimitivesDelta): void {
		const { partId, epoch, since, version, blocks = [], shifts = [], inputSequence } = change;
		const sheet = this._sheets.get(String(partId));
		if (!sheet) return;
		const isSameServer = this._epochs.get(sheet.id) === epoch;
		if (isSameServer && version < sheet.version) return;
		if (!isSameServer || since !== sheet.version || !Array.isArray(blocks)) {
			// Something between was missed.
			this.markPartStale(sheet.part);
			return;
		}
		this._takeContent(sheet, change);
		const stale = this._staleBlocks.get(sheet.id);
		for (const update of blocks) {
			const key = tavloBlockKey(update?.blockRow, update?.blockColumn);
			const held = sheet.blocks.get(key);
			if (!held || stale?.has(key)) continue;
			const block = this._updated(held, update, version);
			if (block) sheet.blocks.set(key, block);
			else this._staleBlocks.set(sheet.id, new Set(stale).add(key));
		}
		// Cells stand elsewhere: until new blocks come, the old ones are drawn where their cells are now.
		if (shifts.length) this._markStale(sheet);
		for (const [key, block] of sheet.blocks) {
			if (!this._staleBlocks.get(sheet.id)?.has(key)) block.current = version;
		}
		sheet.version = version;
		if (shifts.length) this._typing.cellsMoved(sheet.id, shifts);
		this._typing.sheetAnswered(sheet.id, inputSequence, change.caret);
		// All of them come at once: each is a new record, also where it looks the same.
		vectorChanges.fire(Object.keys(change.objects ?? {}).map(Number), inputSequence);
	}

	/** All but its blocks. */
	private _takeContent(sheet: SheetVectorData, content: SheetContent): void {
		const { textStyles = {}, textEdits, drawOrder, objects, objectBlocks, shifts = [], plainText } = content;
		for (const [key, style] of Object.entries(textStyles)) this._textStyles.set(key, style);
		if (textEdits) {
			sheet.textEdits = textEdits;
			this.resources.request(textEdits.map(({ primitives }, id) => ({ id, primitives })));
		}
		if (plainText) sheet.plainText = plainText;
		if (drawOrder) sheet.drawOrder = drawOrder;
		if (objectBlocks) sheet.objectBlocks = objectBlocks;
		if (objects) {
			const entries = Object.entries(objects).map(([id, object]) => [Number(id), object] as const);
			sheet.objects = new Map(entries);
			this.resources.request(entries.map(([id, object]) => ({ id, primitives: object?.primitives })));
		}
		const news = shifts.filter(({ version }) => version > (sheet.shifts.at(-1)?.version ?? 0));
		if (news.length) sheet.shifts = [...sheet.shifts, ...news];
	}

	/** One that is malformed costs only itself. */
	private _updated(
		held: SheetBlock | undefined,
		update: SheetBlockUpdate,
		version: number,
	): SheetBlock | undefined {
		try {
			const parts: BlockPart[] = [...update.rows, ...(update.borders ? [update.borders] : [])];
			for (const { content } of parts) {
				const lists = Object.values(content.layers ?? {});
				for (const list of lists) tavloApplyTextStyles(list, this._textStyles);
				this.resources.request(lists.map((primitives, id) => ({ id, primitives })));
			}
			if (!update.bounds || !(update.startRow >= 0 && update.startColumn >= 0))
				throw new Error('It has no place.');
			return tavloUpdatedBlock(held, update, version);
		} catch (failure) {
			app.console.error(`Unusable block of cells: ${excerpt(JSON.stringify(update))}`, failure);
			return undefined;
		}
	}

	// --- Sheets come, go, and stand elsewhere

	partIdsChanged(): void {
		const ids = app.tavlo.partIds ?? [];
		if (ids.length === this._lastPartIds.length && ids.every((id, i) => id === this._lastPartIds[i])) return;
		// Most people begin at the top. The view asks for more as soon as it knows where the cells lie.
		const isFirst = !this._lastPartIds.length;
		if (isFirst)
			this.requestBlocks(app.map._docLayer._selectedPart, [[0, 0]], [0, 0], { rows: 1, columns: 1 });
		const gone = this._lastPartIds.filter((id) => !ids.includes(id));
		// Nobody answers what was asked about them, and an undo may bring them back.
		this._requests.forgetWhere(({ keys }) =>
			gone.some((id) => [...keys].some((key) => key.startsWith(`${id}/`))),
		);
		this._lastPartIds = [...ids];
		for (const [id, sheet] of this._sheets) {
			const part = this._partOf(id);
			if (part < 0) this._dropSheet(id, sheet);
			else sheet.part = part;
		}
		vectorChanges.fire([]);
	}

	private _idOf(part: number): string {
		return app.tavlo.partIds?.[part] ?? '';
	}

	private _partOf(id: string): number {
		return app.tavlo.partIds?.indexOf(id) ?? -1;
	}

	private _dropSheet(id: string, sheet: SheetVectorData): void {
		for (const key of [...sheet.blocks.keys()]) this._dropBlock(sheet, key);
		this._sheets.delete(id);
		this._objectViews.delete(id);
		this._epochs.delete(id);
		this._staleBlocks.delete(id);
		this._missing.delete(id);
	}

	clearAll(): void {
		for (const [id, sheet] of [...this._sheets]) this._dropSheet(id, sheet);
		this._placedBlocks.clear();
		this._requests.forgetAll();
		vectorChanges.fire();
	}

	// --- What the front asks of each renderer

	protected override _pagesInView(): [] {
		return [];
	}

	/** The view asks for what it lacks as it is drawn. */
	override update(): void {
		app.sectionContainer?.requestReDraw();
	}

	/** Others may have changed the cells while nothing was heard of them. */
	override refreshTilesInBackground(): void {
		for (const sheet of this._sheets.values()) this._markStale(sheet);
		this.update();
	}

	override overlapInvalidatedRectangleWithView(
		part: string,
		_mode: number,
		_wireId: number | undefined,
		{ width }: SimpleRectangle,
	): void {
		// Blocks bring their changes themselves.
		if (width < Number.MAX_SAFE_INTEGER) return;
		if (part === '-1') this.refreshTilesInBackground();
		else this.markPartStale(Number(part));
	}

	override reclaimGraphicsMemory(): void {
		super.reclaimGraphicsMemory();
		for (const listener of this._reclaimListeners) listener();
	}

	override discardAllCache(): void {
		super.discardAllCache();
		this.clearAll();
	}
}
