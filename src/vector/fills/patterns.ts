/** Areas over which a small drawing, the tile, is repeated. */

import { Matrix2D } from '../../geometry/Matrix2D';
import { Range2D } from '../../geometry/Range2D';
import type { PatternFill, Primitive } from '../../protocol/vectors/primitives';
import { type Context, keepState, pathOf } from '../canvases';
import { matrixOf } from '../effects/scratch';
import { VectorScratchCanvases } from '../effects/VectorScratchCanvases';
import { kind } from '../kind';
import type { VectorPrimitiveRenderer } from '../VectorPrimitiveRenderer';

export const patterns = {
	_renderPatternFill(this: VectorPrimitiveRenderer, context: Context, fill: PatternFill): void {
		const { path, children } = fill;
		const bounds = Range2D.fromArray(fill.bounds);
		const tile = Range2D.fromArray(fill.referenceRange);
		if (!path || !bounds || !tile || !children) return;
		// Smaller than a pixel, nobody sees it, and there would be no end of them.
		const smallest = this._hairlineWidth(context);
		if (!(tile.width * bounds.width >= smallest && tile.height * bounds.height >= smallest)) return;
		keepState(context, () => {
			context.clip(pathOf(fill, path), 'evenodd');
			Matrix2D.fromRange(bounds).applyTo(context);
			const drawEach = () => this._drawEachPatternTile(context, tile, children);
			this._scratch.withEffectSlots(drawEach, (slot) => {
				if (!this._fillWithPatternTile(context, slot, tile, children)) drawEach();
			});
		});
	},

	/** Draws one tile and has the canvas repeat it over the unit square. False when it can't, or the tile is too big. */
	_fillWithPatternTile(
		this: VectorPrimitiveRenderer,
		context: Context,
		slot: number,
		tile: Range2D,
		children: readonly Primitive[],
	): boolean {
		const toDevice = matrixOf(context.getTransform());
		const width = Math.ceil(toDevice.lengthOfXAxis() * tile.width);
		const height = Math.ceil(toDevice.lengthOfYAxis() * tile.height);
		if (!(width <= context.canvas.width && height <= context.canvas.height)) return false;
		const apart = this._scratch.slotContext(slot, width, height);
		if (!apart) return false;
		apart.setTransform(width, 0, 0, height, 0, 0);
		keepState(context, () => {
			// Where the first tile lies, for what in it has a place on the page.
			Matrix2D.fromRange(tile).applyTo(context);
			this._drawsApart(context, apart, () => this._renderChildren(apart, { type: 'group', children }));
		});
		const pattern = context.createPattern(apart.canvas, 'repeat');
		if (!pattern) return false;
		const scale = [tile.width / width, tile.height / height];
		pattern.setTransform(new DOMMatrix([scale[0], 0, 0, scale[1], tile.minX, tile.minY]));
		context.fillStyle = pattern;
		context.fillRect(0, 0, 1, 1);
		return true;
	},

	_drawEachPatternTile(
		this: VectorPrimitiveRenderer,
		context: Context,
		tile: Range2D,
		children: readonly Primitive[],
	): void {
		const { width, height } = tile;
		VectorScratchCanvases.iterateTiles(tile.toArray(), 0, 0, (x, y) =>
			keepState(context, () => {
				context.transform(width, 0, 0, height, x, y);
				VectorScratchCanvases.clipToRange(context, new Range2D(0, 0, 1, 1));
				this._renderChildren(context, { type: 'group', children });
			}),
		);
	},
};

export const patternKinds = [
	kind<PatternFill>('patternFill', {
		isObjectDrawing: true,
		ownsChildren: true,
		draw: (renderer, context, fill) => renderer._renderPatternFill(context, fill),
	}),
];
