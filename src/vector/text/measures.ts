/** How wide text is in the browser. Measuring takes longer than drawing, and each frame draws the same text again. */

import type { RunPrimitive } from '../../protocol/vectors/primitives';
import type { Context } from '../canvases';
import type { VectorPrimitiveRenderer } from '../VectorPrimitiveRenderer';
import type { TextFrame } from './runs';

const MOST_MIDDLES = 256;
const MOST_WIDTHS = 32_768;
/** Every font of Chinese, Japanese or Korean has it, and it fills its square. */
const IDEOGRAPH = '\u6c34';
/** Where the middle of such fonts is, in parts of their size. */
const USUAL_MIDDLE = 0.38;

/** The whole of a run, as the browser draws it. */
export interface RunFit {
	font: string;
	text: string;
	kerning: CanvasFontKerning;
	/** How much wider or narrower it is than in the engine. */
	difference: number;
}

export const measures = {
	/** Fonts have loaded: text may be wider or narrower than it was in those that stood in for them. */
	forgetMeasuredText(this: VectorPrimitiveRenderer): void {
		this._lineMiddles.clear();
		this._measuredWidths.clear();
		this._runFits = new WeakMap();
	},

	_measuredWidth(this: VectorPrimitiveRenderer, context: Context, text: string): number {
		const font = context.fontKerning === 'none' ? `${context.font} unkerned` : context.font;
		return remember(this._measuredWidths, MOST_WIDTHS, `${font}\n${text}`, () => {
			return context.measureText(text).width;
		});
	},

	/** How far above the baseline the middle of a line is. */
	_lineMiddle(this: VectorPrimitiveRenderer, context: Context, fontSize: number): number {
		return remember(this._lineMiddles, MOST_MIDDLES, context.font, () => {
			const { fontBoundingBoxAscent: ascent, fontBoundingBoxDescent: descent } =
				context.measureText(IDEOGRAPH);
			return ascent > 0 || descent > 0 ? (ascent - descent) / 2 : USUAL_MIDDLE * fontSize;
		});
	},

	/**
	 * Some engines move pairs such as "AV" together, others don't. Letters are drawn in the way that makes them about as
	 * wide as there; the answer is how wide they are then.
	 */
	_widthLike(this: VectorPrimitiveRenderer, context: Context, text: string, width: number): number {
		context.fontKerning = 'none';
		const apart = this._measuredWidth(context, text);
		context.fontKerning = 'auto';
		const kerned = this._measuredWidth(context, text);
		if (Math.abs(kerned - width) <= Math.abs(apart - width)) return kerned;
		context.fontKerning = 'none';
		return apart;
	},

	/** How far the run as a whole is from being as wide as in the engine. Afterwards the canvas kerns as it should. */
	_differenceFrom(
		this: VectorPrimitiveRenderer,
		context: Context,
		run: RunPrimitive,
		{ font, text }: TextFrame,
		width: number,
	): number {
		let known = this._runFits.get(run);
		if (known?.font === font && known.text === text) context.fontKerning = known.kerning;
		else {
			const difference = Math.abs(this._widthLike(context, text, width) - width);
			known = { font, text, kerning: context.fontKerning, difference };
			this._runFits.set(run, known);
		}
		return known.difference;
	},
};

function remember(known: Map<string, number>, most: number, key: string, measure: () => number): number {
	let value = known.get(key);
	if (value === undefined) {
		value = measure();
		if (known.size >= most) known.clear();
		known.set(key, value);
	}
	return value;
}
