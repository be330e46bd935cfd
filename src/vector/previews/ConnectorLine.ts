/**
 * The primitives of a connector's line, as the engine makes them: while somebody draws a connector, and until the engine
 * has answered. Its text is not among them.
 */

import { CurvePolygon2D } from '../../geometry/curves/CurvePolygon2D';
import { equalZero, isZeroVector } from '../../geometry/curves/FloatTools';
import { areaWithoutJoins, placeLineStartEnd } from '../../geometry/curves/LineGeometry';
import { LineLook } from '../../geometry/curves/LineLook';
import { type PathPoint, type PathPolygon, shifted } from '../../geometry/paths/PathGeometry';
import { read } from '../../geometry/paths/SvgPathReader';
import type { Range2D } from '../../geometry/Range2D';
import type {
	ColoredArea,
	LineEndValues,
	LineValues,
	PathData,
	Primitive,
	RangeValues,
	Shadow,
	Stroke,
	UnifiedTransparence,
} from '../../protocol/vectors/primitives';
import { ShadowLook, type ShadowValues } from './ShadowLook';

export interface DrawnLine {
	primitives: Primitive[];
	/** Holds all that they draw, also the shadow. Without points there is none. */
	bounds?: RangeValues;
}

/** In twips: a connector's shadow is scaled as if the connector were a hundredth of a millimetre large. */
const OBJECT_SIZE = 1440 / 2540;

/** The part of a head's width by which the line runs on under the head. */
const UNDER_THE_HEAD = 1 / 15;

/** How far the tip of a sharp corner may reach, in widths of the line. */
const REACH_OF_CORNERS = 5;

type Run = readonly PathPoint[];

export function primitivesOf(run: Run, line?: LineValues | null, shadow?: ShadowValues | null): Primitive[] {
	return build(run, line, shadow).primitives;
}

/** The whole see-through at once, so that its pieces don't show through one another. */
export function seeThroughOf(
	run: Run,
	line: LineValues | null | undefined,
	shadow: ShadowValues | null | undefined,
	transparence: number,
): Primitive[] {
	const { primitives, bounds } = build(run, line, shadow);
	return transparence > 0 ? [seeThrough(transparence, bounds, primitives)] : primitives;
}

export function build(run: Run, line?: LineValues | null, shadow?: ShadowValues | null): DrawnLine {
	const polygon = CurvePolygon2D.fromRun(run);
	const range = polygon.range();
	if (!range) return { primitives: [] };

	const look = new LineLook(line);
	const { node, heads } =
		line?.lineStart || line?.lineEnd
			? withHeads(polygon, look, line.lineStart, line.lineEnd)
			: { node: strokeOf(polygon, look), heads: [] };
	const reach = REACH_OF_CORNERS * look.width;
	const lineRange = heads.reduce((all, head) => all.union(head.range() ?? all), range).expand(reach, reach);
	const bounds = lineRange.toArray();
	const drawn = look.transparence > 0 ? seeThrough(look.transparence, bounds, [node]) : node;
	if (!shadow) return { primitives: [group(drawn)], bounds };

	const { node: shadowNode, range: shadowRange } = shadowOf(drawn, lineRange, new ShadowLook(shadow));
	return {
		primitives: [group(shadowNode, group(drawn))],
		bounds: lineRange.union(shadowRange).toArray(),
	};
}

// --- The line

export function strokeOf(polygon: CurvePolygon2D, look: LineLook): Primitive {
	const line = polygon.simplifyCurveSegments();
	const hasCorner = line.count() > (line.closed ? 1 : 2);
	// No canvas leaves the corners of a line open.
	if (look.join === 'none' && !equalZero(look.width) && hasCorner) {
		const pieces: CurvePolygon2D[] = [];
		if (look.isDashed()) line.applyLineDashing(look.dashes, look.dashesLength, (dash) => pieces.push(dash));
		else pieces.push(line);
		const areas = pieces.flatMap((piece) => areaWithoutJoins(piece, look.width / 2, look.cap));
		return group(group(...areas.map((area) => filled([area], look))));
	}
	const stroke: Stroke = {
		type: 'polygonStroke',
		path: line.toSvgPath(),
		line: { color: look.color, width: look.width, linejoin: look.join, linecap: look.cap },
		stroke: {
			fullDotDashLen: look.dashesLength,
			...(look.dashes.length > 0 && { dotDashArray: look.dashes }),
		},
	};
	return stroke;
}

/** The line ends under its heads, or it would stick out beside their tips. */
function withHeads(
	whole: CurvePolygon2D,
	look: LineLook,
	start: LineEndValues | undefined,
	end: LineEndValues | undefined,
): { node: Primitive; heads: CurvePolygon2D[] } {
	let line = whole.clone();
	line.removeDoublePoints();
	const placed: CurvePolygon2D[][] = [];
	if (line.count() > 1) {
		const length = line.length();
		const place = (head: LineEndValues | undefined, atStart: boolean) =>
			head ? placeLineStartEnd(polygonsOf(head.path ?? ''), line, atStart, head.consumed ?? 0, length) : [];
		placed.push(place(start, true), place(end, false));
		if (start?.consumed || end?.consumed) {
			line = line.snippetAbsolute(coveredBy(start), length - coveredBy(end), length);
		}
	}
	const heads = placed.filter((polygons) => polygons.length > 0);
	const node = {
		type: 'polygonStrokeArrow',
		children: [group(strokeOf(line, look), ...heads.map((polygons) => filled(polygons, look)))],
	};
	return { node, heads: heads.flat() };
}

function coveredBy(head: LineEndValues | undefined): number {
	return (head?.consumed ?? 0) - (head?.width ?? 0) * UNDER_THE_HEAD;
}

/** The polygons of a head, which repeat no point where they close. */
export function polygonsOf(path: PathData): CurvePolygon2D[] {
	return read(path).map((outline) => {
		const polygon = CurvePolygon2D.fromRun(closedExactly(outline), outline.closed);
		polygon.removeDoublePoints();
		return polygon;
	});
}

/** Puts a last point that lies about on the first one exactly there. */
function closedExactly({ points, closed }: PathPolygon): PathPoint[] {
	const first = points[0];
	const last = points[points.length - 1];
	if (!closed || points.length < 2 || !isZeroVector(last.x - first.x, last.y - first.y)) return points;
	const { aheadX, aheadY, ...moved } = shifted(last, { x: first.x - last.x, y: first.y - last.y });
	return [...points.slice(0, -1), { ...moved, x: first.x, y: first.y }];
}

// --- The shadow

function shadowOf(
	line: Primitive,
	lineRange: Range2D,
	look: ShadowLook,
): { node: Primitive; range: Range2D } {
	const matrix = look.matrixFor(OBJECT_SIZE, OBJECT_SIZE, 0, 0);
	const range = lineRange.transform(matrix).expand(look.blur, look.blur);
	const bounds = range.toArray();
	const shadow: Shadow = {
		type: 'shadow',
		color: look.color,
		blur: look.blur,
		matrix: matrix.toArray(),
		bounds,
		children: [line],
	};
	return { node: look.transparence > 0 ? seeThrough(look.transparence, bounds, [shadow]) : shadow, range };
}

// --- Primitives

function group(...children: Primitive[]): Primitive {
	return { type: 'group', children };
}

function filled(polygons: readonly CurvePolygon2D[], look: LineLook): ColoredArea {
	const path = polygons.map((polygon) => polygon.toSvgPath()).join('');
	return { type: 'polyPolygonColor', color: look.color, path };
}

function seeThrough(
	transparence: number,
	bounds: RangeValues | undefined,
	children: Primitive[],
): UnifiedTransparence {
	return { type: 'unifiedTransparence', transparence, ...(bounds && { bounds }), children };
}
