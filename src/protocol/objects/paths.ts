/** Paths on the wire: whole ones, and changes of their points. Lengths are twips. */

import type { PathPoint, PathPolygon } from '../../geometry/paths/PathGeometry';
import { CORNER, type PathChange, SMOOTH, SYMMETRIC } from '../../geometry/paths/pathChanges';
import { escapeToken, isPossible, type TokenType, unescapeToken } from '../forms';

/** "path" is how a command names it. */
export function writePath(path: readonly PathPolygon[]): string {
	return JSON.stringify({
		path: path.map(({ closed = false, points }) => ({ closed, points: points.map(inWholeTwips) })),
	});
}

/** Fields without a value are left out. */
function inWholeTwips({ x, y, behindX, behindY, aheadX, aheadY, continuity }: PathPoint): PathPoint {
	// An absent control point stays undefined, and JSON.stringify drops such fields; rounding it
	// directly would give NaN, which is written as null. Zero stays 0.
	const whole = (value: number | undefined) => value && Math.round(value);
	return {
		x: Math.round(x),
		y: Math.round(y),
		behindX: whole(behindX),
		behindY: whole(behindY),
		aheadX: whole(aheadX),
		aheadY: whole(aheadY),
		continuity,
	};
}

/** Nothing where it isn't a path with at least one point. */
export function readPath(json: string): PathPolygon[] | undefined {
	let polygons: unknown;
	try {
		// The text "null" is valid JSON, so the optional chain turns it into undefined, and the
		// array check below refuses it.
		polygons = (JSON.parse(json) as { path?: unknown } | null)?.path;
	} catch {
		return undefined;
	}
	if (!Array.isArray(polygons) || !polygons.length) return undefined;
	const path = polygons.map((polygon: Partial<PathPolygon> | null): PathPolygon | undefined => {
		const points = Array.isArray(polygon?.points) ? polygon.points : [];
		// A polygon without points, or with one bad point, becomes undefined here and makes the
		// whole path unreadable. Anything but a literal true counts as open.
		return points.length && points.every(isPoint) ? { closed: polygon?.closed === true, points } : undefined;
	});
	return path.includes(undefined) ? undefined : (path as PathPolygon[]);
}

function isPoint(point: PathPoint | null): boolean {
	const { x, y, behindX, behindY, aheadX, aheadY } = point ?? ({} as Partial<PathPoint>);
	const isWhole = [x, y].every(isPossible);
	return isWhole && [behindX, behindY, aheadX, aheadY].every((at) => at === undefined || isPossible(at));
}

export const pathText: TokenType<readonly PathPolygon[]> = {
	write: (path) => escapeToken(writePath(path)),
	read: (text) => readPath(unescapeToken(text)),
};

/**
 * The index in this list is the number on the wire: 0 for the point itself, 1 for behind, 2 for
 * ahead. Reordering it changes the format.
 */
const parts = ['point', 'behind', 'ahead'] as const;

/**
 * "polygon,point,part,x,y,continuity" for what is moved, "+polygon,point,x,y" for a new point, and "-polygon,point" for one
 * that goes, or "-polygon,point,part" for a control point of it.
 */
export const pathChanges: TokenType<readonly PathChange[]> = {
	write: (changes) => changes.map(writeChange).join(';'),
	read(text) {
		const changes = text.split(';').map(readChange);
		// One unreadable change refuses the whole list, so changes are never applied in part.
		// Empty text is refused as well.
		return changes.includes(undefined) ? undefined : (changes as PathChange[]);
	},
};

function writeChange(change: PathChange): string {
	const { does, polygon, point } = change;
	const place = [polygon, point];
	const twips = 'at' in change ? [Math.round(change.at.x), Math.round(change.at.y)] : [];
	// An array in a template is joined by commas: adding at polygon 0, point 3, x 100.4, y 250
	// gives "+0,3,100,250".
	if (does === 'add') return `+${[...place, ...twips]}`;
	const part = change.part ? [parts.indexOf(change.part)] : [];
	return does === 'remove'
		? `-${[...place, ...part]}`
		: `${[...place, ...part, ...twips, change.continuity]}`;
}

/**
 * A leading minus always means removal, since polygon numbers can't be negative. "-0,3,1" leaves
 * 0, 3 and 1: the control point behind point 3 goes.
 */
function readChange(text: string): PathChange | undefined {
	const sign = /^[+-]/.exec(text)?.[0];
	// Number('') is 0, so an empty value is made NaN instead of passing for a real index or
	// coordinate.
	const values = text
		.slice(sign ? 1 : 0)
		.split(',')
		.map((value) => (value === '' ? Number.NaN : Number(value)));
	const [polygon, point, ...rest] = values;
	const place = { polygon, point };
	// Written as negated comparisons so that a missing point number, which is undefined, fails
	// too.
	if (!values.every(isPossible) || !(polygon >= 0) || !(point >= 0)) return undefined;
	if (sign === '+') return rest.length === 2 ? { ...place, does: 'add', at: xy(rest) } : undefined;
	const part = parts[rest[0]];
	if (sign === '-') {
		if (!rest.length) return { ...place, does: 'remove' };
		// Part 0 is refused, as removing the point itself is written without a part.
		return part && part !== 'point' ? { ...place, does: 'remove', part } : undefined;
	}
	const continuity = ([CORNER, SMOOTH, SYMMETRIC] as const).find((each) => each === rest[3]);
	if (!part || rest.length !== 4 || continuity === undefined) return undefined;
	return { ...place, does: 'move', part, at: xy(rest.slice(1)), continuity };
}

const xy = ([x, y]: readonly number[]) => ({ x, y });
