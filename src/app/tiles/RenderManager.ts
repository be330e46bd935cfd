/**
 * The front of whatever draws the document: everybody else calls these functions, never a renderer itself. What it
 * asks of one is in `Renderer.ts`. Before a document is open there is none, and the
 * answers are those of an empty store, as are those about tiles while another renderer draws.
 */

import { app } from '../../core/app';
import type { Matrix2D } from '../../geometry/Matrix2D';
import type { SimpleRectangle } from '../../geometry/SimpleRectangle';
import type { CursorReport } from '../../protocol/cursors';
import { commandValuesRequest } from '../../protocol/input';
import type { RawRectangle } from '../../protocol/rectangles';
import type { DocumentType } from '../../protocol/session';
import {
	TILES_COMMAND,
	type VectorEntry,
	type VectorGraphics,
	type VectorPrimitives,
	type VectorPrimitivesDelta,
} from '../../protocol/vectors/pages';
import type { Primitive, RunPrimitive } from '../../protocol/vectors/primitives';
import type { Context } from '../../vector/canvases';
import type { CaretMoves } from '../vector/carets/CaretMoves';
import type {
	PageOptions,
	ParagraphOptions,
	SlidraVectorManager,
	ViewOnlyEntry,
} from '../vector/SlidraVectorManager';
import { type VectorChangeListener, vectorChanges } from '../vector/VectorChangeListeners';
import type { VectorPartData } from '../vector/VectorPartData';
import type { VectorPartManagerBase } from '../vector/VectorPartManagerBase';
import { BitmapTileManager } from './BitmapTileManager';
import type { TileContent } from './messages';
import { kindFor, makeRenderer, type Renderer, type RenderKind } from './Renderer';
import { RenderManagerBase } from './RenderManagerBase';
import type { Tile } from './Tile';
import type { TileCoordData } from './TileCoordData';

export class RenderManager {
	/** The one in use. */
	private static _renderer?: Renderer;
	/** Takes the server's tiles, whoever draws: the small pictures of slides are such. */
	private static _tileMessages?: BitmapTileManager;
	/** Keeps the server's tiles while the document is drawn from them. */
	private static _tiles?: BitmapTileManager;

	/** The side of a tile in core pixels. */
	static get tileSize(): number {
		return window.tileSize;
	}

	// --- The renderer in use

	/** Called by the document layer while it is made. */
	static initialize(docType: DocumentType): void {
		RenderManager.dispose();
		const tiles = new BitmapTileManager();
		tiles.initialize();
		RenderManager._tileMessages = tiles;
		const renderer = makeRenderer(docType);
		renderer?.initialize();
		RenderManager._renderer = renderer ?? tiles;
		RenderManager._tiles = renderer ? undefined : tiles;
	}

	/** Another renderer takes over where what the document is to be drawn from isn't what it is. */
	static reinitialize(docType: DocumentType): boolean {
		const { _renderer: before, _tileMessages: tiles } = RenderManager;
		if (!before || !tiles || before.kind() === kindFor(docType)) return false;
		before.discardAllCache();
		const renderer = makeRenderer(docType);
		renderer?.initialize();
		RenderManager._renderer = renderer ?? tiles;
		RenderManager._tiles = renderer ? undefined : tiles;
		return true;
	}

	/**
	 * A text is looked at in another way, or its pages are others now. True when it is drawn by another renderer from
	 * here on.
	 */
	static layoutChanged(): boolean {
		return app.map._docLayer?._docType === 'text' && RenderManager.switchRenderer('text');
	}

	/** As `reinitialize`, in an open document: the canvas gets what paints it, and the server hears what is to come. */
	static switchRenderer(docType: DocumentType): boolean {
		if (!RenderManager.reinitialize(docType)) return false;
		RenderManager.matchVectorSections();
		if (RenderManager._tiles) {
			app.socket.sendMessage(commandValuesRequest.write({ command: TILES_COMMAND }));
		}
		app.sectionContainer.requestReDraw();
		return true;
	}

	/** The document is closed: its pictures and timers go. */
	static dispose(): void {
		if (!RenderManager._tiles) RenderManager._tileMessages?.discardAllCache();
		RenderManager._renderer?.discardAllCache();
		RenderManager._renderer = undefined;
		RenderManager._tileMessages = undefined;
		RenderManager._tiles = undefined;
	}

	static kind(): RenderKind {
		return RenderManager._renderer?.kind() ?? 'tiles';
	}

	/** Called by the document layer once the canvas has its standing sections. */
	static matchVectorSections(): void {
		RenderManager._renderer?.addSections?.();
		app.definitions.objects?.matchSections();
	}

	/** Runs the callback once the document shows something, at once when it does. */
	static appendAfterVisualsReady(callback: () => void): void {
		RenderManagerBase.appendAfterVisualsReady(callback);
	}

	/** Asks for what the view lacks, at the zoom level given or the current one. */
	static update(zoom?: number): void {
		RenderManager._renderer?.update(zoom);
	}

	/** Drops all that is held, and asks anew. */
	static redraw(): void {
		RenderManager._renderer?.redraw();
	}

	/** Has everything sent again whole; what is on the screen stays until then. */
	static refreshTilesInBackground(): void {
		RenderManager._renderer?.refreshTilesInBackground();
	}

	/** What was asked for went nowhere, as nothing was sent. */
	static askAgain(): void {
		RenderManager._renderer?.askAgain();
	}

	/** A rectangle of the document has changed. */
	static overlapInvalidatedRectangleWithView(
		part: string,
		mode: number,
		wireId: number | undefined,
		rectangle: SimpleRectangle,
	): void {
		RenderManager._renderer?.overlapInvalidatedRectangleWithView(part, mode, wireId, rectangle);
	}

	/** For each part that has left its place: where it is now, if it still is anywhere. */
	static moveParts(places: ReadonlyMap<string, string | undefined>): void {
		RenderManager._renderer?.moveParts(places);
	}

	/** Gives back every decoded picture; those in view are decoded again before the next paint. */
	static reclaimGraphicsMemory(): void {
		RenderManager._renderer?.reclaimGraphicsMemory();
	}

	/** Nothing unless the object's text lies on a sheet that is drawn here. */
	static caretInObject(area: RawRectangle, objectId: number | undefined): RawRectangle | undefined {
		if (objectId === undefined) return undefined;
		return RenderManager._renderer?.caretInObject?.(area, objectId);
	}

	/** The places in a message may be those of the tiles, and the engine measure in other twips. */
	static asEngineHears<Message extends string | Blob>(message: Message): Message | string {
		if (typeof message !== 'string') return message;
		return RenderManager._renderer?.asEngineHears?.(message) ?? message;
	}

	/** A message has left: what it does to the text may show at once. */
	static inputSent(message: string | Blob): void {
		RenderManager._renderer?.inputSent?.(message);
	}

	/** What was on its way got lost, and won't be sent again. */
	static inputDropped(): void {
		RenderManager._renderer?.inputDropped?.();
	}

	/** The server has handled all that was sent, and has told what that has changed. */
	static allHandled(): void {
		RenderManager._renderer?.allHandled?.();
	}

	/** The server has told all that this input, and those before it, have changed. */
	static inputAnswered(inputSequence: number): void {
		RenderManager._renderer?.inputAnswered?.(inputSequence);
	}

	/** Whether this view's caret is ahead of the report, and stays. */
	static keepPredictedCaret(report: CursorReport): boolean {
		return RenderManager._renderer?.keepPredictedCaret?.(report) ?? false;
	}

	/** Whether this view writes in a text that the server hasn't opened yet. */
	static hasOpenedText(): boolean {
		return RenderManager._renderer?.hasOpenedText?.() ?? false;
	}

	/** Whether the next letter at the caret would show at once. */
	static canPredictAtCaret(): boolean {
		return RenderManager._renderer?.canPredictAtCaret?.() ?? false;
	}

	// --- Pages that come as objects

	static handleVectorPrimitivesResponse(page: VectorPrimitives): void {
		RenderManager._renderer?.handleVectorPrimitivesResponse?.(page);
	}

	static handleVectorPrimitivesDelta(changes: VectorPrimitivesDelta): void {
		RenderManager._renderer?.handleVectorPrimitivesDelta?.(changes);
	}

	static handleVectorRenderingGraphicsResponse(header: VectorGraphics, bytes?: Uint8Array): void {
		RenderManager._renderer?.takeGraphics?.(header, bytes);
	}

	/** The picture that objects of the document name so, once it is there. */
	static imageFor(checksum: number): HTMLImageElement | undefined {
		return RenderManager._renderer?.imageFor?.(checksum);
	}

	/** The address of a picture that may move, once it is there. */
	static gifAddressOf(checksum: number): string | undefined {
		return RenderManager._pages?.resources.gifAddressOf(checksum);
	}

	/** What keeps the pages that are drawn from their objects. */
	private static get _pages(): VectorPartManagerBase | undefined {
		const isPaged = ['slides', 'text'].includes(RenderManager.kind());
		return isPaged ? (RenderManager._renderer as VectorPartManagerBase) : undefined;
	}

	/** What keeps pages that are drawn from their objects, or the drawing objects of sheets. */
	private static get _objectPages(): VectorPartManagerBase | undefined {
		const isDrawn = RenderManager.drawsFromPrimitives();
		return isDrawn ? (RenderManager._renderer as VectorPartManagerBase) : undefined;
	}

	/** Moves the caret through the texts that are drawn here. */
	static caretMoves(): CaretMoves | undefined {
		return RenderManager._pages?.caretMoves;
	}

	/** The newest of the pages, where several people may write in their text. */
	static textVersion(): number | undefined {
		return RenderManager._pages?.textVersion;
	}

	/** The page at a place of its list, as far as it is there. Asks for what is missing. */
	static requestPart(index: number, mode: number): VectorPartData | undefined {
		return RenderManager._objectPages?.requestPart(index, mode);
	}

	static requestPartById(pageId: string, mode: number): VectorPartData | undefined {
		return RenderManager._pages?.requestPartById(pageId, mode);
	}

	/** Whether the page is there, and the master page below it. */
	static isPartDrawable(index: number, mode: number): boolean {
		return RenderManager._pages?.isPartDrawable(index, mode) ?? false;
	}

	static isPartDrawableById(pageId: string, mode: number): boolean {
		return RenderManager._pages?.isPartDrawableById(pageId, mode) ?? false;
	}

	/** Nothing while it isn't known. */
	static partIdAt(index: number, mode: number): string | undefined {
		return RenderManager._pages?.partIdAt(index, mode) || undefined;
	}

	static clearAllParts(): void {
		RenderManager._pages?.clearAllParts();
	}

	static clearCachedPart(pageId: string): void {
		RenderManager._pages?.clearCachedPart(pageId);
	}

	static revalidateCachedParts(): void {
		RenderManager._pages?.revalidateCachedParts();
	}

	static partListChanged(): void {
		RenderManager._pages?.partListChanged();
	}

	/** Puts an object on a page for so many milliseconds, or until the server tells of it. */
	static addProvisionalObject(pageId: string, entry: VectorEntry, wait: number, onEnd?: () => void): boolean {
		return RenderManager._objectPages?.addProvisionalObject(pageId, entry, wait, onEnd) ?? false;
	}

	static provisionalObjectRefused(id: number): void {
		RenderManager._pages?.provisionalObjectRefused(id);
	}

	/** They come back unless the server has deleted them after so many milliseconds. */
	static deleteLocally(pageId: string, objectIds: readonly number[], wait: number): boolean {
		return RenderManager._objectPages?.deleteLocally(pageId, objectIds, wait) ?? false;
	}

	/** Without ids, all that wait for it. */
	static deleteRefused(objectIds?: readonly number[]): void {
		RenderManager._objectPages?.deleteRefused(objectIds);
	}

	/** An object was changed in place. */
	static changedHere(): void {
		RenderManager._objectPages?.changedHere();
	}

	/** Puts other objects in the place of some on a page, and leaves what is typed there on them. */
	static changeBelowTyping(change: () => void): void {
		RenderManager._objectPages?.changeBelowTyping(change);
	}

	/** The next letter opens the text of this object, and goes to its end. */
	static openTextOf(page: VectorPartData, objectId: number): void {
		RenderManager._pages?.typing.openTextOf(page, objectId);
	}

	static useResourcesOf(_owner: string, entries: Iterable<VectorEntry>): void {
		RenderManager._objectPages?.resources.request(entries);
	}

	/** Whoever draws now or later: they hear of each change to pages that are drawn from their objects. */
	static onVectorChanged(listener: VectorChangeListener): void {
		vectorChanges.add(listener);
	}

	static offVectorChanged(listener: VectorChangeListener): void {
		vectorChanges.remove(listener);
	}

	// --- Slides, drawn from their objects. The context's unit is a twip of the page.

	/** What draws slides from their objects; nothing when they come as tiles. */
	private static get _slides(): SlidraVectorManager | undefined {
		const isDrawn = RenderManager.drawsSlidesFromVectors();
		return isDrawn ? (RenderManager._renderer as SlidraVectorManager) : undefined;
	}

	static drawsFromPrimitives(): boolean {
		return RenderManager.kind() !== 'tiles';
	}

	/** Whether people take hold of the objects on the pages that are held here. */
	static drawsFromObjects(): boolean {
		return ['slides', 'sheet'].includes(RenderManager.kind());
	}

	static drawsSlidesFromVectors(): boolean {
		return RenderManager.kind() === 'slides';
	}

	static renderInto(context: Context, data: VectorPartData, options?: PageOptions): void {
		RenderManager._slides?.renderInto(context, data, options);
	}

	/** More primitives in the colours of a page, with its pictures and fonts. */
	static renderPrimitives(context: Context, data: VectorPartData, primitives: readonly Primitive[]): void {
		RenderManager._objectPages?.renderPrimitives(context, data, primitives);
	}

	/** Objects as a change will leave them. */
	static renderObjectsWith(
		context: Context,
		data: VectorPartData,
		objectIds: readonly number[],
		matrix: Matrix2D,
	): void {
		RenderManager._objectPages?.renderObjectsWith(context, data, objectIds, matrix);
	}

	/** One paragraph of an object's text, and nothing else of the object. */
	static renderObjectParagraph(
		context: Context,
		data: VectorPartData,
		objectId: number,
		paragraph: number,
		options?: ParagraphOptions,
	): void {
		RenderManager._slides?.renderObjectParagraph(context, data, objectId, paragraph, options);
	}

	/** The outlines of empty placeholders, over the page. */
	static renderPlaceholderAids(context: Context, data: VectorPartData): void {
		RenderManager._slides?.renderPlaceholderAids(context, data);
	}

	/** The colour in which a run of text shows on a page. */
	static textColorOf(data: VectorPartData, run: RunPrimitive): string | undefined {
		return RenderManager._slides?.textColorOf(data, run);
	}

	static isLayerVisible(layer: string): boolean {
		return RenderManager._objectPages?.isLayerVisible(layer) ?? false;
	}

	/** Has these objects left out of their pages, and no others. */
	static drawnElsewhere(objectIds: readonly number[]): void {
		RenderManager._objectPages?.drawnElsewhere(objectIds);
	}

	/** Whether this view draws 3D scenes, and not the server. */
	static drawScenesHere(isWanted: boolean): void {
		RenderManager._slides?.drawScenesHere(isWanted).catch(app.console.error);
	}

	static drawnElsewhereVersion(): number {
		return RenderManager._objectPages?.drawnElsewhereVersion() ?? 0;
	}

	/** What only this view shows on its pages. */
	static setViewOnlyEntry(name: string, entry: ViewOnlyEntry | undefined): void {
		RenderManager._slides?.setViewOnlyEntry(name, entry);
	}

	static viewOnlyVersion(): number {
		return RenderManager._slides?.viewOnlyVersion() ?? 0;
	}

	// --- Tiles: what is held

	static get(coords: TileCoordData): Tile | undefined {
		return RenderManager._tiles?.get(coords);
	}

	/** The tiles that may have a bitmap, of all zoom levels. */
	static getTilesWithBitmaps(): readonly Tile[] {
		return RenderManager._tiles?.tileBitmapList ?? [];
	}

	static heldTiles(): Iterable<Tile> {
		return RenderManager._tiles?.tiles.values() ?? [];
	}

	static tileCount(): number {
		return RenderManager._tiles?.tileCount() ?? 0;
	}

	/** Called for each tile that is about to be painted. */
	static touchImage(tile: Tile | undefined): void {
		RenderManager._tiles?.touchImage(tile);
	}

	/** Whether the tile lies in the document. */
	static isValidTile(coords: TileCoordData): boolean {
		return RenderManager._tiles?.isValidTile(coords) ?? false;
	}

	// --- Tiles: what the view needs

	/** The view has moved: asks for what is missing or out of date of these tiles. */
	static requestVisibleTiles(coordList: TileCoordData[]): void {
		RenderManager._tiles?.requestVisibleTiles(coordList);
	}

	/** The view is moving fast: shows what is held of these tiles without asking for anything. */
	static showVisibleTiles(coordList: TileCoordData[]): void {
		RenderManager._tiles?.showVisibleTiles(coordList);
	}

	/** How many tiles of the view are still to come. */
	static predictTilesToSlurp(): number {
		return RenderManager._tiles?.predictTilesToSlurp() ?? 0;
	}

	/** Asks for what a further move in the same direction would show. */
	static initPreFetchAdjacentTiles(): void {
		RenderManager._tiles?.initPreFetchAdjacentTiles();
	}

	/** Has the surroundings of the view fetched once it rests. */
	static resetPreFetching(resetBorder = false): void {
		RenderManager._tiles?.resetPreFetching(resetBorder);
	}

	static clearPreFetch(): void {
		RenderManager._tiles?.clearPreFetch();
	}

	// --- Tiles: the server's messages

	/** Brackets a batch of messages: its tiles are decoded together. */
	static beginTransaction(): void {
		RenderManager._tileMessages?.beginTransaction();
	}

	static endTransaction(): void {
		RenderManager._tileMessages?.endTransaction();
	}

	/** "tile:" and "delta:". */
	static onTileMsg(textMsg: string, content?: TileContent): void {
		RenderManager._tileMessages?.onTileMsg(textMsg, content);
	}

	/** Tells the server which tiles have been handled. */
	static sendProcessedResponse(): void {
		RenderManager._tileMessages?.sendProcessedResponse();
	}

	/** Drawing no longer waits until all tiles in view are decoded. */
	static stopWaitingForTiles(): void {
		RenderManager._tiles?.stopWaitingForTiles();
	}

	/** The document's colours have changed: the desktop app's picture of it is taken again when they are to be seen. */
	static markThumbnailStale(): void {
		RenderManager._tiles?.markThumbnailStale();
	}

	/** Lets go of far tiles where there are too many. */
	static pruneTiles(): void {
		RenderManager._tiles?.pruneTiles();
	}
}
