/*
 * Connectors, square objects and pages small enough to work out runs by hand, and runs written as
 * short strings to compare.
 */
import type { VectorEntry } from '../../protocol/vectors/pages';
import type { ConnectorRouting } from './ConnectorRouting';

/** From (0, 0) to (1000, 500), with nothing at its ends. */
export const between: ConnectorRouting = {
	kind: 'ortho',
	tieAtStart: { x: 0, y: 0 },
	tieAtEnd: { x: 1000, y: 500 },
	lineDeltas: [],
	nodeDistances: [0, 0, 0, 0],
};

/**
 * The ties replace those of `between` whole, so no fixed places are left over.
 */
export const joining: ConnectorRouting = {
	...between,
	tieAtStart: { bestVertex: true },
	tieAtEnd: { bestVertex: true },
	nodeDistances: [283, 283, 283, 283],
};

/** 1,000 twips wide and high. */
export const box = (id: number, x: number, y: number, more?: Partial<VectorEntry>): VectorEntry => ({
	id,
	x,
	y,
	width: 1000,
	height: 1000,
	transform: [1000, 0, 0, 1000, x, y],
	...more,
});

/**
 * Arguments go from back to front. An id given twice keeps its last entry but stands twice in
 * `order`.
 */
export function page(...entries: VectorEntry[]) {
	return { objects: new Map(entries.map((entry) => [entry.id, entry])), order: entries.map(({ id }) => id) };
}

/** "x y" of each point. */
export const placesOf = (run: readonly { x: number; y: number }[] | undefined) =>
	run?.map(({ x, y }) => `${x} ${y}`);
