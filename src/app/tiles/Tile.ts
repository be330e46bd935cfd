/**
 * What the client holds of one square of the document: its compressed content, at most one decoded
 * bitmap, and what the server has said about its age. The tile manager decides; a tile only answers.
 */

import { RawDelta } from './RawDelta';
import type { TileCoordData } from './TileCoordData';

/** The `distanceFromView` of tiles that the view can't show: another zoom level, part or mode. */
export const OUT_OF_VIEW = Number.MAX_SAFE_INTEGER;

export class Tile {
	/**
	 * The least time in ms between two requests of a tile that hasn't been answered. An answer ends the
	 * wait, so it only counts where one was lost.
	 */
	static readonly requestWaitMs = 5000;

	/** 0: in the view or the margin around it. Otherwise twips from the view's centre, or `OUT_OF_VIEW`. */
	distanceFromView = 0;
	image?: ImageBitmap;

	/** Empty, or a keyframe and what came after it. Written by `hold` and `dropContent`. */
	rawDeltas: readonly RawDelta[] = [];
	/** The bytes of `rawDeltas`: their limit is looked after for thousands of tiles at each typed letter. */
	heldBytes = 0;
	/** The id of the newest record. */
	deltaId = 0;
	/** Id of the newest record handed to decoding; 0 when the image has to be made anew. */
	lastPendingId = 0;
	/** Id of the newest record that `image` shows. */
	decompressedId = 0;

	/** The server's count at the tile's last answer; none before it, or when only a whole picture will do. */
	wireId?: number;
	/** The server's count from which on the content is out of date. */
	invalidFrom?: number;
	lastRequestTime?: number;
	/** Answers in a row that left the tile out of date, or couldn't be decoded. */
	failedAnswers = 0;

	// --- What has happened to it, for who looks into the drawing of tiles
	/** The view that the last answer was drawn for. */
	viewId?: number;
	/** Whole pictures received, and since the last one the deltas and the answers without news. */
	loadCount = 0;
	deltaCount = 0;
	updateCount = 0;
	/** Deltas that came when there was nothing to apply them to. */
	gcErrors = 0;
	/** Times that it was to be painted and had no picture. */
	missingContent = 0;
	invalidateCount = 0;

	/** Set while deltas are no use: what is held may differ from what the server takes it for. */
	private _needsKeyframe = false;

	constructor(readonly coords: TileCoordData) {}

	hasKeyframe(): boolean {
		return this.rawDeltas.length > 0;
	}

	/** Keeps new content; a keyframe takes the place of all before it. */
	hold(content: Uint8Array, isKeyframe: boolean): void {
		if (isKeyframe) this.dropContent();
		this.rawDeltas = [...this.rawDeltas, new RawDelta(content, ++this.deltaId, isKeyframe)];
		this.heldBytes += content.length;
	}

	/** Only a whole new picture can follow. */
	dropContent(): void {
		this.rawDeltas = [];
		this.heldBytes = 0;
	}

	/** Whether the server must send the tile (again). */
	needsFetch(): boolean {
		return this._needsKeyframe || this.invalidFrom !== undefined || !this.hasKeyframe();
	}

	/** Whether there is content that hasn't been handed to decoding. */
	needsRehydration(): boolean {
		const newest = this.rawDeltas.at(-1);
		return !!newest && this.lastPendingId < newest.id;
	}

	isReady(): boolean {
		return this.decompressedId === this.lastPendingId;
	}

	/** Whether it has been asked for and has never been answered, or since its content was dropped. */
	isAwaited(): boolean {
		return this.lastRequestTime !== undefined && !this.hasKeyframe() && !this.image;
	}

	isReadyToDraw(): boolean {
		return !!this.image;
	}

	/**
	 * Marks the content as out of date; it goes on being shown. With a wire id, an answer newer than that
	 * ends the mark, and it may be a delta. Without one, only a whole new picture does.
	 */
	forceKeyframe(wireId?: number): void {
		if (wireId === undefined) {
			this._needsKeyframe = true;
			this.wireId = undefined;
		} else {
			// An older notice that comes late doesn't shorten the mark.
			this.invalidFrom = Math.max(wireId, this.invalidFrom ?? 0);
		}
	}

	/** Takes in the server's count of an answer, and its content if it had any. */
	answered(wireId: number, content?: { isKeyframe: boolean }): void {
		if (content?.isKeyframe) {
			this.loadCount++;
			this.deltaCount = 0;
			this.updateCount = 0;
		} else if (content) this.deltaCount++;
		else this.updateCount++;
		if (content?.isKeyframe) this._needsKeyframe = false;
		// That there is nothing new was meant for an earlier tile here, if this one has no picture yet.
		const hasPicture = content !== undefined || this.hasKeyframe() || this.image !== undefined;
		if (!this._needsKeyframe && hasPicture) this.wireId = wireId;
		if (this.invalidFrom === undefined) return;
		// The same count again and nothing with it: the server has nothing newer than what is held.
		if (wireId > this.invalidFrom || (!content && wireId === this.invalidFrom)) this.invalidFrom = undefined;
	}

	requestingTooFast(now: number): boolean {
		return this.lastRequestTime !== undefined && now - this.lastRequestTime < Tile.requestWaitMs;
	}

	updateLastRequest(now: number): void {
		this.lastRequestTime = now;
	}

	allowFastRequest(): void {
		this.lastRequestTime = undefined;
	}
}
