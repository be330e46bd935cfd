/**
 * The tail of a caption leads from its box to a place on the page, and stays there when the box is moved. Until the
 * engine has answered a change, the client lays the tail by the engine's rules. All places are twips of the page.
 */

import { Matrix2D } from '../../geometry/Matrix2D';
import { Point } from '../../geometry/Point';
import { Range2D } from '../../geometry/Range2D';
import type { CaptionValues, VectorEntry } from '../../protocol/vectors/pages';
import type { Hairline, Primitive, Stroke, Transform } from '../../protocol/vectors/primitives';

export interface Exit {
	/** Beside the box. */
	at: Point;
	/** Whether the tail leaves by the left or the right side. */
	acrossTheSide: boolean;
	/** −1 for the left or the top side, 1 for the right or the bottom one. */
	side: -1 | 1;
}

const STRAIGHT_BESIDE = 1;
const STRAIGHT = 2;
const HORIZONTAL = 0;
const BEST_FIT = 2;
const TAIL_END_HANDLE = 9;

/** Where the tail leaves the box on its way to the end. */
export function leaving(caption: CaptionValues, end: Point, box: Range2D): Exit {
	const { type, escapeDirection, escapeRelative, escapeAbsolute = 0, gap = 0 } = caption;
	const along = (from: number, length: number) =>
		from + (escapeRelative === undefined ? escapeAbsolute : (length * escapeRelative) / 10_000);
	const [alongX, alongY] = [along(box.minX, box.width), along(box.minY, box.height)];

	const left = box.minX - gap;
	const right = box.maxX + gap;
	const side = end.x - left < right - end.x ? -1 : 1;
	const horizontal: Exit = { at: new Point(side < 0 ? left : right, alongY), acrossTheSide: true, side };

	const top = box.minY - gap;
	const bottom = box.maxY + gap;
	const edge = end.y - top < bottom - end.y ? -1 : 1;
	const vertical: Exit = { at: new Point(alongX, edge < 0 ? top : bottom), acrossTheSide: false, side: edge };

	// A tail beside the box runs along the side that it leaves by: for it all is the other way round.
	const isBeside = type === STRAIGHT_BESIDE;
	if (escapeDirection !== BEST_FIT)
		return (escapeDirection === HORIZONTAL) === isBeside ? vertical : horizontal;
	const [across, down] = [end.distanceTo(horizontal.at), end.distanceTo(vertical.at)];
	return (isBeside ? down >= across : down < across) ? vertical : horizontal;
}

/** The tail's points, from its end to the box. */
export function laidOut(caption: CaptionValues, end: Point, box: Range2D): Point[] {
	const { type, fitLineLength, lineLength = 0 } = caption;
	const { at, acrossTheSide, side } = leaving(caption, end, box);
	if (type === STRAIGHT_BESIDE) return [acrossTheSide ? new Point(at.x, end.y) : new Point(end.x, at.y), at];
	if (type === STRAIGHT) return [end, at];
	const bend = (from: number, to: number) => (fitLineLength ? (from + to) / 2 : from + side * lineLength);
	return [end, acrossTheSide ? new Point(bend(at.x, end.x), at.y) : new Point(at.x, bend(at.y, end.y)), at];
}

export function endOf({ handles }: VectorEntry): Point | undefined {
	const handle = handles?.find(({ kind }) => kind === TAIL_END_HANDLE);
	return handle && new Point(handle.x, handle.y);
}

export function boxOf(mapping: Matrix2D): Range2D {
	return new Range2D(0, 0, 1, 1).transform(mapping);
}

/**
 * The object's primitives, to be drawn under the change, with the tail's end where it was. Nothing for what has no tail:
 * it moves as a whole.
 */
export function changedBy(object: VectorEntry, change: Matrix2D): Primitive[] | undefined {
	const { primitives } = object;
	const tail = tailOf(object, change);
	if (!primitives || !tail) return undefined;
	const earlier = loneTransform(primitives);
	if (!earlier) return relaid(primitives, tail, change.invert());
	const [transform, matrix] = earlier;
	return [{ ...transform, children: relaid(transform.children, tail, matrix.then(change).invert()) }];
}

/** Lays the tail anew in the object itself, where its primitives hang below one change that was laid over them. */
export function layAnew(object: VectorEntry): void {
	const earlier = object.primitives && loneTransform(object.primitives);
	const tail = earlier && tailOf(object, Matrix2D.IDENTITY);
	if (!tail) return;
	const [transform, matrix] = earlier;
	(transform as { children?: readonly Primitive[] }).children = relaid(
		transform.children,
		tail,
		matrix.invert(),
	);
}

/** Between the end and the box as the change leaves it. */
function tailOf(object: VectorEntry, change: Matrix2D): Point[] | undefined {
	const end = endOf(object);
	const mapping = Matrix2D.fromArray(object.transform);
	return object.caption && end && mapping && laidOut(object.caption, end, boxOf(mapping.then(change)));
}

/** A change that the engine hasn't answered yet. */
function loneTransform(primitives: readonly Primitive[]): [Transform, Matrix2D] | undefined {
	const [transform, ...others]: readonly (Transform | undefined)[] = primitives;
	const matrix = Matrix2D.fromArray(transform?.matrix);
	return transform?.type === 'transform' && matrix && !others.length ? [transform, matrix] : undefined;
}

export function strokeIn(primitives: readonly Primitive[] | undefined): Stroke | undefined {
	for (const primitive of primitives ?? []) {
		const stroke = primitive?.type === 'polygonStroke' ? primitive : strokeIn(primitive?.children);
		if (stroke) return stroke;
	}
	return undefined;
}

/** A new tree with every tail along the points, which `inside` takes into the coordinates of the list. */
export function relaid(
	primitives: readonly Primitive[] | undefined,
	tail: readonly Point[],
	inside?: Matrix2D | null,
): Primitive[] {
	const path = tail
		.map(({ x, y }) => (inside ? inside.apply(x, y) : { x, y }))
		.map(({ x, y }, at) => `${at ? 'L' : 'M'} ${x} ${y}`)
		.join(' ');
	return withTails(primitives ?? [], path);
}

function withTails(primitives: readonly Primitive[], path: string): Primitive[] {
	return primitives.filter((primitive) => primitive).map((primitive) => withTail(primitive, path));
}

function withTail(primitive: Primitive, path: string): Primitive {
	const { type, children } = primitive;
	if (type === 'captionTail') return { ...primitive, children: tailAlong(children, path) };
	if (!children) return primitive;
	const copy = { ...primitive, children: withTails(children, path) };
	// Effects draw only what lies in their bounds, and the tail may now reach out of them.
	if (holdsTail(copy)) delete (copy as { bounds?: unknown }).bounds;
	return copy;
}

function holdsTail({ type, children }: Primitive): boolean {
	return type === 'captionTail' || (children?.some(holdsTail) ?? false);
}

function tailAlong(old: readonly Primitive[] | undefined, path: string): Primitive[] {
	const isHidden = old?.[0]?.type === 'hiddenGeometry';
	const stroke = isHidden ? undefined : strokeIn(old);
	const line: Stroke | Hairline = stroke ? { ...stroke, path } : { type: 'polygonHairline', path };
	return isHidden ? [{ type: 'hiddenGeometry', children: [line] }] : [line];
}
