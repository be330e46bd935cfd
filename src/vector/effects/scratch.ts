/** Drawing part of a tree on a canvas apart, for what an effect makes of it. */

import { Matrix2D } from '../../geometry/Matrix2D';
import type { MatrixValues, Primitive } from '../../protocol/vectors/primitives';
import type { Context } from '../canvases';
import type { VectorPrimitiveRenderer } from '../VectorPrimitiveRenderer';
import { type EffectRegion, VectorScratchCanvases } from './VectorScratchCanvases';

export const scratch = {
	/** The canvas of the slot with the children on it, each pixel over that of the region; none without a canvas. */
	_renderToScratch(
		this: VectorPrimitiveRenderer,
		target: Context,
		slot: number,
		children: readonly Primitive[] | undefined,
		region: EffectRegion,
		matrix?: MatrixValues,
		scale = 1,
	): Context | undefined {
		const apart = this._scratch.slotContext(
			slot,
			Math.ceil(region.width * scale),
			Math.ceil(region.height * scale),
		);
		if (!apart) return undefined;
		VectorScratchCanvases.alignWith(apart, target, region, scale);
		this._drawsApart(target, apart, () => {
			Matrix2D.fromArray(matrix)?.applyTo(apart);
			if (children) for (const child of children) this.renderPrimitive(apart, child);
		});
		return apart;
	},

	/** While `draw` runs, `_toTheTarget` tells where a pixel of the first canvas lies on the one that is drawn on. */
	_drawsApart(this: VectorPrimitiveRenderer, target: Context, apart: Context, draw: () => void): void {
		const [from, to] = [target.getTransform(), apart.getTransform()];
		const before = this._toTheTarget;
		this._toTheTarget = () => {
			const step = (matrixOf(from).invert() ?? Matrix2D.IDENTITY).then(matrixOf(to));
			return before ? before().then(step) : step;
		};
		try {
			draw();
		} finally {
			this._toTheTarget = before;
		}
	},

	/** Draws the children as if there were no effect. */
	_childrenPainter(this: VectorPrimitiveRenderer, target: Context, primitive: Primitive): () => void {
		return () => this._renderChildren(target, primitive);
	},

	/** The engine's radius spans three standard deviations. */
	_blurDeviation(this: VectorPrimitiveRenderer, radius: number): number {
		return radius / 3;
	},

	/** Beyond it, a blur adds nothing that can be seen. */
	_blurReach(this: VectorPrimitiveRenderer, deviation: number): number {
		return deviation * 3;
	},
};

export function matrixOf({ a, b, c, d, e, f }: DOMMatrix): Matrix2D {
	return new Matrix2D(a, b, c, d, e, f);
}
