/**
 * Answers one view's requests for tiles. One tile is drawn at a time, and the server turns to what has come in
 * meanwhile before it draws the next, so that a key never waits for a screen full of tiles.
 */

import { delta, tile } from '../../src/protocol/tiles';
import { log } from '../log';
import { placeKey, type Rendition, type TilePlace, type TileStore } from './TileStore';

/** Above this the view's connection is slower than the drawing. */
const LARGEST_BACKLOG = 4_000_000;
const REMEMBERED_TILES = 1000;

export interface TileRequest {
	part: string;
	mode?: number;
	place: TilePlace;
	/** The number of the answer that the view holds of this tile, 0 for none. */
	held: number;
}

/** The view's end of the connection. */
export interface TileReceiver {
	sendBinary(line: string, payload?: Uint8Array): void;
	/** Bytes that wait to leave. */
	readonly backlog: number;
}

export class TileQueue {
	/** The rows in sight, whose tiles go first. */
	visible = { top: 0, bottom: 0 };
	private requests: TileRequest[] = [];
	private working = false;
	/** What the view was last sent of each tile; the oldest first. */
	private readonly sent = new Map<string, { number: number; rendition: Rendition }>();

	constructor(
		private readonly tiles: TileStore,
		private readonly receiver: TileReceiver,
		private readonly nextNumber: () => number,
	) {}

	add(requests: TileRequest[]): void {
		this.requests = this.requests.concat(requests);
		if (!this.working) this.goOn();
	}

	/** The view is gone. */
	clear(): void {
		this.requests = [];
	}

	private goOn(): void {
		this.working = this.requests.length > 0;
		if (!this.working) return;
		if (this.receiver.backlog > LARGEST_BACKLOG) setTimeout(() => this.goOn(), 20);
		else {
			setImmediate(() => {
				const inSight = this.requests.findIndex(({ place }) => this.isVisible(place));
				const [request] = this.requests.splice(Math.max(0, inSight), 1);
				try {
					if (request) this.answer(request);
				} catch (error) {
					log(`Failed to draw a tile: ${(error as Error).stack}`);
				}
				this.goOn();
			});
		}
	}

	private isVisible({ y, tileHeight }: TilePlace): boolean {
		return y < this.visible.bottom && y + tileHeight > this.visible.top;
	}

	private answer({ part, mode, place, held }: TileRequest): void {
		const key = placeKey(place);
		const before = this.sent.get(key);
		const rendition = this.tiles.tileAt(place);
		const number = this.nextNumber();
		this.sent.delete(key);
		this.sent.set(key, { number, rendition });
		if (this.sent.size > REMEMBERED_TILES) this.sent.delete(this.sent.keys().next().value!);

		const fields = {
			nviewid: 0,
			part,
			mode,
			width: place.width,
			height: place.height,
			tileposx: place.x,
			tileposy: place.y,
			tilewidth: place.tileWidth,
			tileheight: place.tileHeight,
			wid: number,
		};
		if (!before || before.number !== held) this.receiver.sendBinary(tile.write(fields), rendition.keyframe);
		else {
			const changes = before.rendition === rendition ? undefined : rendition.deltaFrom(before.rendition);
			if (changes) this.receiver.sendBinary(delta.write(fields), changes);
			else this.receiver.sendBinary(tile.write(fields));
		}
	}
}
