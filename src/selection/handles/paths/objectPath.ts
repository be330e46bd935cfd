/** The path of the one object that is selected. What people do to it shows at once, and goes to the server. */

import { CurvePolygon2D } from '../../../geometry/curves/CurvePolygon2D';
import { Matrix2D } from '../../../geometry/Matrix2D';
import { type PathPolygon, rangeOf } from '../../../geometry/paths/PathGeometry';
import {
	changedPath,
	inWholeTwips,
	type PathChange,
	squareAround,
} from '../../../geometry/paths/pathChanges';
import { changesAfter } from '../../../geometry/paths/pathEdits';
import { setObjectPath, setObjectPoints } from '../../../protocol/objects/handles';
import { readPath, writePath } from '../../../protocol/objects/paths';
import type { VectorEntry } from '../../../protocol/vectors/pages';
import type { Primitive } from '../../../protocol/vectors/primitives';
import { changeOutbox } from '../../keys/ChangeOutbox';
import { boxOfTheObject } from '../../objects/boxes';
import { currentPart, objectOf } from '../../objects/page';
import { changeObjectBy } from '../../objects/pendingChanges';
import { selection } from '../../selection';
import { canBeResized } from '../permissions';
import type { PathSink } from './PathEditing';

type Path = readonly PathPolygon[];

/** Nothing where several are selected, or one that isn't drawn by points. */
export function editedPath(objectIds: readonly number[]): Path | undefined {
	const [only, ...others] = objectIds;
	const path = only === undefined || others.length ? undefined : objectOf(only)?.path;
	return path?.length && canBeResized(objectIds) ? path : undefined;
}

export class ObjectPathSink implements PathSink {
	constructor(private readonly objectId: number) {}

	/** Both ends go on from whole twips. */
	changePoints(changes: readonly PathChange[]): void {
		const whole = inWholeTwips(changes);
		const message = setObjectPoints.write({
			id: this.objectId,
			changes: whole,
			version: currentPart()?.version,
		});
		const seen = objectOf(this.objectId)?.path ?? [];
		// A key that is held may take its point away and go on with another: the server hears of both.
		const pointCount = seen.reduce((sum, { points }) => sum + points.length, 0);
		const ids = [this.objectId, pointCount];
		this.send(message, ids, (path) => changedPath(path, changesAfter(seen, path, whole)));
	}

	replacePath(path: Path): void {
		const whole = readPath(writePath(path));
		if (!whole || writePath(objectOf(this.objectId)?.path ?? []) === writePath(whole)) return;
		this.send(setObjectPath.write({ id: this.objectId, path: whole }), [this.objectId], () => whole);
	}

	deleteObject(): void {
		selection.deleteTheObjectsHere();
	}

	private send(message: string, ids: readonly number[], change: (path: Path) => Path): void {
		const ticket = changeOutbox.send(message, ids);
		changeObjectBy(this.objectId, (object) => withPath(object, change(object.path ?? [])), ticket);
	}
}

/** The object lies where the server will have it: whoever moves it next says so by its square. */
function withPath(object: VectorEntry, path: Path): VectorEntry {
	const transform = squareAround(path, Matrix2D.fromArray(object.transform)).toArray();
	return { ...object, ...boxAround(object, path), path, transform, primitives: drawnAlong(object, path) };
}

/** What it paints reaches as far beyond the path as before. */
function boxAround(object: VectorEntry, path: Path): Partial<VectorEntry> {
	const box = boxOfTheObject(object);
	if (!box || !object.path?.length) return {};
	const [before, now] = [rangeOf(object.path), rangeOf(path)];
	const x = now.minX + box.minX - before.minX;
	const y = now.minY + box.minY - before.minY;
	const [right, lower] = [now.maxX + box.maxX - before.maxX, now.maxY + box.maxY - before.maxY];
	return { x, y, width: right - x, height: lower - y };
}

/** Areas and lines that run along the path follow it. What is made otherwise, as heads of lines, waits for the server. */
function drawnAlong({ path = [], primitives }: VectorEntry, along: Path): readonly Primitive[] | undefined {
	if (path.length !== along.length) return primitives;
	const areas = [path, along].map((all) => {
		const closed = all.filter((polygon) => polygon.closed);
		return (closed.length ? closed : all).map((polygon) => curvesOf(polygon).toSvgPath()).join('');
	});
	const lines = path.map((polygon, at) =>
		[polygon, along[at]].map((each) => curvesOf(each).simplifyCurveSegments().toSvgPath()),
	);
	const runs = new Map([areas, ...lines] as [before: string, after: string][]);
	const follow = (all: readonly Primitive[]): readonly Primitive[] =>
		all.map((primitive) => {
			const run = runs.get((primitive as { path?: string }).path ?? '');
			if (run !== undefined) return { ...primitive, path: run };
			return primitive.children ? { ...primitive, children: follow(primitive.children) } : primitive;
		});
	return primitives && follow(primitives);
}

const curvesOf = ({ points, closed }: PathPolygon) => CurvePolygon2D.fromRun(points, closed);
