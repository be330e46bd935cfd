/** An open presentation or drawing. Its parts are its slides or pages, which go by their ids. */

import type { SKRSContext2D } from '@napi-rs/canvas';
import { slideFormats } from '../files/formats';
import { OpenDocument, type PaintArea } from '../OpenDocument';
import type { Edit } from '../text/TextModel';
import type { PartPosition } from '../text/TextView';
import type { Person } from '../View';
import { SLIDE_HEIGHT, SLIDE_WIDTH, Slide } from './Slide';
import { SlidesView } from './SlidesView';
import { readSlides, type StoredSlide, writeSlides } from './stored';

export class SlidesDocument extends OpenDocument<SlidesView> {
	override readonly formats = slideFormats;
	/** Those that were deleted too: somebody may undo it. */
	private readonly all: Slide[];

	constructor(
		override readonly type: 'presentation' | 'drawing',
		name: string,
		file: string,
		nextNumber: () => number,
	) {
		super(name, nextNumber);
		this.all = readSlides(file).map((slide) => this.open(new Slide(slide)));
	}

	/** There is always one. */
	get slides(): Slide[] {
		const slides = this.all.filter(({ isGone }) => !isGone);
		return slides.length ? slides : this.all.slice(0, 1);
	}

	override get outline(): string {
		return JSON.stringify(this.slides.map(({ id, isHidden }) => [id, isHidden]));
	}

	override hasPart(part: string): boolean {
		return this.slides.some(({ id }) => id === part);
	}

	override statusFor({ part, selected }: SlidesView) {
		const { slides } = this;
		return {
			width: SLIDE_WIDTH,
			height: SLIDE_HEIGHT,
			partscount: slides.length,
			selectedpart: part,
			parts: slides.map(({ id, isHidden }) => ({
				part: id,
				visible: isHidden ? 0 : 1,
				selected: selected.has(id) ? 1 : 0,
			})),
		};
	}

	override paint(context: SKRSContext2D, { part, x, y, pixelsPerTwip }: PaintArea): void {
		context.translate(-x, -y);
		this.all.find(({ id }) => id === part)?.paint(context, pixelsPerTwip);
	}

	override write(): string {
		return writeSlides(this.slides.map((slide) => slide.toStored()));
	}

	/** Puts a slide at an index. */
	insert(edit: Edit, index: number, stored: StoredSlide): Slide {
		const slide = this.open(new Slide(stored, edit));
		const next = this.slides[index];
		this.all.splice(next ? this.all.indexOf(next) : this.all.length, 0, slide);
		this.noteEdit();
		return slide;
	}

	/** The last one stays. */
	remove(edit: Edit, slide: Slide): boolean {
		if (this.slides.length < 2) return false;
		slide.removed.push(edit);
		this.leaveGoneSlides();
		this.noteEdit();
		return true;
	}

	hide(edit: Edit, slide: Slide, on: boolean): void {
		slide.hidden.push({ edit, on });
		this.noteEdit();
	}

	setBackground(edit: Edit, slide: Slide, picture: string): void {
		slide.backgrounds.push({ edit, picture });
		this.noteWhole(slide);
		this.noteEdit();
	}

	setUndone(edit: Edit, undone: boolean): PartPosition | undefined {
		edit.undone = undone;
		let place: PartPosition | undefined;
		for (const slide of this.all) {
			const position = slide.text.setUndone(edit, undone);
			if (position || slide.isConcernedBy(edit)) place = { part: slide, position };
			if (slide.backgrounds.some((entry) => entry.edit === edit)) this.noteWhole(slide);
		}
		if (place) this.noteEdit();
		this.leaveGoneSlides();
		return place && this.slides.includes(place.part as Slide) ? place : place && { part: this.slides[0] };
	}

	protected override makeView(...person: Person): SlidesView {
		return new SlidesView(this, this.slides[0], ...person);
	}

	private open(slide: Slide): Slide {
		slide.text.onChange = (change) => {
			const area = slide.layout.update(change);
			if (area) this.noteChange({ ...area, part: slide.id });
			this.noteEdit();
		};
		return slide;
	}

	private noteWhole({ id, width, height }: Slide): void {
		this.noteChange({ part: id, left: 0, top: 0, right: width, bottom: height });
	}

	/** Whoever is on a slide that has gone comes to the one before it. */
	private leaveGoneSlides(): void {
		const { slides } = this;
		for (const view of this.views.values()) {
			if (this.hasPart(view.part)) continue;
			const at = this.all.findIndex(({ id }) => id === view.part);
			view.show(this.all.slice(0, at).findLast((slide) => slides.includes(slide)) ?? slides[0]);
		}
	}
}
