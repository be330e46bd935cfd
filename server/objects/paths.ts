/**
 * Objects that are drawn by points, which people move, add and take out one by one. Several do so at a time, and each takes
 * back only their own changes: those of others are then made anew, on the path that there is without them.
 */

import { Matrix2D } from '../../src/geometry/Matrix2D';
import { mapped, type PathPolygon } from '../../src/geometry/paths/PathGeometry';
import { changedPath, type PathChange, squareAround } from '../../src/geometry/paths/pathChanges';
import { changesAfter } from '../../src/geometry/paths/pathEdits';
import type { ObjectFields } from './fields';

type Path = readonly PathPolygon[];

/** On the page: points of the path are changed, or all of it. */
export type PathEdit =
	/** `version` is that of the page for which they were made. */
	{ readonly changes: readonly PathChange[]; readonly version?: number } | { readonly path: Path };

/** What somebody has done to a path, and the path that there was. */
export interface PointsEdit {
	readonly by: unknown;
	readonly before: Path;
	/** Onto the page, as the object lay then. */
	readonly onto: Matrix2D;
	/** Missing where all of it became another one. */
	readonly changes?: readonly PathChange[];
}

const drawnByPoints = new Set<string>(['shape', 'line', 'text'] satisfies ObjectFields['kind'][]);

const through = (path: Path, matrix: Matrix2D) => path.map((polygon) => mapped(polygon, matrix));

/** In twips of the page. Nothing for what has another outline. */
export function pathOnPage({ kind, path, transform, primitives }: ObjectFields): PathPolygon[] | undefined {
	const matrix = Matrix2D.fromArray(transform);
	return path && matrix && !primitives && drawnByPoints.has(kind) ? through(path, matrix) : undefined;
}

/** Nothing where no points would be left. `seen` is the object as it was for who did it. */
export function pathChangeOf(
	kept: ObjectFields,
	seen: ObjectFields,
	to: PathEdit,
	by: unknown,
): { fields: Partial<ObjectFields>; points?: PointsEdit } | undefined {
	const before = pathOnPage(kept);
	const onto = Matrix2D.fromArray(kept.transform);
	if (!before || !onto) return undefined;
	const changes = 'path' in to ? undefined : changesAfter(pathOnPage(seen) ?? before, before, to.changes);
	const path = 'path' in to ? to.path : changedPath(before, changes!);
	if (!path.length) return undefined;
	const back = onto.invert();
	// A flat object has no way back from the page.
	if (!back) return { fields: alongPath(path) };
	return {
		fields: { path: through(path, back), reachesOut: true },
		points: { by, before: kept.path!, onto, changes },
	};
}

/** Nothing where the path is the one that the changes were made for: it is known what came of them. */
export function doneAgain({ before, onto, changes }: PointsEdit, path: Path): Path | undefined {
	const back = onto.invert();
	if (!changes || path === before || !back) return undefined;
	const [was, now] = [through(before, onto), through(path, onto)];
	const changed = changedPath(now, changesAfter(was, now, changes));
	return changed.length ? through(changed, back) : undefined;
}

/** As everybody sees the object: its square lies around its path. */
export function squared(kept: ObjectFields): ObjectFields {
	const { reachesOut, ...fields } = kept;
	const path = reachesOut && pathOnPage(kept);
	return path ? { ...fields, ...alongPath(path, kept.transform) } : fields;
}

/** A change of what everybody sees, for the object as it is kept. */
export function asKept(
	change: Partial<ObjectFields>,
	kept: ObjectFields,
	seen: ObjectFields,
): Partial<ObjectFields> {
	if (!kept.reachesOut || change.reachesOut) return change;
	if ('path' in change) return { transform: seen.transform, ...change, reachesOut: undefined };
	const [from, to, own] = [seen, change, kept].map(({ transform }) => Matrix2D.fromArray(transform));
	if (!to) return change;
	const by = from?.invert()?.then(to);
	return by && own
		? { ...change, transform: own.then(by).toArray() }
		: { path: seen.path, ...change, reachesOut: undefined };
}

/** The path in the unit square, and where that lies: turned as it was, if it was there before. */
export function alongPath(
	path: Path,
	transform?: ObjectFields['transform'],
): Pick<ObjectFields, 'path' | 'transform'> {
	const onto = squareAround(path, Matrix2D.fromArray(transform));
	return { transform: onto.toArray(), path: through(path, onto.invert()!) };
}
