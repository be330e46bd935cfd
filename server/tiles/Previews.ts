/**
 * Small pictures of the parts of a document, as lists of slides show them. With each letter on a slide everybody asks for a new
 * one: it is drawn once for all, and not with every letter of who types quickly.
 */

import { setTimeout } from 'node:timers/promises';
import { createCanvas } from '@napi-rs/canvas';
import type { OpenDocument, PartArea } from '../OpenDocument';
import { placeKey, type TilePlace } from './TileStore';
import { turnToDraw } from './turns';

export interface Preview {
	/** Numbers it among all that clients hear of the document's looks. */
	wid: number;
	/** PNG. */
	picture: Buffer;
}

interface KeptPreview {
	readonly place: TilePlace;
	drawnAt: number;
	/** None where the document looks different since. */
	preview?: Promise<Preview>;
	isDrawn: boolean;
}

/** Milliseconds between two pictures of the same. */
const PAUSE = 200;
const MOST_KEPT = 200;
/** Pixels. Larger ones are for one person, and take megabytes. */
const LARGEST_KEPT = 100_000;

export class Previews {
	private readonly kept = new Map<string, KeptPreview>();

	constructor(private readonly document: Pick<OpenDocument, 'paint' | 'nextNumber'>) {}

	get(place: TilePlace): Promise<Preview> {
		const key = placeKey(place);
		const kept = this.kept.get(key) ?? { place, drawnAt: 0, isDrawn: false };
		if (place.width * place.height <= LARGEST_KEPT) this.kept.set(key, kept);
		if (this.kept.size > MOST_KEPT) this.kept.delete(this.kept.keys().next().value!);
		kept.preview ??= this.draw(kept);
		return kept.preview;
	}

	/** The document looks different there. A picture that is still to be drawn shows that anyway. */
	invalidate({ part, mode }: PartArea): void {
		for (const kept of this.kept.values()) {
			const { place } = kept;
			if (place.part === part && (place.mode ?? 0) === (mode ?? place.mode ?? 0)) forget(kept);
		}
	}

	clear(): void {
		this.kept.clear();
	}

	private async draw(kept: KeptPreview): Promise<Preview> {
		const pause = kept.drawnAt + PAUSE - Date.now();
		if (pause > 0) await setTimeout(pause);
		await turnToDraw();
		kept.drawnAt = Date.now();
		kept.isDrawn = true;
		try {
			const { width, height, tileposx, tileposy, tilewidth, mode = 0, ...place } = kept.place;
			const canvas = createCanvas(width, height);
			const pixelsPerTwip = width / tilewidth;
			const [x, y] = [tileposx, tileposy].map((twips) => Math.round(twips * pixelsPerTwip));
			const twipsPerPixel = tilewidth / width;
			const area = { ...place, mode, x, y, width, height, pixelsPerTwip, twipsPerPixel };
			this.document.paint(canvas.getContext('2d'), area);
			const wid = this.document.nextNumber();
			return { wid, picture: await canvas.encode('png') };
		} catch (failure) {
			forget(kept);
			throw failure;
		}
	}
}

function forget(kept: KeptPreview): void {
	if (!kept.isDrawn) return;
	kept.isDrawn = false;
	kept.preview = undefined;
}
