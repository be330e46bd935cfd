/** Text with a shadow, in relief or as an outline: its letters several times, a little apart. */

import type { RunPrimitive } from '../../protocol/vectors/primitives';
import { type Context, keepState } from '../canvases';
import { parse } from '../colors/VectorColors';
import type { VectorPrimitiveRenderer } from '../VectorPrimitiveRenderer';
import { DEFAULT_SIZE } from './fonts';

/** Draws letters and their lines, in their own colours where none is given. */
export type DrawBody = (color?: string) => void;

const BLACK = '#000000';
const WHITE = '#FFFFFF';
const RELIEF_SHADE = '#BFBFBF';
const SHADOW_OF_BLACK = '#C0C0C0';

const ENGRAVED = 2;
/** Device pixels by which the copies stand apart. */
const STEP = 1.1;

export const textEffects = {
	_renderTextEffects(
		this: VectorPrimitiveRenderer,
		context: Context,
		run: RunPrimitive,
		drawBody: DrawBody,
	): void {
		const { relief, shadow, outline, fontSize = DEFAULT_SIZE } = run;
		if (!relief && !shadow && !outline) {
			drawBody();
			return;
		}
		const copy = (x: number, y: number, color?: string) =>
			keepState(context, () => {
				context.translate(x, y);
				drawBody(color);
			});
		const textColor = this._textColor(run);
		if (shadow && !relief) copy(fontSize / 24, fontSize / 24, _textShadowColor(textColor));
		const step = _deviceStep(context, STEP * this._thinnest);
		const [dx, dy] = [step.x * Math.SQRT1_2, step.y * Math.SQRT1_2];
		if (relief) {
			const isBlack = _isBlack(textColor);
			const [a = 1, b = 0] = run.matrix ?? [];
			const angle = Math.atan2(b, a);
			const way = isBlack && relief === ENGRAVED ? -1 : 1;
			const x = way * (dx * Math.cos(angle) - dy * Math.sin(angle));
			const y = way * (dx * Math.sin(angle) + dy * Math.cos(angle));
			copy(x, y, isBlack ? BLACK : RELIEF_SHADE);
			drawBody(isBlack ? WHITE : undefined);
		} else if (outline) {
			copy(step.x, 0);
			copy(dx, dy);
			copy(0, step.y);
			copy(-dx, dy);
			copy(-step.x, 0);
			copy(-dx, -dy);
			copy(0, -step.y);
			copy(dx, -dy);
			drawBody(this._pictureDepth > 0 ? WHITE : this._surfaceColor(WHITE));
		} else drawBody();
	},
};

/** Black text has a grey shadow, which can be told from it. */
export function _textShadowColor(textColor: string): string {
	const { r, g, b } = parse(textColor) ?? { r: 0, g: 0, b: 0 };
	return 0.3 * r + 0.59 * g + 0.11 * b < 8 / 255 ? SHADOW_OF_BLACK : BLACK;
}

export function _isBlack(color: string): boolean {
	return color === BLACK;
}

/** A move of some device pixels to the right and as many down, in the canvas's units. */
export function _deviceStep(context: Context, pixels: number): { x: number; y: number } {
	const { a, b, c, d } = context.getTransform();
	const determinant = a * d - b * c;
	if (!determinant) return { x: pixels, y: pixels };
	return { x: ((d - c) * pixels) / determinant, y: ((a - b) * pixels) / determinant };
}
