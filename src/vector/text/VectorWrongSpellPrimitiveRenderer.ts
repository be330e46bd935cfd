/** The wave under a misspelt word. It has the same size at each zoom. */

import type { XY } from '../../geometry/XY';
import type { SpellingWave } from '../../protocol/vectors/primitives';
import { type Context, keepState } from '../canvases';
import { kind } from '../kind';

/** Device pixels. */
const WAVE = 8;
const SMALLEST_LETTERS = 5;
const MOST_WAVES = 1024;
/** Of a wave: less of it at the end isn't drawn. */
const LEAST_REST = 0.2;

export class VectorWrongSpellPrimitiveRenderer {
	/** `pixel` is the size of one on the screen, in the context's units. */
	static render(context: Context, wave: SpellingWave, pixel: number): void {
		const { startX = 0, startY = 0, endX = 0, endY = 0, fontHeight = 0, color = '#000000' } = wave;
		if (!(fontHeight / pixel >= SMALLEST_LETTERS)) return;
		const length = Math.hypot(endX - startX, endY - startY);
		const waveLength = WAVE * pixel;
		if (!(length > 0 && length <= MOST_WAVES * waveLength)) return;
		const step = {
			x: ((endX - startX) / length) * waveLength,
			y: ((endY - startY) / length) * waveLength,
		};
		// Half a step along the line, and half a wave to its side.
		const control = { x: (step.x - step.y) / 2, y: (step.x + step.y) / 2 };
		const curveFrom = ({ x, y }: XY): [XY, XY, XY, XY] => [
			{ x, y },
			{ x: x + control.x, y: y + control.y },
			{ x: x + step.x - control.x, y: y + step.y - control.y },
			{ x: x + step.x, y: y + step.y },
		];
		const path = new Path2D();
		const add = (a: XY, b: XY, end: XY) => path.bezierCurveTo(a.x, a.y, b.x, b.y, end.x, end.y);
		path.moveTo(startX, startY);
		let at: XY = { x: startX, y: startY };
		let rest = length;
		for (; rest > waveLength; rest -= waveLength) {
			const [, a, b, end] = curveFrom(at);
			add(a, b, end);
			at = end;
		}
		if (rest > waveLength * LEAST_REST)
			add(...VectorWrongSpellPrimitiveRenderer._cubicPart(...curveFrom(at), rest / waveLength));
		keepState(context, () => {
			context.strokeStyle = color;
			context.lineWidth = pixel;
			context.stroke(path);
		});
	}

	/** The control points and the end of a curve's first piece. */
	static _cubicPart(start: XY, controlA: XY, controlB: XY, end: XY, fraction: number): [XY, XY, XY] {
		const between = (from: XY, to: XY) => ({
			x: from.x + (to.x - from.x) * fraction,
			y: from.y + (to.y - from.y) * fraction,
		});
		const [a, b, c] = [between(start, controlA), between(controlA, controlB), between(controlB, end)];
		const [d, e] = [between(a, b), between(b, c)];
		return [a, d, between(d, e)];
	}
}

export const spellingKinds = [
	kind<SpellingWave>('wrongSpell', {
		isForEditing: true,
		draw(renderer, context, wave) {
			VectorWrongSpellPrimitiveRenderer.render(context, wave, renderer._hairlineWidth(context));
		},
	}),
];
