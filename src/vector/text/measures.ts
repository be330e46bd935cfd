/** How wide text is in the browser. Measuring takes longer than drawing, and each frame draws the same text again. */

import type { TextRun } from '../../protocol/vectors/primitives';
import type { Context } from '../canvases';
import type { VectorPrimitiveRenderer } from '../VectorPrimitiveRenderer';
import type { TextFrame } from './runs';

const MOST_MIDDLES = 256;
const MOST_WIDTHS = 32_768;
/** Every font of Chinese, Japanese or Korean has it, and it fills its square. */
const IDEOGRAPH = '\u6c34';
/** Where the middle of such fonts is, in parts of their size. */
const USUAL_MIDDLE = 0.38;

/** How the whole of a run was as wide as the engine says. */
export interface RunFit {
	font: string;
	text: string;
	tolerance: number;
	kerning: CanvasFontKerning;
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

	/** Whether the browser makes the whole run as wide as the engine. */
	_fitsAsAWhole(
		this: VectorPrimitiveRenderer,
		context: Context,
		run: TextRun,
		{ font, text }: TextFrame,
		width: number,
		tolerance: number,
	): boolean {
		const known = this._runFits.get(run);
		if (known?.font === font && known.text === text && known.tolerance <= tolerance) {
			context.fontKerning = known.kerning;
			return true;
		}
		const isFitting = Math.abs(this._widthLike(context, text, width) - width) <= tolerance;
		if (isFitting) this._runFits.set(run, { font, text, tolerance, kerning: context.fontKerning });
		return isFitting;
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
