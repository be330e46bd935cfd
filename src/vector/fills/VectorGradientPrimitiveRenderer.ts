/** Draws gradients: the engine's own, of six styles, and those of SVG pictures. */

import { Matrix2D } from '../../geometry/Matrix2D';
import { ahead, behind, type PathPolygon } from '../../geometry/paths/PathGeometry';
import { read } from '../../geometry/paths/SvgPathReader';
import { Range2D } from '../../geometry/Range2D';
import type {
	ColorStop,
	FillGradient,
	Gradient,
	GradientArea,
	SvgGradient,
} from '../../protocol/vectors/primitives';
import { type Context, keepState, pathOf } from '../canvases';
import { type EffectRegion, VectorScratchCanvases } from '../effects/VectorScratchCanvases';
import { VectorGradientFrame } from './VectorGradientFrame';

/** How far a ramp is painted around the origin of its frame, where all of it lies within 1. */
const RAMP_REACH = 4;
/** A wider border would leave no room for the ramp, and nothing would be painted. */
const WIDEST_BORDER = 0.999;

/** Around all that is filled; without an answer it may be anywhere. Asked only where a canvas apart is needed. */
type AreaFinder = () => Range2D | undefined;

const BLACK = { red: 0, green: 0, blue: 0, alpha: 1 };

interface RampColor {
	/** Whole numbers to 255. */
	red: number;
	green: number;
	blue: number;
	/** 0 to 1 */
	alpha: number;
}

interface RampStop extends RampColor {
	offset: number;
}

/** An SVG gradient that would repeat more often doesn't repeat at all. */
const MAXIMUM_REPEATS = 512;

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

	// --- A gradient's colours as stops of a ramp

	/** With a `fill`, the ramp has that colour all along, and is the more transparent the brighter its stops are. */
	_rampStops(gradient: Gradient, fill?: RampColor): RampStop[] {
		const stops = placed(gradient.colorStops).map(({ offset, color, opacity }): RampStop => {
			if (fill) return { ...fill, alpha: 1 - luminance(this._parseColor(color)), offset };
			const own = this._parseColor(color && this._fillColor(color));
			return { ...own, alpha: typeof opacity === 'number' ? opacity : own.alpha, offset };
		});
		const { steps = 0 } = gradient;
		return steps > 0 && stops.length > 1 ? this._bandStops(stops, steps) : stops;
	}

	/** The first band between two stops has the colour of the one, the last band that of the other. */
	_bandStops(stops: readonly RampStop[], steps: number): RampStop[] {
		const banded: RampStop[] = [];
		for (const [at, second] of stops.entries()) {
			const first = stops[at - 1];
			// Stops at one place are a hard edge already.
			if (!first || !(second.offset > first.offset)) continue;
			const bands = Math.max(1, Math.min(Math.floor(steps), this._bandLimit(first, second)));
			const width = (second.offset - first.offset) / bands;
			for (let band = 0; band < bands; band++) {
				const color = bands > 1 ? this._mixColor(first, second, band / (bands - 1)) : first;
				const [from, to] = [first.offset + band * width, first.offset + (band + 1) * width];
				// Rounding may carry the last one past the end, which a canvas refuses.
				banded.push({ ...color, offset: from }, { ...color, offset: Math.min(to, second.offset) });
			}
		}
		return banded.length ? banded : [...stops];
	}

	/** More bands than this can't be told apart. */
	_bandLimit(first: RampColor, second: RampColor): number {
		const difference = Math.max(
			Math.abs(second.red - first.red),
			Math.abs(second.green - first.green),
			Math.abs(second.blue - first.blue),
			// Stops of a transparency differ in nothing else.
			Math.abs(second.alpha - first.alpha) * 255,
		);
		return Math.round(difference / 2);
	}

	_mixColor(first: RampColor, second: RampColor, share: number): RampColor {
		const mix = (from: number, to: number) => from + (to - from) * share;
		return {
			red: Math.round(mix(first.red, second.red)),
			green: Math.round(mix(first.green, second.green)),
			blue: Math.round(mix(first.blue, second.blue)),
			alpha: mix(first.alpha, second.alpha),
		};
	}

	/** What is no colour is black. */
	_parseColor(color: unknown): RampColor {
		const [, digits = '0'] = /^#([\da-f]{6})/i.exec(String(color)) ?? [];
		const value = Number.parseInt(digits, 16);
		return { red: value >> 16, green: (value >> 8) & 255, blue: value & 255, alpha: 1 };
	}

	_cssColor({ red, green, blue, alpha }: RampColor): string {
		return `rgba(${red},${green},${blue},${alpha})`;
	}

	// --- Gradients of SVG pictures, which keep their colours, whatever the theme

	/** From 0 to 1 along x, before the picture's own mapping. */
	renderSvgLinearGradient(context: Context, area: SvgGradient): void {
		this._paintSvgGradient(context, area, ({ minX, maxX }, stops) => {
			const repeats = this._repeats(area);
			const start = repeats ? Math.floor(minX) : Math.min(minX, 0);
			const end = repeats ? Math.ceil(maxX) : Math.max(maxX, 1);
			const ramp = context.createLinearGradient(start, 0, end, 0);
			this._addSvgStops(ramp, stops, area, start, end);
			return ramp;
		});
	}

	/** From the origin to the circle of radius 1. */
	renderSvgRadialGradient(context: Context, area: SvgGradient): void {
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
	}

	_paintSvgGradient(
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
	}

	/** `start` and `end` are where the canvas's gradient begins and ends, in the SVG gradient's own space. */
	_addSvgStops(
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
	}

	_svgStopColor({ color, opacity }: ColorStop): string {
		return this._cssColor({ ...this._parseColor(color), alpha: typeof opacity === 'number' ? opacity : 1 });
	}

	_repeats({ spreadMethod }: Pick<SvgGradient, 'spreadMethod'>): boolean {
		return spreadMethod === 'repeat' || spreadMethod === 'reflect';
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

/** Those stops that say where they are; a canvas takes no others. */
export function placed<Stop extends { offset: number }>(stops: readonly Stop[] | undefined): Stop[] {
	return (stops ?? [])
		.filter(({ offset }) => Number.isFinite(offset))
		.map((stop) => ({ ...stop, offset: Math.min(Math.max(stop.offset, 0), 1) }));
}

function luminance({ red, green, blue }: RampColor): number {
	return (0.299 * red + 0.587 * green + 0.114 * blue) / 255;
}
