/** An overlay path of open lines, such as those between the panes of a sheet. */

import type { Pane } from '../../app/view/panes';
import type { CanvasOverlay } from '../../canvas/sections/CanvasOverlay';
import { Bounds } from '../../geometry/Bounds';
import type { CPointSet } from '../../geometry/CPointSet';
import { CLineUtil } from '../../geometry/outline';
import type { Point } from '../../geometry/Point';
import { CPath, type PathOptions } from './CPath';

export interface Ring {
	points: readonly Point[];
	bounds: Bounds;
}

/** Core pixels within which two points of a line count as one. */
const SMOOTH_FACTOR = 1;

export class CPolyline extends CPath {
	protected rings: Ring[] = [];
	private _bounds = new Bounds();

	constructor(pointSet: CPointSet, options?: PathOptions) {
		super(options);
		this.setPointSet(pointSet);
	}

	/** The points are in core pixels of the document. */
	setPointSet(pointSet: CPointSet): void {
		const oldBounds = this._bounds;
		this.rings = ringsOf(pointSet);
		this._bounds = new Bounds(this.rings.flatMap(({ bounds }) => [bounds.min, bounds.max]));
		this.renderer?.redraw(this, oldBounds);
	}

	override getBounds(): Bounds {
		return this._bounds;
	}

	override updatePath(renderer: CanvasOverlay, pane: Pane): void {
		const scale = renderer.zoomFrameScale();
		const area = new Bounds(pane.area.min.divideBy(scale), pane.area.max.divideBy(scale));
		const parts = this.rings.flatMap(({ points }) => runsWithin(points, area));
		renderer.updatePoly(this, parts, pane, { scale, closed: false });
	}
}

/** What can be seen of a line: a long one may leave the area and come back. */
function runsWithin(points: readonly Point[], area: Bounds): Ring[] {
	const runs: Point[][] = [];
	let run: Point[] | undefined;
	for (let at = 0; at + 1 < points.length; at++) {
		const [from, to] = CLineUtil.clipSegment(points[at], points[at + 1], area, at > 0);
		if (!from || !to) continue;
		if (!run) {
			run = [from];
			runs.push(run);
		}
		run.push(to);
		if (to !== points[at + 1]) run = undefined;
	}
	return runs.map((run) => ({ points: CLineUtil.simplify(run, SMOOTH_FACTOR), bounds: new Bounds(run) }));
}

/** The rings of a point set, which may be made of several. */
export function ringsOf(pointSet: CPointSet): Ring[] {
	const points = pointSet.getPointArray();
	if (points?.length) return [{ points, bounds: new Bounds(points) }];
	return pointSet.getSetArray()?.flatMap(ringsOf) ?? [];
}
