/** Darkens the document around an object that is open in its place. */

import { Bounds } from '../../geometry/Bounds';
import type { CPointSet } from '../../geometry/CPointSet';
import type { PathOptions } from './CPath';
import { CPathGroup } from './CPathGroup';
import { CRectangle } from './CRectangle';

/** Core pixels; no canvas is as large. */
const FAR = 1_000_000;

const darkness: PathOptions = { fixed: true, stroke: false, fillColor: 'black', fillOpacity: 0.25 };

export class CDarkOverlay extends CPathGroup<CRectangle> {
	constructor(pointSet: CPointSet) {
		super(Array.from({ length: 4 }, () => new CRectangle(new Bounds(), darkness)));
		this.setPointSet(pointSet);
	}

	/** The object's corners as `CPointSet.fromBounds` gives them, from the overlay's corner. None ends the darkness. */
	setPointSet(pointSet: CPointSet): void {
		const [topLeft, , bottomRight] = pointSet.getPointArray() ?? [];
		const bands = topLeft ? bandsAround(new Bounds(topLeft, bottomRight)) : [];
		for (const [at, band] of this.paths.entries()) band.setBounds(bands[at] ?? new Bounds());
	}
}

/** Above, to the left, to the right and below. */
function bandsAround({ min, max }: Bounds): Bounds[] {
	return [
		new Bounds([-FAR, -FAR], [FAR, min.y]),
		new Bounds([-FAR, min.y], [min.x, max.y]),
		new Bounds([max.x, min.y], [FAR, max.y]),
		new Bounds([-FAR, max.y], [FAR, FAR]),
	];
}
