/** Small pictures of the slides of sources: asked for all at once, and each put where its slide is by then. */

import { app } from '../../core/app';
import { readTokens } from '../../protocol/forms';
import { previewRequest } from '../../protocol/tiles';
import type { SlideImportPane } from '../pane/SlideImportPane';
import type { SlideImportSource, SourceThumbnail } from './SlideImportSource';
import { VectorThumbnail } from './VectorThumbnail';

/** In CSS pixels. */
const WIDTH = 160;
/**
 * The first byte of the PNG signature. `onRemoteThumbnail` uses it both to see whether a payload
 * is whole and to put back the byte when it is not.
 */
const PNG_BEGINNING = 0x89;

/** One that is still to be drawn. */
export interface PendingVectorThumbnail {
	source: SlideImportSource;
	/**
	 * Index in `source.slideParts` and key in `source.thumbnails`. Slides can move while a picture
	 * is under way, so it means little without `partId`.
	 */
	slot: number;
	/** Which slide had the slot when it came. */
	partId: string;
	/**
	 * A view on the buffer of the message, not a copy: that buffer stays in memory until the item
	 * is drawn.
	 */
	compressed: Uint8Array;
}

/**
 * These run with the pane as `this` and reach each other through it. A request carries its slot as
 * `id`, the answer is matched by that `id`, and both kinds of picture end in `storeThumbnail`.
 */
export const thumbnails = {
	/** In pixels of the screen. */
	thumbnailPixelSize(
		this: SlideImportPane,
		{ docWidth, docHeight }: SlideImportSource,
	): { width: number; height: number } {
		const scale = app.dpiScale || 1;
		// `docWidth` divides, so it has to be above zero. A document of 28000 by 15750 gives a
		// height of 90, and with a scale of 1.5 the result is 240 by 135. Very wide documents
		// still get a height of 1 before scaling.
		const height = Math.max(1, Math.round((WIDTH * docHeight) / docWidth));
		return { width: Math.round(WIDTH * scale), height: Math.round(height * scale) };
	},

	blankThumbnailSize(this: SlideImportPane, source: SlideImportSource): { width: number; height: number } {
		// Until the size of the document is known only the proportions of this placeholder matter.
		return hasSize(source) ? this.thumbnailPixelSize(source) : { width: 16, height: 9 };
	},

	refreshAllThumbnails(this: SlideImportPane, source: SlideImportSource): void {
		this.sendThumbnailRequests(source, [...source.slideParts.keys()]);
	},

	loadMissingThumbnails(this: SlideImportPane, source: SlideImportSource): void {
		// A slot counts as missing until its picture is stored, so a second call before the
		// answers arrive asks for the same slots again.
		const missing = [...source.slideParts.keys()].filter((slot) => !source.thumbnails.has(slot));
		this.sendThumbnailRequests(source, missing);
	},

	sendThumbnailRequests(this: SlideImportPane, source: SlideImportSource, slots: readonly number[]): void {
		// Nothing is queued for later: once the size is known, someone has to call again.
		if (!hasSize(source)) return;
		const { docWidth: tilewidth, docHeight: tileheight } = source;
		// The tile begins at the corner and is as large as the document, so a single tile holds
		// the whole slide.
		const size = { ...this.thumbnailPixelSize(source), tileposx: 0, tileposy: 0, tilewidth, tileheight };
		for (const slot of slots) {
			const part = source.slideParts[slot];
			const request = { nviewid: 0, part, mode: 0, ...size, id: String(slot) };
			// `keys()` also yields the slots of an array that are empty; those have no part to ask
			// for.
			if (part) this.sendRemoteCommand(source, previewRequest.write(request));
		}
	},

	thumbnailSlotOf(this: SlideImportPane, source: SlideImportSource, text: string): number | undefined {
		// Without an `id` this parses to NaN, which fails both comparisons below, so the result is
		// undefined, as it is for 7 in a source of five slides.
		const slot = Number.parseInt(readTokens(text).get('id') ?? '', 10);
		return slot >= 0 && slot < source.slideParts.length ? slot : undefined;
	},

	async onRemoteThumbnail(
		this: SlideImportPane,
		source: SlideImportSource,
		text: string,
		bytes?: Uint8Array,
		offset = 0,
	): Promise<void> {
		const slot = this.thumbnailSlotOf(source, text);
		if (!bytes || slot === undefined) return;
		// Read before the wait for decoding, so that `storeThumbnail` can tell whether the slot
		// has changed hands meanwhile.
		const partId = source.slideParts[slot];
		const payload = bytes.subarray(offset) as Uint8Array<ArrayBuffer>;
		// A picture can arrive without its first byte.
		const beginning = payload[0] === PNG_BEGINNING ? [] : [new Uint8Array([PNG_BEGINNING])];
		try {
			const picture = await createImageBitmap(new Blob([...beginning, payload], { type: 'image/png' }));
			storeThumbnail(this, { source, slot, partId }, { picture });
		} catch {
			// The slot keeps what it had. If that was nothing, `loadMissingThumbnails` will ask
			// for it again.
			app.console.warn('slide import: a thumbnail does not decode');
		}
	},

	onRemoteVectorThumbnail(
		this: SlideImportPane,
		source: SlideImportSource,
		text: string,
		bytes?: Uint8Array,
		offset = 0,
	): void {
		const slot = this.thumbnailSlotOf(source, text);
		if (!bytes || slot === undefined) return;
		const partId = source.slideParts[slot];
		this.pendingVectorThumbnails.push({ source, slot, partId, compressed: bytes.subarray(offset) });
		this.scheduleVectorThumbnailDraw();
	},

	/** They come in a burst. Between two of them the page handles whatever else the server says. */
	scheduleVectorThumbnailDraw(this: SlideImportPane): void {
		// One timer at most is waiting: with `??=`, ten pictures that arrive together start one,
		// and each run takes one item and sets up the next.
		this.vectorThumbnailTimer ??= app.timerRegistry.setTimeout('slideimportvectorthumbnail', () => {
			// Has to come before the call below, or `??=` would find the old timer and the rest of
			// the queue would wait for another arrival.
			this.vectorThumbnailTimer = undefined;
			const item = this.pendingVectorThumbnails.shift();
			if (this.pendingVectorThumbnails.length) this.scheduleVectorThumbnailDraw();
			// Not awaited, so a slow picture does not hold up the queue, and drawings may overlap.
			if (item) void this.drawVectorThumbnail(item);
		});
	},

	async drawVectorThumbnail(this: SlideImportPane, item: PendingVectorThumbnail): Promise<void> {
		const { source, slot, partId, compressed } = item;
		// Spares the decoding for a slide that has already left the slot. `storeThumbnail` checks
		// again, since the slot can also change during the waits below.
		if (source.slideParts[slot] !== partId) return;
		const thumbnail = await VectorThumbnail.decode(compressed);
		const { width, height } = this.thumbnailPixelSize(source);
		const picture = thumbnail && (await VectorThumbnail.draw(thumbnail, width, height));
		if (picture) storeThumbnail(this, item, { picture });
	},
};

const hasSize = ({ docWidth, docHeight }: SlideImportSource) => docWidth > 0 && docHeight > 0;

/** Unless the slot has another slide by now. */
function storeThumbnail(
	pane: SlideImportPane,
	{ source, slot, partId }: Omit<PendingVectorThumbnail, 'compressed'>,
	thumbnail: SourceThumbnail,
): void {
	// If slot 2 held part "a" when the picture came and holds "b" now, the picture is dropped
	// rather than shown for the wrong slide.
	if (source.slideParts[slot] !== partId) return;
	source.thumbnails.set(slot, thumbnail);
	pane.updateThumbnail(source, slot);
}
