/** Draws gradients: the engine's own, of six styles, and those of SVG pictures (`svgGradients.ts`). */

import { addTopics, joinTopics } from '../../core/joinTopics';
import { ahead, behind, type PathPolygon } from '../../geometry/paths/PathGeometry';
import { read } from '../../geometry/paths/SvgPathReader';
import { Range2D } from '../../geometry/Range2D';
import type { FillGradient, Gradient, GradientArea } from '../../protocol/vectors/primitives';
import { type Context, keepState, pathOf } from '../canvases';
import { type EffectRegion, VectorScratchCanvases } from '../effects/VectorScratchCanvases';
import { type RampStop, ramps } from './ramps';
import { MAXIMUM_REPEATS, svgGradients } from './svgGradients';
import { VectorGradientFrame } from './VectorGradientFrame';

/** How far a ramp is painted around the origin of its frame, where all of it lies within 1. */
const RAMP_REACH = 4;
/** A wider border would leave no room for the ramp, and nothing would be painted. */
const WIDEST_BORDER = 0.999;

/** Around all that is filled; without an answer it may be anywhere. Asked only where a canvas apart is needed. */
type AreaFinder = () => Range2D | undefined;

const BLACK = { red: 0, green: 0, blue: 0, alpha: 1 };

const topics = joinTopics(ramps, svgGradients);
type Topics = typeof topics;

export interface VectorGradientPrimitiveRenderer extends Topics {}

export class VectorGradientPrimitiveRenderer {
	static readonly _RAMP_REACH = RAMP_REACH;
	static readonly _SVG_MAXIMUM_REPEATS = MAXIMUM_REPEATS;

	constructor(
		private readonly scratch: VectorScratchCanvases,
		/** What becomes of a colour in this view. */
		readonly _fillColor: (color: string) => string = (color) => color,
	) {}

	renderFillGradient(context: Context, fill: FillGradient): void {
		const area = Range2D.fromArray(fill.outputRange);
		if (!area) return;
		const range = Range2D.fromArray(fill.definitionRange) ?? area;
		const clip = () => VectorScratchCanvases.clipToRange(context, area);
		this._paintGradient(context, fill, range, clip, () => area);
	}

	renderPolyPolygonGradient(context: Context, area: GradientArea): void {
		const { path, definitionRange, bounds } = area;
		if (!path) return;
		const range = Range2D.fromArray(definitionRange) ?? Range2D.fromArray(bounds);
		const clip = () => context.clip(pathOf(area, path), 'evenodd');
		this._paintGradient(context, area, range, clip, () => rangeAround(area, path));
	}

	/** An area of one colour, whose transparency is a gradient. */
	renderPolyPolygonAlphaGradient(context: Context, area: GradientArea): void {
		const { alphaGradient, path, color, bounds } = area;
		if (!alphaGradient || !path) return;
		const stops = this._rampStops(alphaGradient, this._parseColor(color && this._fillColor(color)));
		keepState(context, () => {
			context.clip(pathOf(area, path), 'evenodd');
			const range = Range2D.fromArray(bounds);
			this._fillRampOnce(context, alphaGradient, range, stops, () => rangeAround(area, path));
		});
	}

	_paintGradient(
		context: Context,
		{ gradient, alphaGradient, transparency = 0 }: FillGradient | GradientArea,
		range: Range2D | undefined,
		clip: () => void,
		findArea: AreaFinder,
	): void {
		const stops = gradient ? this._rampStops(gradient) : [];
		if (!gradient || !stops.length) return;
		const alphaStops = alphaGradient ? this._rampStops(alphaGradient, BLACK) : [];
		keepState(context, () => {
			context.globalAlpha *= 1 - transparency;
			clip();
			const paintOpaque = () => this._fillRampOnce(context, gradient, range, stops, findArea);
			if (!alphaGradient || !alphaStops.length) paintOpaque();
			else
				this.scratch.withEffectSlots(paintOpaque, (slot) => {
					const region = regionOf(context, findArea);
					if (!region) return;
					const colors = this._rampApart(context, slot, region, gradient, range, stops);
					const alpha =
						colors && this._rampApart(context, slot + 1, region, alphaGradient, range, alphaStops);
					if (!alpha) {
						paintOpaque();
						return;
					}
					keepState(colors, () => {
						colors.globalCompositeOperation = 'destination-in';
						this.scratch.drawOnto(colors, alpha, VectorScratchCanvases.wholeTarget(colors));
					});
					this.scratch.drawOnto(context, colors, region);
				});
		});
	}

	/** A boxed ramp is several fills over one another. See-through ones are put together first, so that none shows. */
	private _fillRampOnce(
		context: Context,
		gradient: Gradient,
		range: Range2D | undefined,
		stops: readonly RampStop[],
		findArea: AreaFinder,
	): void {
		const paint = () => this._fillRamp(context, gradient, range, stops);
		if (!isBoxed(gradient) || (context.globalAlpha === 1 && stops.every(({ alpha }) => alpha >= 1))) paint();
		else
			this.scratch.withEffectSlots(paint, (slot) => {
				const region = regionOf(context, findArea);
				if (!region) return;
				const apart = this._rampApart(context, slot, region, gradient, range, stops);
				if (apart) this.scratch.drawOnto(context, apart, region);
				else paint();
			});
	}

	/** On a canvas that covers the region of the target. */
	private _rampApart(
		target: Context,
		slot: number,
		region: EffectRegion,
		gradient: Gradient,
		range: Range2D | undefined,
		stops: readonly RampStop[],
	): Context | undefined {
		const apart = this.scratch.slotContext(slot, region.width, region.height);
		if (!apart) return undefined;
		VectorScratchCanvases.alignWith(apart, target, region);
		this._fillRamp(apart, gradient, range, stops, true);
		return apart;
	}

	/** `isApart`: nothing else is on the canvas. */
	_fillRamp(
		context: Context,
		gradient: Gradient,
		range: Range2D | undefined,
		stops: readonly RampStop[],
		isApart = false,
	): void {
		if (!stops.length) return;
		const border = Math.min(gradient.border ?? 0, WIDEST_BORDER);
		const frame = VectorGradientFrame.create({ ...gradient, border }, range);
		if (!frame) return;
		// The border makes the frame smaller, and what lies around it is to be painted all the same.
		const reach = RAMP_REACH / (1 - Math.max(border, 0));
		keepState(context, () => {
			frame.matrix.applyTo(context);
			const fillAll = (style: string | CanvasGradient) => {
				context.fillStyle = style;
				context.fillRect(-reach, -reach, 2 * reach, 2 * reach);
			};
			if (stops.length === 1) fillAll(this._cssColor(stops[0]));
			else if (!isBoxed(gradient)) fillAll(this._rampGradient(context, gradient.style, stops));
			else {
				fillAll(this._cssColor(stops[0]));
				this._fillBoxedRamp(context, stops, frame.aspectRatio, isApart);
			}
		});
	}

	_rampGradient(context: Context, style: string | undefined, stops: readonly RampStop[]): CanvasGradient {
		// These begin outside, and a canvas in the middle.
		const fromTheMiddle = stops.map((stop) => ({ ...stop, offset: 1 - stop.offset })).reverse();
		if (style === 'axial') return this._mirroredGradient(context, [0, -1, 0, 1], fromTheMiddle);
		const isRound = style === 'radial' || style === 'elliptical';
		const ramp = isRound
			? context.createRadialGradient(0, 0, 0, 0, 0, 1)
			: context.createLinearGradient(0, 0, 0, 1);
		for (const stop of isRound ? fromTheMiddle : stops) ramp.addColorStop(stop.offset, this._cssColor(stop));
		return ramp;
	}

	/** From both ends of the line to its middle; the last colour holds on the part `inner` of each half. */
	_mirroredGradient(
		context: Context,
		line: readonly [x0: number, y0: number, x1: number, y1: number],
		stops: readonly RampStop[],
		inner = 0,
	): CanvasGradient {
		const ramp = context.createLinearGradient(...line);
		const place = ({ offset }: RampStop) => (offset * (1 - inner)) / 2;
		for (const stop of stops) ramp.addColorStop(place(stop), this._cssColor(stop));
		// Of stops at one place, a canvas takes the one first that comes first.
		for (const stop of [...stops].reverse()) ramp.addColorStop(1 - place(stop), this._cssColor(stop));
		return ramp;
	}

	/** The square from -1 to 1: a ramp from top and bottom, and over it one from each side, which meet at 45 degrees. */
	_fillBoxedRamp(context: Context, stops: readonly RampStop[], aspectRatio: number, isApart: boolean): void {
		const innerX = aspectRatio > 1 ? 1 - 1 / aspectRatio : 0;
		const innerY = aspectRatio > 0 && aspectRatio < 1 ? 1 - aspectRatio : 0;
		const box = new Path2D('M-1 -1H1V1H-1Z');
		const sides = new Path2D();
		// They go on outside, where the first colour is all there is. Ending with the box, they would leave a thin line of
		// what lies below them.
		const [outerX, outerY] = [2 - innerX, 2 - innerY];
		for (const side of [-1, 1]) {
			sides.moveTo(side * outerX, -outerY);
			sides.lineTo(side * innerX, -innerY);
			sides.lineTo(side * innerX, innerY);
			sides.lineTo(side * outerX, outerY);
			sides.closePath();
		}
		const fill = (path: Path2D, ramp: CanvasGradient) => {
			if (isApart) {
				// What lies below goes first, or it would show through.
				context.globalCompositeOperation = 'destination-out';
				context.fillStyle = '#000000';
				context.fill(path);
				context.globalCompositeOperation = 'lighter';
			}
			context.fillStyle = ramp;
			context.fill(path);
		};
		fill(box, this._mirroredGradient(context, [0, -1, 0, 1], stops, innerY));
		fill(sides, this._mirroredGradient(context, [-1, 0, 1, 0], stops, innerX));
	}

	static {
		addTopics(VectorGradientPrimitiveRenderer, topics);
	}
}

function isBoxed({ style }: Gradient): boolean {
	return style === 'square' || style === 'rect';
}

/** The pixels to which a fill is confined; nothing when it isn't in sight. */
function regionOf(context: Context, findArea: AreaFinder): EffectRegion | undefined {
	return VectorScratchCanvases.effectRegion(context, findArea()?.toArray(), 0);
}

const ranges = new WeakMap<object, { data: string; range?: Range2D }>();

/** Holds the whole path, with the control points of its curves. Kept for as long as the primitive that has the path. */
function rangeAround(primitive: object, data: string): Range2D | undefined {
	const known = ranges.get(primitive);
	if (known?.data === data) return known.range;
	// The reader passes over arcs.
	const range = /a/i.test(data) ? undefined : Range2D.fromPoints(read(data).flatMap(pointsOf));
	ranges.set(primitive, { data, range });
	return range;
}

function pointsOf({ points }: PathPolygon): { x: number; y: number }[] {
	return points.flatMap((point) => [point, behind(point) ?? point, ahead(point) ?? point]);
}
