/** The text of an object on a slide, for who writes in it. */

import type { Matrix2D } from '../../src/geometry/Matrix2D';
import { Range2D } from '../../src/geometry/Range2D';
import type { RawRectangle } from '../../src/protocol/rectangles';
import type { Slide } from '../slides/Slide';
import type { Position, TextModel } from '../text/TextModel';
import type { TextLayout, WrittenPart } from '../text/TextView';
import type { PageObject } from './PageObject';
import { placeOf } from './places';

export class ObjectText implements WrittenPart {
	constructor(
		readonly slide: Slide,
		readonly object: PageObject,
	) {}

	/** Of the slide: the part that the view is at. */
	get id(): string {
		return this.slide.id;
	}

	get objectId(): number {
		return this.object.id;
	}

	/** It stands on each slide, and can be written in without being selected. */
	get isOfSlide(): boolean {
		return this.object === this.slide.objects.text;
	}

	get text(): TextModel {
		return this.object.text!;
	}

	get layout(): TextLayout {
		const { fields, layout } = this.object;
		const { turn } = placeOf(fields.transform) ?? {};
		return turn ? new TurnedLayout(layout!, turn) : layout!;
	}
}

/** The text stands upright in its layout, and turned on the page. */
class TurnedLayout implements TextLayout {
	constructor(
		private readonly upright: TextLayout,
		private readonly turn: Matrix2D,
	) {}

	caretAt(position: Position): RawRectangle {
		return this.around(this.upright.caretAt(position));
	}

	positionAt(x: number, y: number): Position {
		const place = this.turn.invert()!.apply(x, y);
		return this.upright.positionAt(place.x, place.y);
	}

	positionInNextLine(position: Position, x: number, step: -1 | 1): Position {
		// It is a place on the page, in the line of the caret.
		const [, top, , height] = this.caretAt(position);
		const column = this.turn.invert()!.apply(x, top + height / 2).x;
		return this.upright.positionInNextLine(position, column, step);
	}

	endsOfLineAt(position: Position): { start: Position; end: Position } {
		return this.upright.endsOfLineAt(position);
	}

	selectionBetween(from: Position, to: Position): RawRectangle[] {
		return this.upright.selectionBetween(from, to).map((rectangle) => this.around(rectangle));
	}

	private around([x, y, width, height]: RawRectangle): RawRectangle {
		const box = new Range2D(x, y, x + width, y + height).transform(this.turn);
		return [box.minX, box.minY, box.width, box.height].map(Math.round) as RawRectangle;
	}
}
