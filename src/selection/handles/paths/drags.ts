/** Drags that begin on the line of a path, and not at one of its points. */

import type { PathPolygon } from '../../../geometry/paths/PathGeometry';
import { changedPath, type PathChange, type PointPlace } from '../../../geometry/paths/pathChanges';
import { moveOf, moveOfAPolygon } from '../../../geometry/paths/pathEdits';
import { SimplePoint } from '../../../geometry/SimplePoint';
import type { XY } from '../../../geometry/XY';
import type { SelectionInteraction } from '../../drags/SelectionInteraction';
import type { SelectionHandle } from '../SelectionHandle';
import { named, type PathEditing, pointName } from './PathEditing';
import { paintPointWithWeights } from './paint';

/** Carries one part of the path, with all of its points. */
export class PolygonDrag implements SelectionInteraction {
	private by: XY = { x: 0, y: 0 };

	constructor(
		private readonly editing: PathEditing,
		private readonly polygon: number,
		/** The place that was pressed. */
		private readonly at: XY,
		/** By what name the editor knows a handle. */
		private readonly inPath: (name: string) => string | undefined = (name) => name,
	) {}

	move({ x, y }: XY): void {
		this.by = { x: x - this.at.x, y: y - this.at.y };
	}

	/** The object stays where it is. */
	transformation(): undefined {}

	outline(): PathPolygon[] {
		const path = this.editing.path();
		return changedPath(path, moveOfAPolygon(path, this.polygon, this.by));
	}

	handles(known: readonly SelectionHandle[]): SelectionHandle[] {
		const { x, y } = this.by;
		return known.map((handle) => {
			const name = this.inPath(handle.name);
			if (name === undefined || named(name).polygon !== this.polygon) return handle;
			return { ...handle, point: new SimplePoint(handle.point.x + x, handle.point.y + y) };
		});
	}

	finish(to: XY): void {
		this.move(to);
		if (this.by.x || this.by.y) this.editing.movePolygon(this.polygon, this.by);
	}
}

/** Puts a new point into the line where that is nearest to the place that was pressed, and takes it along. */
export class PointAddition implements SelectionInteraction {
	private to?: XY;

	constructor(
		private readonly editing: PathEditing,
		private readonly at: XY,
		private readonly reach: number,
		/** Gets the name of its handle. */
		private readonly whenAdded: (name: string) => void,
	) {}

	move(to: XY): void {
		this.to = to;
	}

	transformation(): undefined {}

	/** Others may change the path meanwhile. */
	private addition(): (PointPlace & { changes: PathChange[] }) | undefined {
		const { editing, at, reach, to } = this;
		const addition = editing.additionAt(at, reach);
		if (!addition) return undefined;
		const moves = to ? moveOf(changedPath(editing.path(), [addition]), addition, to) : [];
		return { ...addition, changes: [addition, ...moves] };
	}

	outline(): PathPolygon[] {
		return changedPath(this.editing.path(), this.addition()?.changes ?? []);
	}

	handles(known: readonly SelectionHandle[]): readonly SelectionHandle[] {
		return known;
	}

	paint(context: CanvasRenderingContext2D): void {
		const addition = this.addition();
		if (addition) paintPointWithWeights(context, this.outline()[addition.polygon].points[addition.point]);
	}

	/** Without a place the point stays on the line. */
	finish(to?: XY): void {
		this.to = to;
		const addition = this.addition();
		if (!addition) return;
		this.editing.change(addition.changes);
		this.whenAdded(pointName(addition.polygon, addition.point));
	}
}
