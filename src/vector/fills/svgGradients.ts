/** The gradients of SVG pictures. They keep their colours, whatever the view's theme. */

import { Matrix2D } from '../../geometry/Matrix2D';
import { Range2D } from '../../geometry/Range2D';
import type { ColorStop, SvgGradient } from '../../protocol/vectors/primitives';
import { type Context, keepState, pathOf } from '../canvases';
import { placed } from './ramps';
import type { VectorGradientPrimitiveRenderer } from './VectorGradientPrimitiveRenderer';

/** One that would repeat more often doesn't repeat at all. */
export const MAXIMUM_REPEATS = 512;

type Drawer = VectorGradientPrimitiveRenderer;

export const svgGradients = {
	/** From 0 to 1 along x, before the picture's own mapping. */
	renderSvgLinearGradient(this: Drawer, context: Context, area: SvgGradient): void {
		this._paintSvgGradient(context, area, ({ minX, maxX }, stops) => {
			const repeats = this._repeats(area);
			const start = repeats ? Math.floor(minX) : Math.min(minX, 0);
			const end = repeats ? Math.ceil(maxX) : Math.max(maxX, 1);
			const ramp = context.createLinearGradient(start, 0, end, 0);
			this._addSvgStops(ramp, stops, area, start, end);
			return ramp;
		});
	},

	/** From the origin to the circle of radius 1. */
	renderSvgRadialGradient(this: Drawer, context: Context, area: SvgGradient): void {
		this._paintSvgGradient(context, area, ({ minX, minY, maxX, maxY }, stops) => {
			const reach = Math.hypot(
				Math.max(Math.abs(minX), Math.abs(maxX)),
				Math.max(Math.abs(minY), Math.abs(maxY)),
			);
			if (!(reach > 0)) return undefined;
			const end = this._repeats(area) ? Math.ceil(reach) : Math.max(reach, 1);
			const [stepX = 0, stepY = 0] = area.focalStep ?? [];
			const ramp = context.createRadialGradient(
				stepX * reach,
				stepY * reach,
				0,
				stepX * (reach - end),
				stepY * (reach - end),
				end,
			);
			this._addSvgStops(ramp, stops, area, 0, end);
			return ramp;
		});
	},

	_paintSvgGradient(
		this: Drawer,
		context: Context,
		area: SvgGradient,
		/** The box holds all of the area, in the gradient's own space. */
		makeRamp: (box: Range2D, stops: readonly ColorStop[]) => CanvasGradient | undefined,
	): void {
		const stops = placed(area.colorStops);
		if (!area.path || !stops.length) return;
		const path = pathOf(area, area.path);
		if (stops.length === 1) {
			keepState(context, () => {
				context.fillStyle = this._svgStopColor(stops[0]);
				context.fill(path, 'evenodd');
			});
			return;
		}
		const toObject = Matrix2D.fromArray(area.unitToObject);
		const toUnit = toObject?.invert();
		const box = toUnit && Range2D.fromArray(area.bounds)?.transform(toUnit);
		const ramp = box && makeRamp(box, stops);
		if (!ramp) return;
		keepState(context, () => {
			context.clip(path, 'evenodd');
			toObject?.applyTo(context);
			context.fillStyle = ramp;
			context.fillRect(box.minX, box.minY, box.width, box.height);
		});
	},

	/** `start` and `end` are where the canvas's gradient begins and ends, in the SVG gradient's own space. */
	_addSvgStops(
		this: Drawer,
		ramp: Pick<CanvasGradient, 'addColorStop'>,
		stops: readonly ColorStop[],
		{ spreadMethod }: Pick<SvgGradient, 'spreadMethod'>,
		start: number,
		end: number,
	): void {
		let last = 0;
		const add = (position: number, stop: ColorStop) => {
			last = Math.min(Math.max((position - start) / (end - start), last), 1);
			ramp.addColorStop(last, this._svgStopColor(stop));
		};
		if (!this._repeats({ spreadMethod }) || end - start > MAXIMUM_REPEATS) {
			for (const stop of stops) add(stop.offset, stop);
			return;
		}
		const backwards = stops.map((stop) => ({ ...stop, offset: 1 - stop.offset })).reverse();
		for (let unit = start; unit < end; unit++) {
			const inUnit = spreadMethod === 'reflect' && unit % 2 !== 0 ? backwards : stops;
			// Each unit is bounded by its own colours, so that none runs into the next.
			add(unit, inUnit[0]);
			for (const stop of inUnit) add(unit + stop.offset, stop);
			add(unit + 1, inUnit[inUnit.length - 1]);
		}
	},

	_svgStopColor(this: Drawer, { color, opacity }: ColorStop): string {
		return this._cssColor({ ...this._parseColor(color), alpha: typeof opacity === 'number' ? opacity : 1 });
	},

	_repeats(this: Drawer, { spreadMethod }: Pick<SvgGradient, 'spreadMethod'>): boolean {
		return spreadMethod === 'repeat' || spreadMethod === 'reflect';
	},
};
