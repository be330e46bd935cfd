/**
 * Runs of text: letters of one look, each of which stands where the engine has put it, whatever font the browser has for
 * them. Words are as wide as in the engine; within a word the browser joins and places the letters.
 */

import { Matrix2D } from '../../geometry/Matrix2D';
import type { RunPrimitive } from '../../protocol/vectors/primitives';
import { type Context, keepState, pathOf, states } from '../canvases';
import { parse } from '../colors/VectorColors';
import { VectorScratchCanvases } from '../effects/VectorScratchCanvases';
import { kind } from '../kind';
import type { VectorPrimitiveRenderer } from '../VectorPrimitiveRenderer';
import { cssFont, DEFAULT_SIZE, resolveFontFamily } from './fonts';

/** The canvas is set up for a run. */
export interface TextFrame {
	/** Where the run begins on its baseline, in the canvas's units. */
	x: number;
	y: number;
	fontSize: number;
	/** From the run's units along the baseline to the canvas's. */
	advanceScale: number;
	text: string;
	font: string;
}

/** Where each UTF-16 unit begins, behind the run's start, in the canvas's units. */
type StartOf = (unit: number) => number;

/** No browser has canvas fonts of any size: larger letters are drawn at this one, and scaled. */
export const LARGEST_FONT = 1000;
/** In parts of the font size: nobody sees so small a difference at any zoom. */
const UNSEEN = 1 / 1000;

export const runs = {
	_renderTextSimplePortion(this: VectorPrimitiveRenderer, context: Context, run: RunPrimitive): void {
		this._fillTextHighlight(context, run);
		this._renderTextEffects(context, run, (color) => {
			this._fillTextRun(context, run, color ?? this._textColor(run));
		});
	},

	/** In just the colour that it has, on a dark view too. */
	_fillTextHighlight(this: VectorPrimitiveRenderer, context: Context, run: RunPrimitive): void {
		const { highlight, fillcolor } = run;
		if (!highlight?.path || !fillcolor || !parse(fillcolor)) return;
		context.fillStyle = fillcolor;
		context.fill(pathOf(highlight, highlight.path));
	},

	_fillTextRun(this: VectorPrimitiveRenderer, context: Context, run: RunPrimitive, color: string): void {
		const draw = () => {
			const frame = this._setupTextFrame(context, run);
			if (!frame) return;
			context.fillStyle = color;
			this._drawTextRun(context, run, frame);
		};
		// To keep the state takes as long as to draw most runs. Their text does it once for all that leave it as it is.
		if (this._textContext === context && isPlain(run)) draw();
		else keepState(context, draw);
	},

	/** As runs need it, unless they say otherwise: others draw on the same canvas. */
	_setupTextState(this: VectorPrimitiveRenderer, context: Context): void {
		context.textAlign = 'left';
		context.textBaseline = 'alphabetic';
		context.direction = 'ltr';
		this._textFont.font = '';
	},

	/** None where there is nothing to draw. The caller puts the canvas's state back. */
	_setupTextFrame(this: VectorPrimitiveRenderer, context: Context, run: RunPrimitive): TextFrame | undefined {
		const { fontSize: size = DEFAULT_SIZE } = run;
		const text = pieceOf(run);
		if (!text || !(size > 0)) return undefined;
		const fontSize = Math.min(size, LARGEST_FONT);
		const override = this._textOverride;
		const family = override?.family ?? resolveFontFamily(run, this._fontLoaded);
		const font = cssFont(fontSize === size ? run : { ...run, fontSize }, family, override);
		if (this._textContext !== context) this._setupTextState(context);
		// To set the same one again takes as long as to draw a short run.
		const { restored } = states;
		if (this._textFont.font !== font || this._textFont.restored !== restored) {
			context.font = font;
			this._textFont = { font, restored };
		}
		const matrix = Matrix2D.fromArray(run.matrix) ?? new Matrix2D(size, 0, 0, size, 0, 0);
		const { a, b, c, d, e, f } = matrix;
		if (b === 0 && c === 0 && a === fontSize && d === fontSize)
			return { x: e, y: f, fontSize, advanceScale: 1, text, font };
		matrix.applyTo(context);
		context.scale(1 / fontSize, 1 / fontSize);
		const length = Math.hypot(a, b);
		return { x: 0, y: 0, fontSize, advanceScale: length ? fontSize / length : 1, text, font };
	},

	_drawTextRun(this: VectorPrimitiveRenderer, context: Context, run: RunPrimitive, frame: TextFrame): void {
		const { x, y, text, advanceScale } = frame;
		if (run.rtl) context.direction = 'rtl';
		const ends = _advanceDistances(run, text);
		if (!ends) {
			context.fillText(text, x, y);
			return;
		}
		const startOf: StartOf = (unit) => (unit ? ends[unit - 1] * advanceScale : 0);
		const { upright, rtl } = run;
		if (upright?.length) {
			this._drawVerticalRun(context, upright, frame, startOf, halfAPixel(context));
			return;
		}
		const difference = this._differenceFrom(context, run, frame, startOf(text.length));
		// Most fit so well that nobody has to ask how large a pixel is.
		if (difference < frame.fontSize * UNSEEN || difference <= halfAPixel(context))
			context.fillText(text, x, y);
		else this._drawWords(context, frame, 0, text.length, startOf, halfAPixel(context), rtl);
	},

	_drawWords(
		this: VectorPrimitiveRenderer,
		context: Context,
		{ x, y, text }: TextFrame,
		from: number,
		to: number,
		startOf: StartOf,
		tolerance: number,
		rtl = false,
	): void {
		for (const word of _words(text.slice(from, to))) {
			const [first, last] = [from + word[0], from + word[1]];
			const [start, end] = [startOf(first), startOf(last)];
			const left = x + (rtl ? startOf(text.length) - end : start);
			this._drawStretched(context, text.slice(first, last), left, y, end - start, tolerance);
		}
	},

	_drawStretched(
		this: VectorPrimitiveRenderer,
		context: Context,
		text: string,
		x: number,
		y: number,
		width: number,
		tolerance: number,
	): void {
		const measured = this._widthLike(context, text, width);
		if (!(measured > 0) || Math.abs(measured - width) <= tolerance) {
			context.fillText(text, x, y);
			return;
		}
		keepState(context, () => {
			context.translate(x, y);
			context.scale(width / measured, 1);
			context.fillText(text, 0, 0);
		});
	},

	/** Its baseline runs down the page. Letters of some scripts stand upright in it, the others lie along it. */
	_drawVerticalRun(
		this: VectorPrimitiveRenderer,
		context: Context,
		upright: NonNullable<RunPrimitive['upright']>,
		frame: TextFrame,
		startOf: StartOf,
		tolerance: number,
	): void {
		const { x, y, text, fontSize } = frame;
		const middle = y - this._lineMiddle(context, fontSize);
		let sideways = 0;
		for (const [start, end] of upright) {
			const from = Math.max(sideways, Math.min(start, text.length));
			const to = Math.max(from, Math.min(end, text.length));
			this._drawWords(context, frame, sideways, from, startOf, tolerance);
			let unit = from;
			for (const character of text.slice(from, to)) {
				const next = unit + character.length;
				const center = x + (startOf(unit) + startOf(next)) / 2;
				keepState(context, () => {
					context.translate(center, middle);
					context.rotate(-Math.PI / 2);
					context.textAlign = 'center';
					context.textBaseline = 'middle';
					context.fillText(character, 0, 0);
				});
				unit = next;
			}
			sideways = to;
		}
		this._drawWords(context, frame, sideways, text.length, startOf, tolerance);
	},
};

function halfAPixel(context: Context): number {
	return 0.5 / VectorScratchCanvases.pixelsPerUnit(context);
}

/** Neither turned nor stretched, from left to right, and of a size that canvases have. */
function isPlain({ matrix, fontSize = DEFAULT_SIZE, rtl, upright }: RunPrimitive): boolean {
	if (rtl || upright || !matrix || matrix.length < 6 || fontSize > LARGEST_FONT) return false;
	const [a, b, c, d] = matrix;
	return b === 0 && c === 0 && a === fontSize && d === fontSize;
}

/** Of the paragraph's text, what the run shows. */
export function pieceOf({ text, textPosition = 0, textLength }: RunPrimitive): string {
	if (typeof text !== 'string') return '';
	const start = Math.max(0, textPosition);
	return text.slice(start, textLength === undefined ? undefined : start + Math.max(0, textLength));
}

const distances = new WeakMap<readonly number[], number[]>();

/** Where each unit of the piece ends; none where the engine hasn't said it for all of them. */
export function _advanceDistances({ advances }: RunPrimitive, text: string): number[] | undefined {
	if (!text || !advances || advances.length < text.length) return undefined;
	const known = distances.get(advances);
	if (known?.length === text.length) return known;
	let end = 0;
	const ends = advances.slice(0, text.length).map((advance) => {
		end += advance;
		return end;
	});
	distances.set(advances, ends);
	return ends;
}

/** The stretches between white space. */
export function _words(text: string): [from: number, to: number][] {
	return Array.from(text.matchAll(/\S+/g), ({ 0: word, index }) => [index, index + word.length]);
}

export const runKinds = [
	kind<RunPrimitive>('textSimplePortion', {
		draw(renderer, context, run) {
			if (renderer._textOverride?.underline) renderer._renderTextDecoratedPortion(context, run);
			else renderer._renderTextSimplePortion(context, run);
		},
	}),
	kind<RunPrimitive>('textDecoratedPortion', {
		draw: (renderer, context, run) => renderer._renderTextDecoratedPortion(context, run),
	}),
];
