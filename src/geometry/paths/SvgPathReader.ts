/**
 * Reads the data of SVG paths, so that the client can work with the geometry that it draws. What is malformed gives what
 * can be made of it. Arcs are passed over: the engine writes curves.
 */

import type { XY } from '../XY';
import type { PathPolygon } from './PathGeometry';

/** A letter or a number. All else only stands between them. */
const TOKEN = /[a-z]|[+-]?(?:\d+\.?\d*|\.\d+)(?:e[+-]?\d+)?/gi;
const LETTER = /^[a-z]$/i;

/** One polygon for each stretch of the path that begins by itself. */
export function read(data: string): PathPolygon[] {
	const tokens = String(data).match(TOKEN) ?? [];
	const polygons: PathPolygon[] = [];
	let next = 0;
	let command = '';
	let polygon: PathPolygon | undefined;
	let hasClosed = false;
	let current: XY = { x: 0, y: 0 };
	let start = current;
	/** The control point before the current point, which smooth curves go on from. */
	let control: (XY & { isCubic: boolean }) | undefined;

	const isAtNumber = () => next < tokens.length && !LETTER.test(tokens[next]);
	/** A letter in the place of a number is used up. */
	const number = () => Number(tokens[next++]) || 0;
	const isRelative = () => command >= 'a';
	const readX = () => number() + (isRelative() ? current.x : 0);
	const readY = () => number() + (isRelative() ? current.y : 0);
	const readPoint = (): XY => ({ x: readX(), y: readY() });

	const begin = (points: XY[]) => {
		polygon = { points: points.map(({ x, y }) => ({ x, y })) };
		polygons.push(polygon);
		return polygon;
	};
	const lineTo = ({ x, y }: XY) => {
		const { points } = polygon ?? begin(hasClosed ? [current] : []);
		points.push({ x, y });
		current = { x, y };
	};
	const curveTo = (first: XY, second: XY, end: XY) => {
		const { points } = polygon ?? begin(hasClosed ? [current] : []);
		const last = points.at(-1);
		if (last) [last.aheadX, last.aheadY] = [first.x, first.y];
		points.push({ ...end, behindX: second.x, behindY: second.y });
		current = end;
	};
	const cubicTo = (first: XY, second: XY, end: XY) => {
		curveTo(first, second, end);
		control = { ...second, isCubic: true };
	};
	const quadraticTo = (middle: XY, end: XY) => {
		curveTo(towards(current, middle), towards(end, middle), end);
		control = { ...middle, isCubic: false };
	};
	const reflected = (isCubic: boolean): XY =>
		control?.isCubic === isCubic ? { x: 2 * current.x - control.x, y: 2 * current.y - control.y } : current;

	while (next < tokens.length) {
		if (!isAtNumber()) command = tokens[next++];
		else if (!command) break;
		else if (command === 'M') command = 'L';
		else if (command === 'm') command = 'l';

		const kind = command.toUpperCase();
		if (kind === 'C') cubicTo(readPoint(), readPoint(), readPoint());
		else if (kind === 'S') cubicTo(reflected(true), readPoint(), readPoint());
		else if (kind === 'Q') quadraticTo(readPoint(), readPoint());
		else if (kind === 'T') quadraticTo(reflected(false), readPoint());
		else {
			control = undefined;
			if (kind === 'M') {
				start = current = readPoint();
				begin([current]);
			} else if (kind === 'L') lineTo(readPoint());
			else if (kind === 'H') lineTo({ x: readX(), y: current.y });
			else if (kind === 'V') lineTo({ x: current.x, y: readY() });
			else {
				if (kind === 'Z') {
					if (polygon) polygon.closed = true;
					polygon = undefined;
					hasClosed = true;
					current = start;
				}
				while (isAtNumber()) next++;
			}
		}
	}
	return polygons;
}

/** Two thirds of the way: where a cubic curve has its control points to run as a quadratic one. */
function towards(from: XY, to: XY): XY {
	return { x: from.x + (2 / 3) * (to.x - from.x), y: from.y + (2 / 3) * (to.y - from.y) };
}
