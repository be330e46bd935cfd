/** An overlay path of closed rings, such as the marks of the cells that a formula refers to. */

import type { CanvasOverlay } from '../../canvas/sections/CanvasOverlay';
import { Bounds } from '../../geometry/Bounds';
import type { CPointSet } from '../../geometry/CPointSet';
import type { Point } from '../../geometry/Point';
import { CPath, type PathOptions } from './CPath';

export interface Ring {
	points: readonly Point[];
	bounds: Bounds;
}

export class CPolygon extends CPath {
	private _rings: Ring[] = [];
	private _bounds = new Bounds();

	constructor(pointSet: CPointSet, options: PathOptions = {}) {
		super({ fill: true, ...options });
		this.setPointSet(pointSet);
	}

	/** The points are in core pixels of the document. */
	setPointSet(pointSet: CPointSet): void {
		const oldBounds = this._bounds;
		this._rings = ringsOf(pointSet);
		this._bounds = new Bounds(this._rings.flatMap(({ bounds }) => [bounds.min, bounds.max]));
		this.renderer?.redraw(this, oldBounds);
	}

	override getBounds(): Bounds {
		return this._bounds;
	}

	override updatePath(renderer: CanvasOverlay): void {
		renderer.updatePoly(this, this._rings, renderer.zoomFrameScale());
	}
}

export function ringsOf(pointSet: CPointSet): Ring[] {
	const points = pointSet.getPointArray();
	if (points?.length) return [{ points, bounds: new Bounds(points) }];
	return pointSet.getSetArray()?.flatMap(ringsOf) ?? [];
}
