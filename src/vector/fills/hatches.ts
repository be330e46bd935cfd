/** Areas filled with parallel hairlines. */

import { Range2D } from '../../geometry/Range2D';
import type { Hatch, HatchArea } from '../../protocol/vectors/primitives';
import { type Context, keepState, pathOf } from '../canvases';
import { VectorScratchCanvases } from '../effects/VectorScratchCanvases';
import { kind } from '../kind';
import type { VectorPrimitiveRenderer } from '../VectorPrimitiveRenderer';

/** How far each set of lines is turned from the first. */
const turns = new Map<unknown, readonly number[]>([
	['double', [0, -Math.PI / 2]],
	['triple', [0, -Math.PI / 2, -Math.PI / 4]],
]);

/**
 * Needs the primitive renderer as `this`, for its colours and hairlines. `_renderHatch` clips and
 * paints the ground, then `_drawHatchLines` lays lines that reach beyond the area and rely on that
 * clip.
 */
export const hatches = {
	_renderHatch(this: VectorPrimitiveRenderer, context: Context, primitive: HatchArea): void {
		const { hatch, path, bounds, outputRange, definitionRange, backgroundColor } = primitive;
		const area = Range2D.fromArray(bounds ?? outputRange);
		if (!hatch || !area) return;
		keepState(context, () => {
			if (path) context.clip(pathOf(primitive, path), 'evenodd');
			else VectorScratchCanvases.clipToRange(context, area);
			if (hatch.fillBackground && backgroundColor) {
				context.fillStyle = this._fillColor(backgroundColor);
				context.fillRect(area.minX, area.minY, area.width, area.height);
			}
			// `layout` only decides where the lines fall, `area` how far they must reach.
			this._drawHatchLines(context, hatch, Range2D.fromArray(definitionRange) ?? area, area);
		});
	},

	/** Of each set, one line goes through the middle of the range `layout`. */
	_drawHatchLines(
		this: VectorPrimitiveRenderer,
		context: Context,
		hatch: Hatch,
		layout: Range2D,
		area: Range2D,
	): void {
		const { distance = 0, angle = 0, style, color } = hatch;
		// Written this way round, the test also turns NaN away. The ground has been painted by
		// then and stays.
		if (!(distance > 0)) return;
		const { centerX, centerY } = layout;
		// Lines closer than a hairline would merge anyway, and their number would grow without
		// bound.
		const spacing = Math.max(distance, this._hairlineWidth(context));
		// No point of the area is further than this from the middle of `layout`. For an area of
		// 100 by 100 and a middle 39.5 off its own, that is 70.7 + 39.5 = 110.2; at a spacing of
		// 20 this gives 6 steps to each side, 13 lines.
		const reach =
			Math.hypot(area.width, area.height) / 2 + Math.hypot(area.centerX - centerX, area.centerY - centerY);
		const steps = Math.ceil(reach / spacing);
		const lines = new Path2D();
		for (const turn of turns.get(style) ?? [0]) {
			const [cos, sin] = [Math.cos(angle + turn), Math.sin(angle + turn)];
			for (let step = -steps; step <= steps; step++) {
				// Steps go along (sin, cos), at right angles to the lines, which run along (cos,
				// -sin). As y points down, a positive angle turns them anticlockwise.
				const x = centerX + step * spacing * sin;
				const y = centerY + step * spacing * cos;
				lines.moveTo(x - reach * cos, y + reach * sin);
				lines.lineTo(x + reach * cos, y - reach * sin);
			}
		}
		this._strokeHairline(context, color, lines);
	},
};

const hatched = kind<HatchArea>('fillHatch', {
	isObjectDrawing: true,
	draw: (renderer, context, area) => renderer._renderHatch(context, area),
});

/**
 * The second kind takes over the definition of the first, so a change to `hatched` applies to
 * both.
 */
export const hatchKinds = [hatched, kind('polyPolygonHatch', hatched[1])];
