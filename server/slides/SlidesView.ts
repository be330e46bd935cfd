/** One person's view of a presentation or a drawing: the slide it shows, and whether its text is being written. */

import { graphicViewSelection, viewLock } from '../../src/protocol/cursors';
import { setPart, viewPart } from '../../src/protocol/parts';
import { EMPTY, writeRectangle } from '../../src/protocol/rectangles';
import type { Position } from '../text/TextModel';
import { TextView, type WrittenPart } from '../text/TextView';
import type { Person, View } from '../View';
import { SLIDE_WIDTH } from './Slide';
import type { SlidesDocument } from './SlidesDocument';

export class SlidesView extends TextView {
	override isWriting = false;
	/** The ids of slides that are selected together, beside the one that is shown. */
	readonly selected = new Set<string>();

	constructor(
		override readonly document: SlidesDocument,
		slide: WrittenPart,
		...person: Person
	) {
		super(document, slide, ...person);
	}

	/** Shows the slide that many places further on, or the last one there is. */
	turn(steps: number): void {
		const { slides } = this.document;
		const index = slides.findIndex(({ id }) => id === this.part) + steps;
		this.show(slides[Math.max(0, Math.min(index, slides.length - 1))]);
	}

	override show(slide: WrittenPart): void {
		if (slide.id === this.part) return;
		super.show(slide);
		this.isWriting = false;
	}

	stopWriting(): void {
		this.moveTo(this.caret);
		this.isWriting = false;
	}

	override setCaret(position: Position, extendSelection?: boolean): void {
		super.setCaret(position, extendSelection);
		this.isWriting = true;
	}

	override tell(author: View, wasInput: boolean): void {
		if (this.sendNews(setPart.write({ part: this.part }))) this.sendToOthers(this.viewPart());
		const wasWriting = this.told.isWriting;
		super.tell(author, wasInput);
		if (wasWriting !== this.isWriting) for (const line of this.box()) this.sendToOthers(line);
	}

	override introduce(mode: number): string[] {
		return [this.viewPart(), ...super.introduce(mode), ...this.box()];
	}

	private viewPart(): string {
		return viewPart.write({ viewId: this.id, part: this.part });
	}

	/** What others see around the text while it is written. */
	private box(): string[] {
		const { id: viewId, part, layout, text } = this;
		const [left, top] = layout.caretAt({ paragraph: 0, offset: 0 });
		const [, lastTop, , lastHeight] = layout.caretAt(text.end);
		const frame = writeRectangle([left, top, SLIDE_WIDTH - 2 * left, lastTop + lastHeight - top]);
		const rectangle = this.isWriting ? frame : EMPTY;
		return [
			graphicViewSelection.write({ viewId, selection: rectangle, part }),
			viewLock.write({ viewId, rectangle, part, objectId: `text of ${part}`, changed: true }),
		];
	}
}
