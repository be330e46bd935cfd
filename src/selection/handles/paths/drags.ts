/** Drags that begin on the line of a path, and not at one of its points. */

import type { PathPolygon } from '../../../geometry/paths/PathGeometry';
import { changedPath, type PathChange } from '../../../geometry/paths/pathChanges';
import { moveOf, moveOfAPolygon } from '../../../geometry/paths/pathEdits';
import { SimplePoint } from '../../../geometry/SimplePoint';
import type { Way } from '../../contexts/ClassicContext';
import type { SelectionInteraction } from '../../drags/SelectionInteraction';
import type { SelectionHandle } from '../SelectionHandle';
import { named, type PathEditing } from './PathEditing';
import { paintPointWithWeights } from './paint';

/** Carries one part of the path, with all of its points. */
export class PolygonDrag implements SelectionInteraction {
	private by: Way = { x: 0, y: 0 };

	constructor(
		private readonly editing: PathEditing,
		private readonly polygon: number,
		/** The place that was pressed. */
		private readonly at: Way,
		/** By what name the editor knows a handle. */
		private readonly inPath: (name: string) => string | undefined = (name) => name,
	) {}

	move({ x, y }: Way): void {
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

	finish(to: Way): void {
		this.move(to);
		if (this.by.x || this.by.y) this.editing.movePolygon(this.polygon, this.by);
	}
}

/** Puts a new point into the line, and takes it along. */
export class PointAddition implements SelectionInteraction {
	private to: Way;

	constructor(
		private readonly editing: PathEditing,
		private readonly addition: PathChange & { does: 'add' },
		private readonly whenAdded: () => void,
	) {
		this.to = addition.at;
	}

	move(to: Way): void {
		this.to = to;
	}

	transformation(): undefined {}

	private changes(): PathChange[] {
		const { addition, editing, to } = this;
		return [addition, ...moveOf(changedPath(editing.path(), [addition]), addition, to)];
	}

	outline(): PathPolygon[] {
		return changedPath(this.editing.path(), this.changes());
	}

	handles(known: readonly SelectionHandle[]): readonly SelectionHandle[] {
		return known;
	}

	paint(context: CanvasRenderingContext2D): void {
		const { polygon, point } = this.addition;
		paintPointWithWeights(context, this.outline()[polygon].points[point]);
	}

	finish(to = this.to): void {
		this.move(to);
		this.editing.change(this.changes());
		this.whenAdded();
	}
}
