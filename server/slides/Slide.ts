/** A slide, or a page of a drawing: its text, and what people have done with it as a whole. */

import { randomUUID } from 'node:crypto';
import type { SKRSContext2D } from '@napi-rs/canvas';
import { paintText } from '../layout/paint';
import { pictureOf } from '../text/pictures';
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
	/** Pictures that were put behind the text. */
	readonly backgrounds: { edit: Edit; picture: string }[] = [];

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

	/** The character of a picture. */
	get background(): string | undefined {
		return this.backgrounds.findLast(({ edit }) => !edit.undone)?.picture ?? this.stored.background;
	}

	isConcernedBy(edit: Edit): boolean {
		return (
			this.inserted === edit ||
			this.removed.includes(edit) ||
			[...this.hidden, ...this.backgrounds].some((entry) => entry.edit === edit)
		);
	}

	toStored(): StoredSlide {
		return { isHidden: this.isHidden, background: this.background, paragraphs: this.text.paragraphs };
	}

	/** At the top left of the canvas. */
	paint(context: SKRSContext2D, pixelsPerTwip: number): void {
		const toPixels = (twips: number) => Math.round(twips * pixelsPerTwip);
		const [width, height, shift] = [this.width, this.height, SHIFT].map(toPixels);
		context.save();
		context.beginPath();
		context.rect(0, 0, width, height);
		context.clip();
		context.fillStyle = 'white';
		context.fillRect(0, 0, width, height);
		const picture = pictureOf(this.background ?? '');
		if (picture) {
			// It covers the slide, and keeps its proportions.
			const scale = Math.max(width / picture.width, height / picture.height);
			const [across, down] = [picture.width * scale, picture.height * scale];
			context.drawImage(picture.image, (width - across) / 2, (height - down) / 2, across, down);
		}
		context.translate(shift, shift);
		const text = { x: -shift, y: -shift, height, pixelsPerTwip: pixelsPerTwip * SCALE };
		paintText(context, this.layout.pages, text);
		context.restore();
		context.fillStyle = ACCENT.colour;
		context.fillRect(0, 0, toPixels(ACCENT.width), height);
	}
}
