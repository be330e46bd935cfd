/**
 * What of a tree of primitives lies under a point: text, a line, an area, a picture or a single point. It takes what the
 * engine would take for a press at that place.
 *
 * Lengths are twips. Transforms within a tree are undone on the point, so that no geometry has to go through them.
 */

import { Matrix2D } from '../../geometry/Matrix2D';
import type { Point } from '../../geometry/Point';
import { Range2D } from '../../geometry/Range2D';
import type { VectorEntry } from '../../protocol/vectors/pages';
import type {
	ColoredArea,
	LineValues,
	Mask,
	PathData,
	PointArray,
	Primitive,
	RunPrimitive,
	Stroke,
	TextField,
	Transform,
} from '../../protocol/vectors/primitives';
import { type Context, canvases, keepState, pathOf as keptPathOf } from '../canvases';
import { caps, joins } from '../shapes/shapes';
import { cssFont, DEFAULT_SIZE, resolveFontFamily } from '../text/fonts';
import { _advanceDistances, LARGEST_FONT, pieceOf } from '../text/runs';
import { childrenOf, type Geometry, geometryOf, matrixThrough, unitSquare } from './geometry';
import * as VectorOutline from './VectorOutline';

export { matrixThrough };

/** A point, and how far from it geometry still counts. */
export interface HitPosition {
	readonly x: number;
	readonly y: number;
	readonly toleranceX: number;
	readonly toleranceY: number;
}

/** What holds for the primitive at hand by what is around it. */
export interface HitWalk {
	readonly textOnly: boolean;
	/** The primitive is there only to be hit. */
	readonly hidden: boolean;
	/** Only who edits sees it. */
	readonly editView: boolean;
	readonly link: boolean;
	/** The text belongs to a text field or a bullet. */
	readonly field: boolean;
	/** To the coordinates that were asked about. */
	readonly matrix: Matrix2D;
}

export interface PrimitiveHit extends Pick<HitWalk, 'hidden' | 'editView' | 'link' | 'field'> {
	readonly kind: 'text' | 'line' | 'fill' | 'bitmap' | 'point';
	/** The point lies beside the area, near its edge. */
	readonly edge: boolean;
	/** What was hit, in the coordinates that were asked about; none for texts and points. */
	readonly path?: Path2D;
}

export interface EntryHit {
	readonly id: number;
	readonly entry: VectorEntry;
	/** Its box, in the coordinates of its primitives. */
	readonly range: Range2D;
	readonly position: HitPosition;
}

/** A page: its objects, and their ids from back to front. */
export interface HitPart {
	readonly order: readonly number[];
	readonly objects: ReadonlyMap<number, VectorEntry>;
}

/** The frontmost object that takes the point. `originOf` says where its primitives begin. */
export function topmostEntryAt(
	part: HitPart,
	position: HitPosition,
	accept: (entry: VectorEntry, id: number) => boolean,
	originOf: (entry: VectorEntry) => Pick<Point, 'x' | 'y'> | null | undefined,
	takes: (hit: EntryHit) => boolean,
): EntryHit | undefined {
	const { order, objects } = part;
	const { x, y, toleranceX, toleranceY } = position;
	for (let at = order.length - 1; at >= 0; at--) {
		const id = order[at];
		const entry = objects.get(id);
		if (!entry || !accept(entry, id)) continue;
		const { x: left = 0, y: top = 0, width = 0, height = 0 } = entry;
		if (x < left - toleranceX || x > left + width + toleranceX) continue;
		if (y < top - toleranceY || y > top + height + toleranceY) continue;
		const origin = originOf(entry);
		if (!origin) continue;
		const [minX, minY] = [left - origin.x, top - origin.y];
		const hitEntry = {
			id,
			entry,
			range: new Range2D(minX, minY, minX + width, minY + height),
			position: { ...position, x: x - origin.x, y: y - origin.y },
		};
		if (takes(hitEntry)) return hitEntry;
	}
	return undefined;
}

/** The last in paint order that is hit lies on top. `range` is what the object covers, for backgrounds. */
export function hit(
	primitives: readonly Primitive[] | undefined,
	position: HitPosition,
	range?: Range2D,
	walk = wholeOf(),
): PrimitiveHit | undefined {
	let topmost: PrimitiveHit | undefined;
	for (const primitive of primitives ?? [])
		topmost = hitPrimitive(primitive, position, range, walk) ?? topmost;
	return topmost;
}

export function isHit(
	primitives: readonly Primitive[] | undefined,
	position: HitPosition,
	range?: Range2D,
): boolean {
	return hit(primitives, position, range) !== undefined;
}

export function isHitText(primitives: readonly Primitive[] | undefined, position: HitPosition): boolean {
	return hit(primitives, position, undefined, { ...wholeOf(), textOnly: true }) !== undefined;
}

type Rule = (
	primitive: Primitive,
	position: HitPosition,
	range: Range2D | undefined,
	walk: HitWalk,
) => PrimitiveHit | undefined;

const text: Rule = (run, position, _range, walk) => result('text', walk, isInText(run, position));

const moved: Rule = ({ matrix, children }: Transform, position, range, walk) =>
	hit(children, positionThrough(position, Matrix2D.fromArray(matrix)), range, {
		...walk,
		matrix: matrixThrough(walk.matrix, matrix),
	});

/** The children, with something that holds for all of them. */
const marked =
	(marks: (primitive: Primitive, walk: HitWalk) => Partial<HitWalk>): Rule =>
	(primitive, position, range, walk) =>
		hit(primitive.children, position, range, { ...walk, ...marks(primitive, walk) });

/** What neither is plain geometry nor just holds others. */
const rules = new Map<string, Rule>([
	['textSimplePortion', text],
	['textDecoratedPortion', text],
	['transform', moved],
	['reflection', moved],
	[
		'mask',
		(mask, position, range, walk) => {
			const { clip, children } = mask as Mask;
			return clip && !hitFill(keptPathOf(mask, clip), position)
				? undefined
				: hit(children, position, range, walk);
		},
	],
	['hiddenGeometry', marked(() => ({ hidden: true }))],
	['exclusiveEditView', marked(() => ({ editView: true }))],
	['textHierarchyBullet', marked(() => ({ field: true }))],
	[
		'textHierarchyField',
		marked(({ fieldType }: TextField, { link }) => ({ field: true, link: link || fieldType === 'url' })),
	],
	[
		'backgroundColor',
		(_background, position, range, walk) => {
			const toHere = walk.matrix.invert();
			if (walk.textOnly || !range || !toHere) return undefined;
			const path = pathThrough(pathOfRange(range), toHere);
			return fillResult(walk, hitFill(path, position), path);
		},
	],
	[
		'pointArray',
		(points, position, _range, walk) => result('point', walk, !walk.textOnly && isAtPoint(points, position)),
	],
	['shadow', () => undefined],
]);

export function hitPrimitive(
	primitive: Primitive | undefined,
	position: HitPosition,
	range?: Range2D,
	walk = wholeOf(),
): PrimitiveHit | undefined {
	if (!primitive?.type) return undefined;
	const rule = rules.get(primitive.type);
	if (rule) return rule(primitive, position, range, walk);
	const geometry = geometryOf(primitive);
	if (!geometry) return hit(childrenOf(primitive), position, range, walk);
	return walk.textOnly ? undefined : hitGeometry(primitive, geometry, position, walk);
}

function hitGeometry(
	primitive: Primitive,
	{ kind, shape }: Geometry,
	position: HitPosition,
	walk: HitWalk,
): PrimitiveHit | undefined {
	if (!shape) return undefined;
	const path = typeof shape === 'object' ? VectorOutline.pathOf([shape]) : keptPathOf(primitive, shape);
	if (kind === 'line') {
		const { line } = primitive as Stroke;
		return result(kind, walk, isAlongStrokedPath(path, position, line?.width ?? 0, line), path);
	}
	const answer = hitFill(path, position, (primitive as ColoredArea).fillRule);
	return kind === 'fill' ? fillResult(walk, answer, path) : result(kind, walk, answer !== undefined, path);
}

/** Whether the point lies in an object's own square, which is turned with it. */
export function isInUnitSquare(matrix: Matrix2D | null | undefined, position: HitPosition): boolean {
	return hitFill(pathOfUnitSquare(matrix), position) !== undefined;
}

// --- Paths

/** What is drawn as geometry, as one path; nothing where there is none. */
export function outlineOf(primitives: readonly Primitive[] | undefined): Path2D | undefined {
	const polygons = VectorOutline.polygonsOf(primitives);
	return polygons.length ? VectorOutline.pathOf(polygons) : undefined;
}

export function pathOfUnitSquare(matrix: Matrix2D | null | undefined): Path2D | undefined {
	const square = unitSquare(matrix ?? undefined);
	return square && VectorOutline.pathOf([square]);
}

export function pathOfRange(range: Range2D | null | undefined): Path2D | undefined {
	return range ? pathOfUnitSquare(Matrix2D.fromRange(range)) : undefined;
}

export function pathOf(data: PathData | null | undefined): Path2D | undefined {
	return data ? new Path2D(data) : undefined;
}

export function pathThrough(path: Path2D | undefined, matrix: Matrix2D): Path2D | undefined {
	if (!path) return undefined;
	const through = new Path2D();
	through.addPath(path, new DOMMatrix(matrix.toArray()));
	return through;
}

// --- The way down

export function wholeOf(): HitWalk {
	return {
		textOnly: false,
		hidden: false,
		editView: false,
		link: false,
		field: false,
		matrix: Matrix2D.IDENTITY,
	};
}

/** The position as the children of the matrix are written. What can't be undone changes nothing. */
export function positionThrough(position: HitPosition, matrix: Matrix2D | null | undefined): HitPosition {
	const back = matrix?.invert();
	if (!back) return position;
	const { toleranceX, toleranceY } = position;
	const { x, y } = back.apply(position.x, position.y);
	return {
		x,
		y,
		toleranceX: Math.abs(back.a) * toleranceX + Math.abs(back.c) * toleranceY,
		toleranceY: Math.abs(back.b) * toleranceX + Math.abs(back.d) * toleranceY,
	};
}

export function result(
	kind: PrimitiveHit['kind'],
	walk: HitWalk,
	isHit: boolean,
	path?: Path2D,
): PrimitiveHit | undefined {
	if (!isHit) return undefined;
	const { hidden, editView, matrix } = walk;
	const isText = kind === 'text';
	return {
		kind,
		hidden,
		editView,
		edge: false,
		link: isText && walk.link,
		field: isText && walk.field,
		...(path && { path: pathThrough(path, matrix) }),
	};
}

export function fillResult(
	walk: HitWalk,
	answer: FillAnswer | undefined,
	path?: Path2D,
): PrimitiveHit | undefined {
	const found = result('fill', walk, answer !== undefined, path);
	return found && { ...found, edge: answer === 'edge' };
}

// --- Tests of single things

export type FillAnswer = 'inside' | 'edge';

export function tolerance({ toleranceX, toleranceY }: HitPosition): number {
	return Math.max(toleranceX, toleranceY);
}

export function hitFill(
	path: Path2D | undefined,
	position: HitPosition,
	fillRule?: CanvasFillRule,
): FillAnswer | undefined {
	if (!path) return undefined;
	const rule = fillRule === 'nonzero' ? fillRule : 'evenodd';
	if (context()?.isPointInPath(path, position.x, position.y, rule)) return 'inside';
	return isAlongStrokedPath(path, position, 0) ? 'edge' : undefined;
}

/** The line is as wide as it is drawn, and wider by the tolerance on each side. Gaps between dashes count. */
export function isAlongStrokedPath(
	path: Path2D | undefined,
	position: HitPosition,
	width: number,
	look?: LineValues,
): boolean {
	const measuring = context();
	const reach = width + 2 * tolerance(position);
	if (!path || !measuring || !(reach > 0)) return false;
	let isAlong = false;
	keepState(measuring, () => {
		measuring.lineWidth = reach;
		measuring.lineJoin = joins.get(look?.linejoin) ?? 'miter';
		measuring.lineCap = caps.get(look?.linecap) ?? 'butt';
		isAlong = measuring.isPointInStroke(path, position.x, position.y);
	});
	return isAlong;
}

/** In the box around the letters, which is turned with them. */
export function isInText(run: RunPrimitive, position: HitPosition): boolean {
	const measuring = context();
	const piece = pieceOf(run);
	const { fontSize = DEFAULT_SIZE, italic, familyname } = run;
	if (!measuring || !piece || !(fontSize > 0)) return false;

	const letters = Matrix2D.fromArray(run.matrix) ?? new Matrix2D(fontSize, 0, 0, fontSize, 0, 0);
	const { a, b, c, d, e, f } = letters;
	// There the run begins at the origin and x runs along the baseline, in twips as large as the font's size says.
	const frame = new Matrix2D(a / fontSize, b / fontSize, c / fontSize, d / fontSize, e, f);
	const { x, y, toleranceX, toleranceY } = positionThrough(position, frame);

	const size = Math.min(fontSize, LARGEST_FONT);
	const scale = fontSize / size;
	const measured = { type: run.type, fontSize: size, italic, familyname };
	measuring.font = cssFont(measured, resolveFontFamily(measured));
	const {
		width: natural,
		fontBoundingBoxAscent: ascent = 0.8 * size,
		fontBoundingBoxDescent: descent = 0.2 * size,
	} = measuring.measureText(piece);
	// The letters are drawn as wide as the engine says.
	const advance = _advanceDistances(run, piece)?.at(-1);
	const width = advance === undefined ? natural * scale : advance / (frame.lengthOfXAxis() || 1);
	return (
		x >= -toleranceX &&
		x <= width + toleranceX &&
		y >= -(ascent * scale + toleranceY) &&
		y <= descent * scale + toleranceY
	);
}

export function isAtPoint({ points = [] }: PointArray, position: HitPosition): boolean {
	const reach = tolerance(position);
	return points.some(({ x, y }) => Math.hypot(x - position.x, y - position.y) <= reach);
}

let measuringContext: Context | null | undefined;

/** Measures, and is never shown. None where the platform has no canvases. */
export function context(): Context | undefined {
	if (measuringContext === undefined) measuringContext = canvases.make(1, 1).getContext('2d');
	return measuringContext ?? undefined;
}
