/** What a chart is drawn on: it takes twips from the chart's upper left corner, however that is turned. */

import { Matrix2D } from '../../../src/geometry/Matrix2D';
import type { PathPolygon } from '../../../src/geometry/paths/PathGeometry';
import type { Range2D } from '../../../src/geometry/Range2D';
import type { LineValues, Primitive } from '../../../src/protocol/vectors/primitives';
import { widthOf } from '../../layout/fonts';
import { SlideLayout } from '../../slides/SlideLayout';
import { withLook } from '../../text/looks/letterLooks';
import type { Alignment } from '../../text/looks/paragraphLooks';
import { TextModel } from '../../text/TextModel';
import type { ObjectFields } from '../fields';
import { fillOf } from '../kinds/fills';
import { lineOf } from '../kinds/lines';
import { textOf } from '../kinds/texts';
import { alongPath } from '../paths';
import { type Place, placeOf, textBoxOf } from '../places';

export interface Point {
	x: number;
	y: number;
}

interface LetterPlace {
	alignment?: Alignment;
	anchor?: 'top' | 'middle' | 'bottom';
	/** Of the chart's other letters. */
	scale?: number;
	/** The colour that it stands on, where that isn't the chart's. */
	on?: string;
}

const TWIPS_PER_POINT = 20;
/** Points. */
const [SMALLEST, LARGEST] = [6, 24];
/** Twips of the chart for each point of its letters. */
const ROOM_PER_POINT = 560;

export class Paper {
	readonly width: number;
	readonly height: number;
	/** Of its letters, in points. */
	private readonly size: number;
	private readonly onto: Matrix2D;

	constructor(
		{ upright, matrix }: Place,
		private readonly ground: string | undefined,
	) {
		const { width, height } = upright;
		[this.width, this.height] = [Math.max(1, width), Math.max(1, height)];
		this.onto = Matrix2D.IDENTITY.scale(1 / this.width, 1 / this.height).then(matrix);
		const size = Math.min(width, height * 1.5) / ROOM_PER_POINT;
		this.size = Math.round(Math.max(SMALLEST, Math.min(LARGEST, size)));
	}

	/** The height of a line of letters. */
	get line(): number {
		return this.size * TWIPS_PER_POINT * 1.25;
	}

	box(box: Range2D, color: string, shape?: string): ObjectFields {
		const transform = Matrix2D.fromRange(box).then(this.onto).toArray();
		return { kind: 'shape', shape, fill: { color }, transform };
	}

	area(points: readonly Point[], color: string): ObjectFields {
		const path: PathPolygon[] = [{ closed: true, points: points.map(({ x, y }) => this.onto.apply(x, y)) }];
		return { kind: 'shape', fill: { color }, ...alongPath(path) };
	}

	paint(shape: ObjectFields): Primitive[] {
		const place = placeOf(shape.transform);
		return place ? fillOf(shape, place) : [];
	}

	stroke(points: readonly Point[], line: LineValues): Primitive[] {
		return lineOf({ kind: 'line', line, path: [{ points: [...points] }] }, placeOf(this.onto)!);
	}

	widthOf(text: string, scale = 1): number {
		const size = this.size * TWIPS_PER_POINT * scale;
		return Array.from(text).reduce((width, character) => width + widthOf(character, 0, size), 0);
	}

	/** As much of it as there is room for. */
	cut(text: string, width: number, scale = 1): string {
		if (this.widthOf(text, scale) <= width) return text;
		let room = width - this.widthOf('…', scale);
		let fitting = '';
		for (const letter of text) {
			room -= this.widthOf(letter, scale);
			if (room < 0) break;
			fitting += letter;
		}
		return fitting && `${fitting.trimEnd()}…`;
	}

	/** The same over two lines. */
	fold(text: string, width: number): string[] {
		const [first, ...others] = text.split(/\s+/);
		const lines = [first];
		for (const word of others) {
			const longer = `${lines.at(-1)} ${word}`;
			if (lines.length < 2 && this.widthOf(longer) > width) lines.push(word);
			else lines[lines.length - 1] = longer;
		}
		return lines.map((line) => this.cut(line, width));
	}

	/** Lines that have been made to fit. */
	write(lines: readonly string[], box: Range2D, place: LetterPlace = {}): Primitive[] {
		const { alignment = 'center', anchor = 'middle', scale = 1, on = this.ground } = place;
		// What just fits isn't to be broken for a fraction of a twip.
		const room = alignment === 'center' ? box.expand(this.line / 4, 0) : box;
		const transform = Matrix2D.fromRange(room).then(this.onto).toArray();
		const own = placeOf(transform);
		if (!own || !lines.some(Boolean)) return [];
		const marks = withLook(0, { size: Math.round(this.size * scale) });
		const { paragraphs } = new TextModel(
			lines.map((text) => ({ style: 'text', alignment, above: 0, below: 0, runs: [{ text, marks }] })),
		);
		const layout = new SlideLayout(paragraphs, textBoxOf(transform), anchor, 1);
		return textOf({ kind: 'text', ...(on && { fill: { color: on } }) }, own, layout);
	}
}
