/**
 * Where the text of a slide stands. It is laid out like a page of a text document and then enlarged, so that
 * typing, selecting and painting are the same in both.
 */

import type { RawRectangle } from '../../src/protocol/rectangles';
import type { Area } from '../layout/changedArea';
import { PageLayout } from '../layout/PageLayout';
import type { ParagraphChange, Position, TextParagraph } from '../text/TextModel';
import type { TextLayout } from '../text/TextView';

/** From a place on the page to the one on the slide, in twips. */
export const SCALE = 1.5;
export const SHIFT = -1260;

const toSlide = (twips: number) => Math.round(twips * SCALE + SHIFT);
const toPage = (twips: number) => (twips - SHIFT) / SCALE;

export class SlideLayout implements TextLayout {
	readonly pages: PageLayout;

	constructor(paragraphs: readonly TextParagraph[]) {
		this.pages = new PageLayout(paragraphs);
	}

	update(change: ParagraphChange): Area | undefined {
		const area = this.pages.update(change);
		if (!area) return undefined;
		const [left, right, top, bottom] = [area.left, area.right, area.top, area.bottom].map(toSlide);
		return { left: Math.max(0, left), right, top: Math.max(0, top), bottom };
	}

	caretAt(position: Position): RawRectangle {
		return enlarge(this.pages.caretAt(position));
	}

	positionAt(x: number, y: number): Position {
		return this.pages.positionAt(toPage(x), toPage(y));
	}

	positionInNextLine(position: Position, x: number, step: -1 | 1): Position {
		return this.pages.positionInNextLine(position, toPage(x), step);
	}

	endsOfLineAt(position: Position): { start: Position; end: Position } {
		return this.pages.endsOfLineAt(position);
	}

	selectionBetween(from: Position, to: Position): RawRectangle[] {
		return this.pages.selectionBetween(from, to).map(enlarge);
	}
}

function enlarge([x, y, width, height]: RawRectangle): RawRectangle {
	return [toSlide(x), toSlide(y), Math.round(width * SCALE), Math.round(height * SCALE)];
}
