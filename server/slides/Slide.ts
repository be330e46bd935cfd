/** A slide, or a page of a drawing: its text, and what people have done with it as a whole. */

import { randomUUID } from 'node:crypto';
import type { SKRSContext2D } from '@napi-rs/canvas';
import { paintPages } from '../layout/paint';
import { type Edit, TextModel } from '../text/TextModel';
import type { WrittenPart } from '../text/TextView';
import { SCALE, SHIFT, SlideLayout } from './SlideLayout';
import type { StoredSlide } from './stored';

/** Twips: 16 to 9. */
export const SLIDE_WIDTH = 15840;
export const SLIDE_HEIGHT = 8910;
const ACCENT = { colour: '#116ade', width: 240 };

export class Slide implements WrittenPart {
	readonly id = randomUUID();
	readonly width = SLIDE_WIDTH;
	readonly height = SLIDE_HEIGHT;
	readonly text: TextModel;
	readonly layout: SlideLayout;
	/** As with the pieces of a text, edits that were undone don't count. */
	readonly removed: Edit[] = [];
	readonly hidden: { edit: Edit; on: boolean }[] = [];

	constructor(
		private readonly stored: StoredSlide,
		readonly inserted: Edit = {},
	) {
		this.text = new TextModel(stored.paragraphs);
		this.layout = new SlideLayout(this.text.paragraphs);
	}

	get isGone(): boolean {
		return Boolean(this.inserted.undone) || this.removed.some((edit) => !edit.undone);
	}

	/** Left out when the presentation runs. */
	get isHidden(): boolean {
		return this.hidden.findLast(({ edit }) => !edit.undone)?.on ?? this.stored.isHidden;
	}

	isConcernedBy(edit: Edit): boolean {
		return (
			this.inserted === edit ||
			this.removed.includes(edit) ||
			this.hidden.some((entry) => entry.edit === edit)
		);
	}

	toStored(): StoredSlide {
		return { isHidden: this.isHidden, paragraphs: this.text.paragraphs };
	}

	/** At the top left of the canvas. */
	paint(context: SKRSContext2D, pixelsPerTwip: number): void {
		const toPixels = (twips: number) => Math.round(twips * pixelsPerTwip);
		const [width, height, shift] = [this.width, this.height, SHIFT].map(toPixels);
		context.save();
		context.beginPath();
		context.rect(0, 0, width, height);
		context.clip();
		const text = { x: -shift, y: -shift, height, pixelsPerTwip: pixelsPerTwip * SCALE };
		paintPages(context, this.layout.pages, text);
		context.restore();
		context.fillStyle = ACCENT.colour;
		context.fillRect(0, 0, toPixels(ACCENT.width), height);
	}
}
