/**
 * A shape that the overlay section draws over the document: its style and its place among the others. What is
 * drawn belongs to the kinds. Once it has been handed to the overlay, every change goes back there for a
 * new paint.
 */

import type { CanvasOverlay } from '../../canvas/sections/CanvasOverlay';
import type { Bounds } from '../../geometry/Bounds';

/** Of one view's paths, a higher group lies over a lower one. */
export const PathGroupType = { CellSelection: 0, TextSelection: 1, CellCursor: 2, Other: 3 } as const;

const defaults = {
	/** -1 for this view's own paths. */
	viewId: -1,
	groupType: PathGroupType.Other as number,

	stroke: true,
	color: '#3388ff',
	/** Width of the line in core pixels. */
	weight: 3,
	/** Of the line. */
	opacity: 1,
	fill: false,
	fillColor: '#3388ff',
	fillOpacity: 0.2,
	fillRule: 'evenodd' as CanvasFillRule,
};

export type PathOptions = Partial<typeof defaults>;

export abstract class CPath {
	private static countObjects = 0;

	/** Never used again; a later path lies over an earlier one of its group. */
	readonly id = ++CPath.countObjects;
	readonly style: Readonly<typeof defaults>;
	/** Set by the overlay. */
	renderer?: CanvasOverlay;

	constructor(options: PathOptions = {}) {
		this.style = { ...defaults, ...options };
	}

	/** In core pixels of the document. Invalid when there is nothing to draw. */
	abstract getBounds(): Bounds;

	abstract updatePath(renderer: CanvasOverlay): void;
}
