/**
 * Where a text stands on a slide or on its page of notes. It is laid out like a page of a text document and then
 * put into its place, so that typing, selecting and painting are the same everywhere.
 */

import type { SKRSContext2D } from '@napi-rs/canvas';
import type { RawRectangle } from '../../src/protocol/rectangles';
import type { Area } from '../layout/changedArea';
import { PageLayout } from '../layout/PageLayout';
import { paintText } from '../layout/paint';
import type { ParagraphChange, Position, TextParagraph } from '../text/TextModel';
import type { TextLayout } from '../text/TextView';

/** Where the corner of the text's page lies, in twips, and how much it is enlarged. */
interface Place {
	left: number;
	top: number;
	scale: number;
}

export class SlideLayout implements TextLayout {
	private readonly pages: PageLayout;

	constructor(
		paragraphs: readonly TextParagraph[],
		private readonly place: Place,
	) {
		this.pages = new PageLayout(paragraphs);
	}

	update(change: ParagraphChange): Area | undefined {
		const area = this.pages.update(change);
		if (!area) return undefined;
		const [left, top] = this.toSlide(area.left, area.top);
		const [right, bottom] = this.toSlide(area.right, area.bottom);
		return { left: Math.max(0, left), right, top: Math.max(0, top), bottom };
	}

	caretAt(position: Position): RawRectangle {
		return this.enlarge(this.pages.caretAt(position));
	}

	positionAt(x: number, y: number): Position {
		return this.pages.positionAt(this.toPage(x), (y - this.place.top) / this.place.scale);
	}

	positionInNextLine(position: Position, x: number, step: -1 | 1): Position {
		return this.pages.positionInNextLine(position, this.toPage(x), step);
	}

	endsOfLineAt(position: Position): { start: Position; end: Position } {
		return this.pages.endsOfLineAt(position);
	}

	selectionBetween(from: Position, to: Position): RawRectangle[] {
		return this.pages.selectionBetween(from, to).map((rectangle) => this.enlarge(rectangle));
	}

	/** On what is painted there. `height` is that of the slide in pixels. */
	paint(context: SKRSContext2D, pixelsPerTwip: number, height: number, onDark?: boolean): void {
		const { left, top, scale } = this.place;
		const [x, y] = [left, top].map((twips) => Math.round(twips * pixelsPerTwip));
		context.save();
		context.translate(x, y);
		const area = { x: -x, y: -y, height, pixelsPerTwip: pixelsPerTwip * scale, onDark };
		paintText(context, this.pages, area);
		context.restore();
	}

	private toPage(x: number): number {
		return (x - this.place.left) / this.place.scale;
	}

	private toSlide(x: number, y: number): [x: number, y: number] {
		const { left, top, scale } = this.place;
		return [Math.round(x * scale + left), Math.round(y * scale + top)];
	}

	private enlarge([x, y, width, height]: RawRectangle): RawRectangle {
		const { scale } = this.place;
		return [...this.toSlide(x, y), Math.round(width * scale), Math.round(height * scale)];
	}
}
