import type { SimplePoint } from '../../geometry/SimplePoint';
import type { XY } from '../../geometry/XY';
import type { HandleRails } from '../../protocol/vectors/pages';

/** Something to take hold of. Made anew whenever the objects are others. */
export interface SelectionHandle {
	/** Kind, polygon and point, joined by dots. Without a name it is only shown. */
	readonly name: string;
	readonly kind: string;
	/** What it stands for, in twips of the page. It may be drawn beside that. */
	readonly point: SimplePoint;
	/** The number that its object gives it. */
	readonly at?: number;
	/** Of the mouse, as style sheets name it. */
	readonly cursor?: string;
	readonly rails?: HandleRails;
	readonly larger?: boolean;
	/** The handle shows, and does nothing. */
	readonly deactivated?: boolean;
	/** The way in which it is drawn beside its place, and how far, in core pixels. */
	readonly awayFromItsPlace?: XY;
	readonly awayBy?: number;
	/** In radians. */
	readonly turnedBy?: number;
	/** The keyboard passes it over. */
	readonly isForPointer?: boolean;
	/** An end that is dragged would be tied to it. */
	readonly lit?: boolean;
	/** The handle is gone when the drag ends. */
	readonly goes?: boolean;
	/** Half of the box in which a press takes it, in core pixels, where that isn't the usual one. */
	readonly reach?: XY;
}
