/** New drawing objects: the ids that they get, what they will look like, and where they are made. */

import type { VectorEntry } from '../vectors/pages';

/** → By "commandvalues": ids that nobody else gets. */
export const RESERVE_IDS_COMMAND = '.vyx:ReserveObjectIds';
export const reserveIdsRequest = (count: number) => `${RESERVE_IDS_COMMAND}?Count=${count}`;

/** ← */
export interface ReservedIds {
	first: number;
	count: number;
}

/** → Which look new shapes have; a state of the same name tells when it changes. */
export const STYLE_KEY_COMMAND = '.vyx:ShapeStyleKey';

/** ← */
export interface ShapeStyleKey {
	styleKey: string;
}

/** → What the shape of a command looks like, as the server makes it. */
export const SHAPE_GHOST_COMMAND = '.vyx:ShapeGhost';
export const shapeGhostRequest = (shape: string) =>
	`${SHAPE_GHOST_COMMAND}?Shape=${encodeURIComponent(shape)}`;

/** ← The box and the objects as on a page. */
export interface ShapeGhost {
	shape: string;
	styleKey: string;
	x: number;
	y: number;
	width: number;
	height: number;
	/** It stays as wide as it is high. */
	asWideAsHigh?: boolean;
	/** The object, and this view's text in it if it takes one. Ids mean nothing here. */
	objects: readonly VectorEntry[];
	/** Of a text box: one that was only clicked, and gets as wide as its text. */
	grows?: Omit<ShapeGhost, 'grows'>;
}

/** ← The state of ".vyx:DrawMotionPath": the pane of animations wants a path drawn for these objects. */
export interface MotionPathRequest {
	kind: 'curve' | 'polygon' | 'freeform';
	targets: readonly { id: number | string }[];
	/** Seconds. */
	duration?: number | string;
}
