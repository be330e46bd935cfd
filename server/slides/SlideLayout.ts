/**
 * Where a text stands on a slide or on its page of notes. It is laid out like a page of a text document and then
 * put into its place, so that typing, selecting and painting are the same everywhere.
 */

import { Range2D } from '../../src/geometry/Range2D';
import type { RawRectangle } from '../../src/protocol/rectangles';
import type { Area } from '../layout/changedArea';
import { PageLayout } from '../layout/PageLayout';
import { letterPage, MARGIN } from '../layout/pages';
import type { ParagraphChange, Position, TextParagraph } from '../text/TextModel';
import type { TextLayout } from '../text/TextView';

/** Where text may stand, in twips of the slide. */
export interface TextBox {
	left: number;
	top: number;
	width: number;
	height: number;
}

/** How much of the room that the text leaves free stands above it. */
const anchors = { top: 0, middle: 0.5, bottom: 1 };
export type Anchor = keyof typeof anchors;

/** Twips. */
const CARET_ROOM = 30;

/** Letters are larger on slides than on paper. */
const ON_SLIDES = 1.5;

export class SlideLayout implements TextLayout {
	readonly pages: PageLayout;
	/** Where the corner of the text's page lies, in twips. */
	readonly place: { left: number; top: number; scale: number };

	constructor(
		private readonly paragraphs: readonly TextParagraph[],
		private readonly box: TextBox,
		private readonly anchor: Anchor = 'top',
		scale = ON_SLIDES,
	) {
		const text = { ...letterPage.text, right: MARGIN + box.width / scale };
		this.pages = new PageLayout(paragraphs, { ...letterPage, text });
		this.place = { left: box.left - MARGIN * scale, top: 0, scale };
		this.anchorText();
	}

	/** What the text covers, which may be more than its box. */
	get range(): Range2D {
		const { left, top, width, height } = this.box;
		const bottom = this.toSlide(0, this.pages.bottom)[1];
		return new Range2D(left, Math.min(top, this.top), left + width, Math.max(top + height, bottom));
	}

	/** Of its longest line, with room for a caret behind it. */
	get textWidth(): number {
		const widths = this.paragraphs.map(({ text }, paragraph) => {
			const [left, top] = this.pages.caretAt({ paragraph, offset: 0 });
			const [right, bottom] = this.pages.caretAt({ paragraph, offset: text.length });
			return top === bottom ? (right - left) * this.place.scale + CARET_ROOM : this.box.width;
		});
		return Math.max(...widths);
	}

	get textHeight(): number {
		return (this.pages.bottom - MARGIN) * this.place.scale;
	}

	update(change: ParagraphChange): Area | undefined {
		const before = this.range;
		const area = this.pages.update(change);
		if (!area) return undefined;
		if (this.anchorText()) {
			const { minX: left, minY: top, maxX: right, maxY: bottom } = this.range.union(before);
			return { left, top, right, bottom };
		}
		const [left, top] = this.toSlide(area.left, area.top);
		const [right, bottom] = this.toSlide(area.right, area.bottom);
		return { left: Math.max(0, left), right, top: Math.max(0, top), bottom };
	}

	/** Where the first line begins. */
	private get top(): number {
		return this.place.top + MARGIN * this.place.scale;
	}

	/** True when the text stands elsewhere now. */
	private anchorText(): boolean {
		const { box, place, anchor } = this;
		const free = box.height - this.textHeight;
		const top = box.top + free * anchors[anchor] - MARGIN * place.scale;
		const hasMoved = top !== place.top;
		place.top = top;
		return hasMoved;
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
