/**
 * A shape that the overlay section draws over the document: its style and its place among the others. What is
 * drawn belongs to the kinds. Once it has been handed to the overlay, every change goes back there for a
 * new paint.
 */

import type { Pane } from '../../app/view/panes';
import type { CanvasOverlay } from '../../canvas/sections/CanvasOverlay';
import { Evented } from '../../core/Evented';
import type { Bounds } from '../../geometry/Bounds';
import type { Point } from '../../geometry/Point';

/** Of one view's paths, a higher group lies over a lower one. */
export const PathGroupType = { CellSelection: 0, TextSelection: 1, CellCursor: 2, Other: 3 } as const;

const defaults = {
	/** -1 for this view's own paths. */
	viewId: -1,
	groupType: PathGroupType.Other as number,
	/** The points count from the overlay's corner, not from the document's. Such paths lie over all others. */
	fixed: false,

	stroke: true,
	color: '#3388ff',
	/** Width of the line in core pixels. */
	weight: 3,
	/** Of the line. */
	opacity: 1,
	lineCap: 'round' as CanvasLineCap,
	lineJoin: 'round' as CanvasLineJoin,
	/**
	 * The line lies wholly within the shape, with sharp corners; else half of it lies on each side. From whole
	 * pixel to whole pixel only the first is sharp, whatever its weight.
	 */
	lineInside: false,
	/** Moves the shape to the right and down, in core pixels. */
	shift: 0,

	fill: false,
	fillColor: '#3388ff',
	fillOpacity: 0.2,
	fillRule: 'evenodd' as CanvasFillRule,
};

type PathStyle = Readonly<typeof defaults>;
export type PathOptions = Partial<PathStyle>;

export interface PathEvents {
	/** The overlay has taken the path, or has let it go. */
	add: object;
	remove: object;
	/** The mouse comes into the path's bounds, or leaves them, at this point of the document in core pixels. */
	mouseenter: { position: Point };
	mouseleave: { position: Point };
}

export abstract class CPath extends Evented<PathEvents> {
	private static countObjects = 0;

	/** Never used again; a later path lies over an earlier one of its group. */
	readonly id = ++CPath.countObjects;
	style: PathStyle;
	/** Set by the overlay, as is `underMouse`. */
	renderer?: CanvasOverlay;
	underMouse = false;

	constructor(options: PathOptions = {}) {
		super();
		this.style = { ...defaults, ...options };
	}

	setStyle(options: PathOptions): void {
		this.style = { ...this.style, ...options };
		this.renderer?.redraw(this);
	}

	/** In core pixels of the document. Invalid when there is nothing to draw. */
	abstract getBounds(): Bounds;

	/** Draws what a pane shows of it. */
	abstract updatePath(renderer: CanvasOverlay, pane: Pane): void;
}
