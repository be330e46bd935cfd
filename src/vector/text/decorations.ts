/** Lines along text: the engine's own, or plain ones where those don't fit what is drawn. */

import type { ColoredArea, Primitive, RunPrimitive, Stroke } from '../../protocol/vectors/primitives';
import { type Context, keepState } from '../canvases';
import type { VectorPrimitiveRenderer } from '../VectorPrimitiveRenderer';
import { _advanceDistances } from './runs';

/** In parts of the font size: above the baseline, and how thick a line is. */
const ABOVE = 0.85;
const BELOW = -0.15;
const THROUGH = 0.3;
const THICKNESS = 1 / 20;

export const decorations = {
	_renderTextDecoratedPortion(this: VectorPrimitiveRenderer, context: Context, run: RunPrimitive): void {
		const { decorations, decorationsInTextColor } = run;
		const underline = this._textOverride?.underline;
		const isChanged = underline !== undefined && underline !== Boolean(run.underline);
		// No line can be taken out of the engine's.
		const isPlain = (!decorations && !decorationsInTextColor) || (isChanged && !underline);
		this._fillTextHighlight(context, run);
		this._renderTextEffects(context, run, (color) => {
			const textColor = color ?? this._textColor(run);
			this._fillTextRun(context, run, textColor);
			if (isPlain) {
				this._drawPlainDecorations(context, run, color);
				return;
			}
			if (decorations && color) this._drawRecolored(context, decorations, color);
			else if (decorations) for (const line of decorations) this.renderPrimitive(context, line);
			if (decorationsInTextColor) this._drawRecolored(context, decorationsInTextColor, textColor);
			if (isChanged) this._drawPlainDecorations(context, run, color, true);
		});
	},

	/** In just this colour, which has been chosen for what is behind the text. */
	_drawRecolored(
		this: VectorPrimitiveRenderer,
		context: Context,
		list: readonly Primitive[],
		color: string,
	): void {
		this._withColorsAsGiven(() => {
			for (const line of this._recolored(list, color))
				if (!_drawRule(context, line)) this.renderPrimitive(context, line);
		});
	},

	/** An effect draws a run up to ten times in each frame, always with the same copy. */
	_recolored(this: VectorPrimitiveRenderer, list: readonly Primitive[], color: string): readonly Primitive[] {
		const copies = this._recoloredDecorations.get(list) ?? new Map<string, readonly Primitive[]>();
		this._recoloredDecorations.set(list, copies);
		const copy = copies.get(color) ?? _withColor(list, color);
		copies.set(color, copy);
		return copy;
	},

	_drawPlainDecorations(
		this: VectorPrimitiveRenderer,
		context: Context,
		run: RunPrimitive,
		color: string | undefined,
		underlineOnly = false,
	): void {
		const underline = this._textOverride?.underline ?? Boolean(run.underline);
		const overline = !underlineOnly && run.overline;
		const strikeout = !underlineOnly && run.strikeout;
		if (!underline && !overline && !strikeout) return;
		keepState(context, () => {
			const frame = this._setupTextFrame(context, run);
			if (!frame) return;
			const { x, y, fontSize, advanceScale, text } = frame;
			const advance = _advanceDistances(run, text)?.at(-1);
			const width = advance === undefined ? this._measuredWidth(context, text) : advance * advanceScale;
			const textColor = color ?? this._textColor(run);
			const colorOf = (own: string | undefined) =>
				color ?? (own ? this._readableColor(own, this._textSurface(run)) : textColor);
			const draw = (height: number, lineColor: string) => {
				context.strokeStyle = lineColor;
				context.beginPath();
				context.moveTo(x, y - height * fontSize);
				context.lineTo(x + width, y - height * fontSize);
				context.stroke();
			};
			context.lineWidth = Math.max(1, fontSize * THICKNESS);
			context.setLineDash([]);
			if (underline) draw(run.underlineAbove ? ABOVE : BELOW, colorOf(run.underlineColor));
			if (overline) draw(ABOVE, colorOf(run.overlineColor));
			if (strikeout) draw(THROUGH, textColor);
		});
	},
};

/**
 * Thin lines between pixels would blur, each in its own way: a rectangle along upright text is drawn on whole ones. False
 * for anything else.
 */
export function _drawRule(context: Context, { type, path, color }: ColoredArea): boolean {
	const sides = type === 'polyPolygonColor' && typeof path === 'string' && rectangle.exec(path);
	if (!sides || !color) return false;
	const { b, c, d, f } = context.getTransform();
	if (b || c || !(d > 0)) return false;
	const [left, top, right, bottom] = sides.slice(1).map(Number);
	const thickness = Math.max(1, Math.round((bottom - top) * d));
	context.fillStyle = color;
	context.fillRect(left, (Math.round(top * d + f) - f) / d, right - left, thickness / d);
	return true;
}

const rectangle = /^M(\S+) (\S+)H(\S+)V(\S+)H\S+Z$/;

/** A copy of primitives in one colour. */
export function _withColor(list: readonly Primitive[], color: string): readonly Primitive[] {
	return list.map((primitive) => {
		const { line } = primitive as Stroke;
		const { type, children } = primitive;
		return {
			...primitive,
			...(line ? { line: { ...line, color } } : { color }),
			...(type.startsWith('text') && type.endsWith('Portion') && { fontcolor: color }),
			...(children && { children: _withColor(children, color) }),
		};
	});
}
