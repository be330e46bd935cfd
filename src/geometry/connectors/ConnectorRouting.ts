/** What a connector's run is worked out from: the engine's numbers of the connector, and what it is tied to. */

import type { Matrix2D } from '../Matrix2D';
import type { Range2D } from '../Range2D';

/** Lengths are twips of the page. */
export interface ConnectorRouting {
	/**
	 * "ortho" runs only across and down, "bezier" makes curves of that. "three" has a line out of each object and a straight
	 * one between them, "one" is a single straight line.
	 */
	readonly kind: 'ortho' | 'three' | 'one' | 'bezier';
	readonly tieAtStart: ConnectorTie;
	readonly tieAtEnd: ConnectorTie;
	/** How far the user has dragged lines of the run, in the order of `linesWithDeltas`. */
	readonly lineDeltas: readonly number[];
	readonly lineDeltaCount?: number;
	/** What it keeps from the object at its start, across and down, then from the one at its end. */
	readonly nodeDistances: readonly number[];
	/** It keeps off the objects themselves, and not off all that they paint. */
	readonly againstSnapRectangles?: boolean;
	/** It was set from outside and stays as it was drawn, until something that it is tied to moves. */
	readonly trackUserDefined?: boolean;
	/** Curves as other office programs lay them out. */
	readonly curveFollowsOOXML?: boolean;
}

/** Where an end holds on to its object. */
export interface ConnectorTie {
	/** Of a free end, and of one whose glue point is gone. */
	readonly x?: number;
	readonly y?: number;
	/** The id of a glue point, or the number of a side or corner, clockwise from the top and from the top left. */
	readonly point?: number;
	readonly autoVertex?: boolean;
	readonly autoCorner?: boolean;
	/** To whichever side gives the best run. */
	readonly bestVertex?: boolean;
}

/** On the unit square of its object. */
export interface GluePoint {
	readonly id?: number;
	readonly x: number;
	readonly y: number;
	/** Where connectors leave: "left", "right", "top", "bottom", "horizontal" or "vertical"; by its place otherwise. */
	readonly wayOut?: string;
	/** It stays as far from its anchor as it is, in twips, when the object is sized. */
	readonly keepsItsDistance?: boolean;
	/** "left" or "right", and "top" or "bottom": from where it is measured, if not from the middle. */
	readonly fromAcross?: string;
	readonly fromDown?: string;
	/** The shape has it by itself: nobody can change it. */
	readonly fromTheShape?: boolean;
}

/** An object that an end is tied to. */
export interface ConnectorNode {
	/** Its unit square onto the page. */
	readonly transform: Matrix2D;
	/** Around the object itself. */
	readonly snap: Range2D;
	/** Around all that it paints. */
	readonly bound: Range2D;
	readonly gluePoints: readonly GluePoint[];
	/** Top, right, bottom, left. */
	readonly sideGluePoints: readonly { readonly x: number; readonly y: number }[];
}
