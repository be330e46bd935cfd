/**
 * The front of whatever draws the document: everybody else calls these functions, never a manager itself.
 * Today every document is drawn from tiles. Before a document is open there is no manager, and the answers
 * are those of an empty store.
 */

import type { SimpleRectangle } from '../../geometry/SimpleRectangle';
import type { CursorReport } from '../../protocol/cursors';
import { BitmapTileManager } from './BitmapTileManager';
import type { TileContent } from './messages';
import { RenderManagerBase } from './RenderManagerBase';
import type { Tile } from './Tile';
import type { TileCoordData } from './TileCoordData';
import { pxBoundsToTileRange, pxBoundsToTileRanges } from './tileGrid';

/** What a document is drawn from: tiles, or the drawing primitives of its slides, pages or sheets. */
export type RenderKind = 'tiles' | 'slides' | 'text' | 'sheet';

export class RenderManager {
	private static _instance?: BitmapTileManager;

	/** The side of a tile in core pixels. */
	static get tileSize(): number {
		return window.tileSize;
	}

	// --- The manager in use

	/** Called by the document layer while it is made. */
	static initialize(_docType: string): void {
		RenderManager.dispose();
		RenderManager._instance = new BitmapTileManager();
		RenderManager._instance.initialize();
	}

	/** The document is closed: its pictures and timers go. */
	static dispose(): void {
		RenderManager._instance?.discardAllCache();
		RenderManager._instance = undefined;
	}

	static kind(): RenderKind {
		return 'tiles';
	}

	// --- Moves of the caret that the client makes where it draws the text itself: none from tiles

	static moveCaretByCharacter(_step: -1 | 1, _extend: boolean): boolean {
		return false;
	}
	static moveCaretByWord(_step: -1 | 1, _extend: boolean): boolean {
		return false;
	}
	static moveCaretByLine(_step: -1 | 1, _extend: boolean): boolean {
		return false;
	}

	/** Shows a deletion ahead of the server. */
	static predictTextDelete(_before: number, _after: number): void {}

	// --- The same for the mouse. `text` is the text frame or the object that holds the text, places are in twips.

	static textFrameAt(_x: number, _y: number): number | undefined {
		return undefined;
	}
	static placeCaretAt(_x: number, _y: number, _text?: number): boolean {
		return false;
	}
	static selectWordAt(_x: number, _y: number, _text?: number): boolean {
		return false;
	}
	static selectParagraphAt(_x: number, _y: number, _text?: number): boolean {
		return false;
	}
	static startTextDrag(_x: number, _y: number, _text?: number): boolean {
		return false;
	}
	static dragTextTo(_x: number, _y: number): void {}
	static textDragLeavesItsText(_x: number, _y: number): boolean {
		return true;
	}
	static endTextDrag(): void {}

	/** Runs the callback once the document shows something, at once when it does. */
	static appendAfterVisualsReady(callback: () => void): void {
		RenderManagerBase.appendAfterVisualsReady(callback);
	}

	// --- Typing that shows before the server has answered. There is none yet.

	/** Whether this view's caret is ahead of the report, and stays. */
	static keepPredictedCaret(_report: CursorReport): boolean {
		return false;
	}

	/** Whether the next letter at the caret would show at once. */
	static canPredictAtCaret(): boolean {
		return false;
	}

	// --- Tiles: what is held

	static get(coords: TileCoordData): Tile | undefined {
		return RenderManager._instance?.get(coords);
	}

	/** The tiles that may have a bitmap, of all zoom levels. */
	static getTilesWithBitmaps(): readonly Tile[] {
		return RenderManager._instance?.tileBitmapList ?? [];
	}

	static tileCount(): number {
		return RenderManager._instance?.tileCount() ?? 0;
	}

	/** Called for each tile that is about to be painted. */
	static touchImage(tile: Tile | undefined): void {
		RenderManager._instance?.touchImage(tile);
	}

	/** Whether the tile lies in the document. */
	static isValidTile(coords: TileCoordData): boolean {
		return RenderManager._instance?.isValidTile(coords) ?? false;
	}

	/** The columns and rows, both ends included, that an area in core pixels touches. */
	static readonly pxBoundsToTileRange = pxBoundsToTileRange;
	/** The same for each pane of a split sheet. */
	static readonly pxBoundsToTileRanges = pxBoundsToTileRanges;

	// --- Tiles: what the view needs

	/** Asks for what the view lacks, at the zoom level given or the current one. */
	static update(zoom?: number): void {
		RenderManager._instance?.update(zoom);
	}

	/** The view has moved: asks for what is missing or out of date of these tiles. */
	static requestVisibleTiles(coordList: TileCoordData[]): void {
		RenderManager._instance?.requestVisibleTiles(coordList);
	}

	/** The view is moving fast: shows what is held of these tiles without asking for anything. */
	static showVisibleTiles(coordList: TileCoordData[]): void {
		RenderManager._instance?.showVisibleTiles(coordList);
	}

	/** How many tiles of the view are still to come. */
	static predictTilesToSlurp(): number {
		return RenderManager._instance?.predictTilesToSlurp() ?? 0;
	}

	/** Drops every tile and asks anew. */
	static redraw(): void {
		RenderManager._instance?.redraw();
	}

	/** Has every tile sent again whole; it stays on the screen until then. */
	static refreshTilesInBackground(): void {
		RenderManager._instance?.refreshTilesInBackground();
	}

	/** What was asked for went nowhere, as nothing was sent. */
	static askAgain(): void {
		RenderManager._instance?.askAgain();
	}

	/** Asks for what a further move in the same direction would show. */
	static initPreFetchAdjacentTiles(): void {
		RenderManager._instance?.initPreFetchAdjacentTiles();
	}

	/** Has the surroundings of the view fetched once it rests. */
	static resetPreFetching(resetBorder = false): void {
		RenderManager._instance?.resetPreFetching(resetBorder);
	}

	static clearPreFetch(): void {
		RenderManager._instance?.clearPreFetch();
	}

	// --- Tiles: the server's messages

	/** Brackets a batch of messages: its tiles are decoded together. */
	static beginTransaction(): void {
		RenderManager._instance?.beginTransaction();
	}

	static endTransaction(): void {
		RenderManager._instance?.endTransaction();
	}

	/** "tile:" and "delta:". */
	static onTileMsg(textMsg: string, content?: TileContent): void {
		RenderManager._instance?.onTileMsg(textMsg, content);
	}

	/** Tells the server which tiles have been handled. */
	static sendProcessedResponse(): void {
		RenderManager._instance?.sendProcessedResponse();
	}

	/** A rectangle of the document has changed. */
	static overlapInvalidatedRectangleWithView(
		part: string,
		mode: number,
		wireId: number | undefined,
		rectangle: SimpleRectangle,
		_textMsg?: string,
	): void {
		RenderManager._instance?.overlapInvalidatedRectangleWithView(part, mode, wireId, rectangle);
	}

	/** For each part that has left its place: where it is now, if it still is anywhere. */
	static moveParts(places: ReadonlyMap<string, string | undefined>): void {
		RenderManager._instance?.moveParts(places);
	}

	/** Drawing no longer waits until all tiles in view are decoded. */
	static stopWaitingForTiles(): void {
		RenderManager._instance?.stopWaitingForTiles();
	}

	/** The document's colours have changed: the desktop app's picture of it is taken again when they are to be seen. */
	static markThumbnailStale(): void {
		RenderManager._instance?.markThumbnailStale();
	}

	// --- Tiles: memory

	static pruneTiles(): void {
		RenderManager._instance?.pruneTiles();
	}

	/** Gives back every decoded picture; those in view are decoded again before the next paint. */
	static reclaimGraphicsMemory(): void {
		RenderManager._instance?.reclaimGraphicsMemory();
	}
}
