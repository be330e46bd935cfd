/** An open presentation or drawing. Its parts are its slides or pages, which go by their ids. */

import type { SKRSContext2D } from '@napi-rs/canvas';
import type { Formats } from '../files/formats';
import { OpenDocument, type PaintArea } from '../OpenDocument';
import type { Person } from '../View';
import { SLIDE_HEIGHT, SLIDE_WIDTH, Slide } from './Slide';
import { SlidesView } from './SlidesView';
import { readSlides, writeSlides } from './stored';

export class SlidesDocument extends OpenDocument<SlidesView> {
	override readonly formats: Formats<SlidesDocument> = new Map();
	readonly slides: Slide[];

	constructor(
		override readonly type: 'presentation' | 'drawing',
		name: string,
		file: string,
		nextNumber: () => number,
	) {
		super(name, nextNumber);
		this.slides = readSlides(file).map((slide) => new Slide(slide));
	}

	override get outline(): string {
		return JSON.stringify(this.slides.map(({ id, isHidden }) => [id, isHidden]));
	}

	override statusFor({ slide }: SlidesView) {
		return {
			width: SLIDE_WIDTH,
			height: SLIDE_HEIGHT,
			partscount: this.slides.length,
			selectedpart: slide.id,
			parts: this.slides.map(({ id, isHidden }) => ({ part: id, visible: isHidden ? 0 : 1 })),
		};
	}

	override paint(context: SKRSContext2D, area: PaintArea): void {
		this.slides.find(({ id }) => id === area.part)?.paint(context, area);
	}

	override write(): string {
		return writeSlides(this.slides.map(({ isHidden, text: { paragraphs } }) => ({ isHidden, paragraphs })));
	}

	protected override makeView(...person: Person): SlidesView {
		return new SlidesView(this, ...person);
	}
}
