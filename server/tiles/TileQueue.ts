/**
 * Answers one view's requests for tiles. One tile is drawn at a time, and the server turns to what has come in
 * meanwhile before it draws the next, so that a key never waits for a screen full of tiles.
 */

import { delta, type TileFields, tile, tileGone } from '../../src/protocol/tiles';
import { log } from '../log';
import type { Client } from '../View';
import { deltaBetween, placeKey, type Tile, type TileStore } from './TileStore';
import { turnToDraw } from './turns';

const REMEMBERED_TILES = 1000;

interface TileRequest extends Omit<TileFields, 'wid'> {
	/** The number of the answer that the view holds of this tile, 0 for none. */
	oldwid: number;
}

export class TileQueue {
	/** What is in sight. Its tiles go first. */
	visible = { left: 0, top: 0, right: 0, bottom: 0 };
	private requests: TileRequest[] = [];
	/** What the view was last sent of each tile; the oldest first. */
	private readonly sent = new Map<string, { wid: number; tile: Tile }>();

	constructor(
		private readonly tiles: TileStore,
		/** Its client changes when the connection does. */
		private readonly view: { client: Client; onDark: boolean; showsCodes: boolean },
		private readonly nextNumber: () => number,
	) {}

	add(requests: TileRequest[]): void {
		const isIdle = this.requests.length === 0;
		this.requests = this.requests.concat(requests);
		if (isIdle) void this.work();
	}

	/** The view is gone, or will ask anew. */
	clear(): void {
		this.requests = [];
	}

	private async work(): Promise<void> {
		while (this.requests.length) {
			await turnToDraw();
			const inSight = this.requests.findIndex((request) => this.isVisible(request));
			const [request] = this.requests.splice(Math.max(0, inSight), 1);
			try {
				if (request) this.answer(request);
			} catch (error) {
				log(`Failed to draw a tile: ${(error as Error).stack}`);
			}
		}
	}

	private isVisible({ tileposy, tileheight }: TileRequest): boolean {
		return tileposy < this.visible.bottom && tileposy + tileheight > this.visible.top;
	}

	private answer(request: TileRequest): void {
		const { part } = request;
		// Somebody has deleted it since.
		if (!this.tiles.document.hasPart(part)) {
			this.requests = this.requests.filter((other) => other.part !== part);
			this.view.client.send(tileGone.write({ part }));
			return;
		}
		const { onDark, showsCodes } = this.view;
		const place = { ...request, onDark, showsCodes };
		const key = placeKey(place);
		const before = this.sent.get(key);
		const now = this.tiles.tileAt(place);
		const wid = this.nextNumber();
		this.sent.delete(key);
		this.sent.set(key, { wid, tile: now });
		if (this.sent.size > REMEMBERED_TILES) this.sent.delete(this.sent.keys().next().value!);

		const line = { ...request, wid };
		if (before?.wid !== request.oldwid) this.view.client.sendBinary(tile.write(line), now.keyframe);
		else {
			const changes = before.tile === now ? undefined : deltaBetween(before.tile, now);
			if (changes) this.view.client.sendBinary(delta.write(line), changes);
			else this.view.client.sendBinary(tile.write(line));
		}
	}
}
