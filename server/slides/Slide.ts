/** A slide, or a page of a drawing: its text, its notes, and what people have done with it as a whole. */

import { randomUUID } from 'node:crypto';
import type { SKRSContext2D } from '@napi-rs/canvas';
import { slideViewModes } from '../../src/protocol/parts';
import { PAGE_HEIGHT, PAGE_WIDTH } from '../layout/pages';
import type { PaintArea } from '../OpenDocument';
import { pictureOf } from '../text/pictures';
import { type Edit, TextModel } from '../text/TextModel';
import type { WrittenPart } from '../text/TextView';
import { turnedPicture } from '../tiles/darkGround';
import type { SlideEffects } from './effects';
import { SlideLayout } from './SlideLayout';
import type { StoredSlide } from './stored';

/** Twips: 16 to 9. */
export const SLIDE = { width: 15840, height: 8910 };
/** A sheet of paper, with the slide above its notes. */
export const NOTES_PAGE = { width: PAGE_WIDTH, height: PAGE_HEIGHT };
const PICTURE = { left: 1368, top: 1440, scale: 0.6 };
const ACCENT = { colour: '#116ade', width: 240 };
const FRAME = '#8a94a3';

type SlideLooks = Pick<PaintArea, 'onDark'> & Partial<Pick<PaintArea, 'mode'>>;

export class Slide implements WrittenPart {
	readonly id = randomUUID();
	readonly width = SLIDE.width;
	readonly height = SLIDE.height;
	readonly text: TextModel;
	readonly layout: SlideLayout;
	readonly notes: WrittenPart & { layout: SlideLayout };
	/** As with the pieces of a text, edits that were undone don't count. */
	readonly removed: Edit[] = [];
	readonly hidden: { edit: Edit; on: boolean }[] = [];
	/** Pictures that were put behind the text. */
	readonly backgrounds: { edit: Edit; picture: string }[] = [];
	readonly effectChanges: { edit: Edit; effects: SlideEffects }[] = [];

	constructor(
		private readonly stored: StoredSlide,
		readonly inserted: Edit = {},
	) {
		this.text = new TextModel(stored.paragraphs);
		this.layout = new SlideLayout(this.text.paragraphs, { left: -1260, top: -1260, scale: 1.5 });
		const notes = new TextModel(stored.notes ?? [{ style: 'text', runs: [] }]);
		const layout = new SlideLayout(notes.paragraphs, { left: 0, top: 5960, scale: 1 });
		this.notes = { id: this.id, text: notes, layout };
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

	get effects(): SlideEffects {
		return this.effectChanges.findLast(({ edit }) => !edit.undone)?.effects ?? this.stored.effects ?? {};
	}

	isConcernedBy(edit: Edit): boolean {
		return (
			this.inserted === edit ||
			this.removed.includes(edit) ||
			[...this.hidden, ...this.backgrounds, ...this.effectChanges].some((entry) => entry.edit === edit)
		);
	}

	toStored(): StoredSlide {
		const { isHidden, background, effects, text } = this;
		const notes = this.notes.text.paragraphs;
		const hasNotes = notes.some(({ text }) => text);
		return {
			isHidden,
			background,
			effects,
			paragraphs: text.paragraphs,
			notes: hasNotes ? notes : undefined,
		};
	}

	/** At the top left of the canvas. */
	paint(context: SKRSContext2D, pixelsPerTwip: number, { mode, onDark }: SlideLooks = {}): void {
		if (mode === slideViewModes.notes.mode) this.paintNotesPage(context, pixelsPerTwip, onDark);
		else this.paintSlide(context, pixelsPerTwip, onDark);
	}

	private paintSlide(context: SKRSContext2D, pixelsPerTwip: number, onDark?: boolean): void {
		const [width, height, accent] = [SLIDE.width, SLIDE.height, ACCENT.width].map((twips) =>
			Math.round(twips * pixelsPerTwip),
		);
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
			const image = onDark ? turnedPicture(picture.image) : picture.image;
			context.drawImage(image, (width - across) / 2, (height - down) / 2, across, down);
		}
		this.layout.paint(context, pixelsPerTwip, height, onDark);
		context.restore();
		context.fillStyle = ACCENT.colour;
		context.fillRect(0, 0, accent, height);
	}

	private paintNotesPage(context: SKRSContext2D, pixelsPerTwip: number, onDark?: boolean): void {
		const toPixels = (twips: number) => Math.round(twips * pixelsPerTwip);
		const { left, top, scale } = PICTURE;
		context.fillStyle = 'white';
		context.fillRect(0, 0, toPixels(NOTES_PAGE.width), toPixels(NOTES_PAGE.height));
		this.notes.layout.paint(context, pixelsPerTwip, toPixels(NOTES_PAGE.height), onDark);
		context.translate(toPixels(left), toPixels(top));
		this.paintSlide(context, pixelsPerTwip * scale, onDark);
		context.strokeStyle = FRAME;
		context.strokeRect(0.5, 0.5, toPixels(SLIDE.width * scale), toPixels(SLIDE.height * scale));
	}
}
