/** What the server sends about tiles: pictures, their changes, and word that a place is out of date. */

import { app } from '../../core/app';
import { toBase64 } from '../../core/base64';
import type { SimpleRectangle } from '../../geometry/SimpleRectangle';
import { excerpt, MessageError } from '../../protocol/forms';
import { delta, tile as keyframe, tileProcessed } from '../../protocol/tiles';
import type { BitmapTileManager } from './BitmapTileManager';
import type { Tile } from './Tile';
import { TileCoordData } from './TileCoordData';
import { levelOfTileWidth, pixelCoordsToTwipTileBounds, tileZoom } from './tileGrid';

/** What followed the line of a tile message. */
export interface TileContent {
	rawData: Uint8Array;
	isKeyframe: boolean;
}

type TileMessage = ReturnType<typeof keyframe.read>;

/**
 * Where somebody types for long, the next change after so many deltas brings a whole picture: to make the
 * tile's picture anew, all of them would have to be decoded.
 */
const MAX_RECORDS = 100;
/** How often in a row a tile is asked for again at once, when its answers are of no use. */
const MAX_FAILED_ANSWERS = 3;

export const messages = {
	/** Takes a "tile:" or "delta:" message. The caller holds a transaction open. */
	onTileMsg(this: BitmapTileManager, textMsg: string, content?: TileContent): void {
		let message: TileMessage;
		try {
			message = readTileMessage(textMsg);
		} catch (error) {
			app.console.error('Unexpected content in the parsed tile message.', error);
			this.scheduleSkippedTileRetry();
			return;
		}
		this.queuedProcessed.push(message.wid);
		if (message.id !== undefined) {
			takePreview(message, message.id, content?.rawData);
			return;
		}

		const coords = this.tileMsgToCoords(message);
		// Asked for before the window's pixel ratio changed: no level has tiles of this size any more.
		if (pixelCoordsToTwipTileBounds(coords)[2] !== message.tilewidth) return;
		const known = this.get(coords);
		const tile = known ?? this.createTile(coords);
		if (!known) this.updateTileDistance(tile, tileZoom());

		let record = content?.rawData.length ? content : undefined;
		tile.viewId = message.nviewid;
		tile.allowFastRequest();
		tile.answered(message.wid, record);
		if (record && !record.isKeyframe && !tile.hasKeyframe()) {
			app.console.debug(`Unusual: Delta sent - but we have no keyframe for ${coords}`);
			tile.gcErrors++;
			tile.forceKeyframe();
			record = undefined;
		}
		app.map._debug?.tileData?.add(record);
		if (record) {
			app.map._debug?.logDelta?.(coords, record);
			tile.hold(record.rawData, record.isKeyframe);
			if (tile.rawDeltas.length > MAX_RECORDS) tile.wireId = undefined;
		}

		if (tile.distanceFromView === 0) {
			if (record) this.rehydrateTile(tile);
			// The answer was older than the last change here.
			if (tile.needsFetch()) this.fetchAgain(tile);
		}
		this.setVisualsReady();
	},

	/** Runs after each batch of messages: names the tiles taken, and asks again for those still out of date. */
	sendProcessedResponse(this: BitmapTileManager): void {
		const wids = this.queuedProcessed.splice(0);
		if (wids.length) app.socket.sendMessage(tileProcessed.write({ wids }));
		const again = this.fetchAgainQueue.splice(0);
		if (again.length) this.sendTileCombineRequest(again);
	},

	/** Has the tile asked for again at once, unless that has been in vain too often: then the next change will. */
	fetchAgain(this: BitmapTileManager, tile: Tile): void {
		if (++tile.failedAnswers <= MAX_FAILED_ANSWERS) this.fetchAgainQueue.push(tile.coords);
	},

	tileMsgToCoords(this: BitmapTileManager, message: TileMessage): TileCoordData {
		const { tileposx, tileposy, tilewidth, tileheight, part, mode = 0 } = message;
		return new TileCoordData(
			Math.round(tileposx / tilewidth) * this.tileSize,
			Math.round(tileposy / tileheight) * this.tileSize,
			levelOfTileWidth(tilewidth),
			part,
			mode,
		);
	},

	/**
	 * The rectangle, in twips, has changed in the part ("-1" for every part): tiles that show some of it are
	 * out of date from that count of the server on. They are still shown until the new picture comes.
	 */
	overlapInvalidatedRectangleWithView(
		this: BitmapTileManager,
		part: string,
		mode: number,
		wireId: number | undefined,
		rectangle: SimpleRectangle,
	): void {
		const { activeLayout, activeModes } = app.activeDocument;
		// Two states of the document side by side: a change of it changes both.
		const modes = activeLayout.type === 'ViewLayoutCompareChanges' ? activeModes : [mode];
		const isSheet = app.map._docLayer.isTavlo();
		const zoom = tileZoom();
		let inView = false;
		for (const [key, tile] of this.tiles) {
			const { coords } = tile;
			if ((part !== '-1' && coords.part !== part) || !modes.includes(coords.mode)) continue;
			// Cells have whole pixels as their edges: at another level they stand in another place.
			const mayBeElsewhere = isSheet && coords.z !== zoom;
			if (!mayBeElsewhere && !rectangle.intersectsRectangle(pixelCoordsToTwipTileBounds(coords))) continue;
			this.invalidateTile(key, wireId);
			inView ||= tile.distanceFromView === 0;
		}
		if (!inView) return;
		this.requestStaleTiles();
		app.map._debug?.tileInvalidations?.show();
	},

	/** The tile stays, even without content: an older answer may still be on its way. */
	invalidateTile(this: BitmapTileManager, key: string, wireId?: number): void {
		const tile = this.tiles.get(key);
		if (!tile) {
			app.console.warn(`invalidateTile called with invalid key ${key}`);
			return;
		}
		tile.forceKeyframe(wireId || tile.wireId || 0);
		tile.failedAnswers = 0;
		tile.invalidateCount++;
		const tileData = app.map._debug?.tileData;
		if (tileData) tileData.invalidates++;
	},
};

/** A small picture of a part, as a PNG. */
function takePreview(message: TileMessage, id: string, picture: Uint8Array = new Uint8Array()): void {
	const { part, width, height, mode = 0 } = message;
	const layer = app.map._docLayer;
	const partIndex = layer.getIndexFromPart(part);
	if (partIndex < 0) {
		app.map.fire('tilepreviewgone', { id, part });
		return;
	}
	const tile = { src: `data:image/png;base64,${toBase64(picture)}` };
	app.map.fire('tilepreview', { tile, id, width, height, part, partIndex, mode, docType: layer._docType });
}

function readTileMessage(textMsg: string): TileMessage {
	const message = (textMsg.startsWith(keyframe.prefix) ? keyframe : delta).read(textMsg);
	if (message.tilewidth > 0 && message.tileheight > 0) return message;
	throw new MessageError(`A tile without a size: ${excerpt(textMsg)}`);
}
