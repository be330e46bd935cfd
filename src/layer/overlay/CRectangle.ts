/** An overlay path of one rectangle. */

import type { Bounds } from '../../geometry/Bounds';
import { CPointSet } from '../../geometry/CPointSet';
import type { PathOptions } from './CPath';
import { CPolygon } from './CPolygon';

export class CRectangle extends CPolygon {
	constructor(bounds: Bounds, options?: PathOptions) {
		super(pointsOf(bounds), options);
	}

	/** Invalid bounds draw nothing. */
	setBounds(bounds: Bounds): void {
		this.setPointSet(pointsOf(bounds));
	}
}

function pointsOf(bounds: Bounds): CPointSet {
	// Invalid bounds become a set without points, from which `ringsOf` makes no rings. The path
	// stays on the overlay and shows again with the next valid bounds.
	return bounds.isValid() ? CPointSet.fromBounds(bounds) : new CPointSet();
}
