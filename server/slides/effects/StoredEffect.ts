/** What an object does in a show, as it stands in a file behind "--- effects": a line of JSON for each, in their order. */

import type { PathPolygon } from '../../../src/geometry/paths/PathGeometry';
import { readPath } from '../../../src/protocol/objects/paths';

export interface StoredEffect {
	/** Without one it is the slide's own text. */
	readonly object?: number;
	/** Of its text. "each" has those below the title come one after the other. */
	readonly paragraph?: number | 'each';
	/** See `presets.ts`. */
	readonly kind: string;
	/** A click, if nothing is said; with or after the effect before it; or a click on the object with that id. */
	readonly start?: 'with' | 'after' | number;
	/** Seconds after that. */
	readonly delay?: number;
	/** Seconds. */
	readonly duration?: number;
	/** The way of a motion, which hangs on the middle of what moves. */
	readonly path?: readonly PathPolygon[];
}

export function isEffect(record: unknown): record is StoredEffect {
	const { object, paragraph, kind, start, delay, duration, path } = (record ?? {}) as Partial<StoredEffect>;
	const isId = (value: unknown) => value === undefined || Number.isSafeInteger(value);
	const isTime = (value: unknown) => value === undefined || (Number.isFinite(value) && Number(value) >= 0);
	return (
		typeof kind === 'string' &&
		isId(object) &&
		(paragraph === 'each' || isId(paragraph)) &&
		(start === 'with' || start === 'after' || isId(start)) &&
		isTime(delay) &&
		isTime(duration) &&
		(path === undefined ? kind !== 'motion' : isPath(path))
	);
}

const isPath = (path: unknown): boolean => readPath(JSON.stringify({ path })) !== undefined;
