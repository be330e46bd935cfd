/** One person's view of a presentation or a drawing: the slide it shows. */

import { viewPart } from '../../src/protocol/parts';
import { type Person, View } from '../View';
import type { Slide } from './Slide';
import type { SlidesDocument } from './SlidesDocument';

export class SlidesView extends View {
	slide: Slide;

	constructor(
		override readonly document: SlidesDocument,
		...person: Person
	) {
		super(document, ...person);
		this.slide = document.slides[0];
	}

	override tell(): void {}

	override introduce(): string[] {
		return [viewPart.write({ viewId: this.id, part: this.slide.id })];
	}
}
