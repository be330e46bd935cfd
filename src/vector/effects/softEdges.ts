/** Objects that fade out towards their outline. */

import type { SoftEdge } from '../../protocol/vectors/primitives';
import { type Context, keepState } from '../canvases';
import { kind } from '../kind';
import type { VectorPrimitiveRenderer } from '../VectorPrimitiveRenderer';
import { _dilateScratch, _drawBlurredSilhouette, VISIBLE_SPREAD } from './silhouettes';
import { VectorScratchCanvases } from './VectorScratchCanvases';

/** Each doubles the sheets that lie on one another. */
const DOUBLINGS_TO_OPAQUE = 6;

export const softEdges = {
	_renderSoftEdge(this: VectorPrimitiveRenderer, context: Context, edge: SoftEdge): void {
		const drawPlainly = this._childrenPainter(context, edge);
		this._scratch.withEffectSlots(drawPlainly, (slot) => {
			const radius = (edge.radius ?? 0) * VectorScratchCanvases.pixelsPerUnit(context);
			const spread = radius + this._blurReach(this._blurDeviation(radius));
			const region = VectorScratchCanvases.effectRegion(context, edge.bounds, spread);
			if (!region) return;
			const content = this._renderToScratch(context, slot, edge.children, region);
			if (!content) {
				drawPlainly();
				return;
			}
			if (radius >= VISIBLE_SPREAD) this._fadeToOutline(content, slot + 1, radius);
			this._scratch.drawOnto(context, content, region);
		});
	},

	/** Clear at the outline, half there at the radius inside of it. It stays as it is without canvases. */
	_fadeToOutline(this: VectorPrimitiveRenderer, content: Context, slot: number, radius: number): void {
		const { width, height } = content.canvas;
		const core = this._scratch.slotContext(slot, width, height);
		if (!core) return;
		core.drawImage(content.canvas, 0, 0);
		// What is see-through has the same outline as what isn't, and would be all outside otherwise.
		for (let i = 0; i < DOUBLINGS_TO_OPAQUE; i++) core.drawImage(core.canvas, 0, 0);
		this._erodeScratch(core, radius, slot + 1);
		const fade = this._scratch.slotContext(slot + 1, width, height);
		if (!fade) return;
		_drawBlurredSilhouette(fade, core.canvas, '#000000', this._blurDeviation(radius));
		composeWith(content, fade, 'destination-in');
	},

	/** What is drawn shrinks by the radius. The canvas's own border isn't an edge. */
	_erodeScratch(this: VectorPrimitiveRenderer, scratch: Context, radius: number, outsideSlot: number): void {
		const { width, height } = scratch.canvas;
		const outside = this._scratch.slotContext(outsideSlot, width, height);
		if (!outside) return;
		outside.fillStyle = '#000000';
		outside.fillRect(0, 0, width, height);
		composeWith(outside, scratch, 'destination-out');
		_dilateScratch(outside, radius);
		composeWith(scratch, outside, 'destination-out');
	},
};

function composeWith(context: Context, { canvas }: Context, mode: GlobalCompositeOperation): void {
	keepState(context, () => {
		context.setTransform(1, 0, 0, 1, 0, 0);
		context.globalCompositeOperation = mode;
		context.drawImage(canvas, 0, 0);
	});
}

export const softEdgeKinds = [
	kind<SoftEdge>('softEdge', {
		ownsChildren: true,
		isObjectDrawing: true,
		draw: (renderer, context, edge) => renderer._renderSoftEdge(context, edge),
	}),
];
