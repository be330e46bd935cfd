/** An overlay path of closed rings, such as the marks of the cells that a formula refers to. */

import type { Pane } from '../../app/view/panes';
import type { CanvasOverlay } from '../../canvas/sections/CanvasOverlay';
import type { CPointSet } from '../../geometry/CPointSet';
import type { PathOptions } from './CPath';
import { CPolyline } from './CPolyline';

export class CPolygon extends CPolyline {
	constructor(pointSet: CPointSet, options?: PathOptions) {
		super(pointSet, { fill: true, ...options });
	}

	override updatePath(renderer: CanvasOverlay, pane: Pane): void {
		renderer.updatePoly(this, this.rings, pane);
	}
}
