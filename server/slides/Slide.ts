/**
 * A slide, or a page of a drawing. Its text is laid out like a page of a text document and then enlarged, so that
 * typing, selecting and painting are the same in both.
 */

import { randomUUID } from 'node:crypto';
import type { SKRSContext2D } from '@napi-rs/canvas';
import { PageLayout } from '../layout/PageLayout';
import { paintPages } from '../layout/paint';
import type { PaintArea } from '../OpenDocument';
import { TextModel } from '../text/TextModel';
import type { StoredSlide } from './stored';

/** Twips: 16 to 9. */
export const SLIDE_WIDTH = 15840;
export const SLIDE_HEIGHT = 8910;
/** From a place on the page to one on the slide. */
const SCALE = 1.5;
const SHIFT = -1260;
const ACCENT = { colour: '#116ade', width: 240 };

export class Slide {
	readonly id = randomUUID();
	readonly text: TextModel;
	readonly pages: PageLayout;
	isHidden: boolean;

	constructor({ isHidden, paragraphs }: StoredSlide) {
		this.isHidden = isHidden;
		this.text = new TextModel(paragraphs);
		this.pages = new PageLayout(this.text.paragraphs);
	}

	paint(context: SKRSContext2D, { x, y, height, pixelsPerTwip }: PaintArea): void {
		const toPixels = (twips: number) => Math.round(twips * pixelsPerTwip);
		context.save();
		context.beginPath();
		context.rect(-x, -y, toPixels(SLIDE_WIDTH), toPixels(SLIDE_HEIGHT));
		context.clip();
		const [left, top] = [x, y].map((pixels) => pixels - toPixels(SHIFT));
		paintPages(context, this.pages, { x: left, y: top, height, pixelsPerTwip: pixelsPerTwip * SCALE });
		context.resetTransform();
		context.fillStyle = ACCENT.colour;
		context.fillRect(-x, -y, toPixels(ACCENT.width), Math.min(height + y, toPixels(SLIDE_HEIGHT)));
		context.restore();
	}
}
