/**
 * The pictures and fonts of pages that are drawn from their objects. Each is asked for once; until it is there, text
 * shows in a font of the browser, and an object whose picture was replaced keeps the one before.
 */

import { app } from '../../core/app';
import type { RequestTracker } from '../../core/RequestTracker';
import {
	fontRequest,
	pictureRequest,
	type VectorEntry,
	type VectorGraphics,
} from '../../protocol/vectors/pages';
import type { Primitive } from '../../protocol/vectors/primitives';
import { engineFamily } from '../../vector/text/fonts';
import type { Bitmap } from '../../vector/VectorPrimitiveRenderer';
import { VectorResourceWalker } from './VectorResourceWalker';

export class VectorResources {
	/** Those that can't be had are there too, without a picture. */
	private readonly bitmaps = new Map<number, HTMLImageElement | undefined>();
	private readonly gifs = new Set<number>();
	/** Of a picture that moves, the frame that is drawn now. */
	drawnInstead?: ReadonlyMap<number, Bitmap>;
	/** For a picture that is still to come, the one shown until then. */
	private readonly standIns = new Map<number, number>();
	private readonly fonts = new Map<string, FontFace | undefined>();
	/** Grows with each picture or font that arrives. */
	version = 0;
	private isDiscarded = false;

	constructor(
		private readonly requests: RequestTracker<string>,
		private readonly onArrival: () => void,
	) {}

	/** Asks for what the objects use and isn't there. */
	request(objects: Iterable<VectorEntry>): void {
		const [checksums, fontIds] = [new Set<number>(), new Set<string>()];
		new VectorResourceWalker(checksums, fontIds).walkObjects(objects);
		for (const checksum of checksums) {
			if (!this.bitmaps.has(checksum)) this.send(pictureKey(checksum), pictureRequest(checksum));
		}
		for (const fontId of fontIds) {
			if (!this.fonts.has(fontId)) this.send(fontKey(fontId), fontRequest(fontId));
		}
	}

	/** Only the very picture that is named. */
	imageFor(checksum: number): HTMLImageElement | undefined {
		return this.bitmaps.get(checksum);
	}

	/** The address of a picture that may move, as long as it is held. */
	gifAddressOf(checksum: number): string | undefined {
		return this.gifs.has(checksum) ? this.bitmaps.get(checksum)?.src : undefined;
	}

	/** The picture of this checksum, or what stands in for it. */
	readonly bitmapToDraw = (checksum: number): Bitmap | undefined =>
		this.drawnInstead?.get(checksum) ??
		this.bitmaps.get(checksum) ??
		this.bitmaps.get(this.standIns.get(checksum)!);

	readonly isFontLoaded = (fontId: string): boolean => this.fonts.get(fontId)?.status === 'loaded';

	/** A new object takes the place of an old one: its pictures show those of the old one until they come. */
	noteStandIns(before: VectorEntry | undefined, after: VectorEntry): void {
		if (!before) return;
		const old = picturesOf(before.primitives);
		for (const [index, checksum] of picturesOf(after.primitives).entries()) {
			const shown = old[index];
			if (shown === undefined || shown === checksum || this.bitmaps.get(checksum)) continue;
			const standIn = this.bitmaps.get(shown) ? shown : this.standIns.get(shown);
			if (standIn !== undefined) this.standIns.set(checksum, standIn);
		}
	}

	async take({ checksum, fontId, mime }: VectorGraphics, bytes?: Uint8Array): Promise<void> {
		const hasBytes = bytes !== undefined && bytes.length > 0;
		if (typeof checksum === 'number') {
			await this.takePicture(checksum, hasBytes ? new Blob([bytes as BlobPart], { type: mime }) : undefined);
		} else if (typeof fontId === 'string') {
			await this.takeFont(fontId, hasBytes ? (bytes.slice().buffer as ArrayBuffer) : undefined);
		}
	}

	/** These objects were let go of. Pictures that no other shows go along, and are asked for again with them. */
	release(objects: Iterable<VectorEntry>, others: () => Iterable<VectorEntry>): void {
		const released = picturesOfAll(objects);
		if (!released.size) return;
		const kept = picturesOfAll(others());
		for (const checksum of released) {
			const image = kept.has(checksum) ? undefined : this.bitmaps.get(checksum);
			if (!image) continue;
			URL.revokeObjectURL(image.src);
			this.bitmaps.delete(checksum);
			this.gifs.delete(checksum);
		}
	}

	/** For good. What is still being decoded goes as it arrives. */
	discard(): void {
		this.isDiscarded = true;
		for (const font of this.fonts.values()) if (font) document.fonts.delete(font);
		for (const image of this.bitmaps.values()) if (image) URL.revokeObjectURL(image.src);
		this.fonts.clear();
		this.bitmaps.clear();
		this.standIns.clear();
	}

	private async takePicture(checksum: number, content?: Blob): Promise<void> {
		let image: HTMLImageElement | undefined;
		if (content) {
			image = new Image();
			image.src = await addressOf(content);
			try {
				await image.decode();
			} catch {
				app.console.warn(`A picture of the document is damaged: ${checksum}`);
				URL.revokeObjectURL(image.src);
				image = undefined;
			}
		} else app.console.warn(`The server lacks a picture of the document: ${checksum}`);
		this.bitmaps.set(checksum, image);
		if (image) this.standIns.delete(checksum);
		if (image && content?.type === 'image/gif') this.gifs.add(checksum);
		this.arrived(pictureKey(checksum));
	}

	private async takeFont(fontId: string, content?: ArrayBuffer): Promise<void> {
		let font: FontFace | undefined;
		if (content) {
			font = new FontFace(engineFamily(fontId), content);
			// First: only then does the page tell that its fonts have changed.
			document.fonts.add(font);
			try {
				await font.load();
			} catch {
				app.console.warn(`A font of the document is damaged: ${fontId}`);
				document.fonts.delete(font);
				font = undefined;
			}
		} else app.console.warn(`The server lacks a font of the document: ${fontId}`);
		this.fonts.set(fontId, font);
		this.arrived(fontKey(fontId));
	}

	private arrived(key: string): void {
		if (this.isDiscarded) {
			this.discard();
			return;
		}
		this.requests.answered(key);
		this.version++;
		this.onArrival();
	}

	private send(key: string, message: string): void {
		this.requests.request(key, () => app.socket.sendMessage(message));
	}
}

const pictureKey = (checksum: number) => `picture ${checksum}`;
const fontKey = (fontId: string) => `font ${fontId}`;

function picturesOfAll(objects: Iterable<VectorEntry>): ReadonlySet<number> {
	const checksums = new Set<number>();
	new VectorResourceWalker(checksums, new Set()).walkObjects(objects);
	return checksums;
}

/** In the order in which they stand there. */
function picturesOf(primitives: readonly Primitive[] | undefined): number[] {
	const checksums = new Set<number>();
	new VectorResourceWalker(checksums, new Set()).walkPrimitives(primitives);
	return [...checksums];
}

/** Who draws an SVG has to see by its address that it is one: it stays sharp at any size. */
async function addressOf(picture: Blob): Promise<string> {
	const { type } = picture;
	if (type !== 'image/svg+xml') return URL.createObjectURL(picture);
	return `data:${type},${encodeURIComponent(await picture.text())}`;
}
