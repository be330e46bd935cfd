/**
 * What becomes of a dimension line when one of its six handles is taken elsewhere, and what it writes then. The handles
 * count from where the help lines begin, over the ends of what is measured, to the far ends of the help lines.
 *
 * A measurement lies on a square: along its x axis what is measured, and across it one of its own units. Places are twips
 * of the page.
 */

import * as EndOnAWay from '../handles/EndOnAWay';
import { Matrix2D } from '../Matrix2D';
import type { PathPolygon } from '../paths/PathGeometry';
import type { XY } from '../XY';
import { laidOut, type MeasurementValues, measuredLength, sideOf } from './layout';

/** As the engine counts kinds. */
export const handleKind = 20;

export interface Measurement {
	readonly values: MeasurementValues;
	readonly square: Matrix2D;
}

const isAnEnd = (handle: number) => handle === 2 || handle === 3;

/** The written value, read again. */
export function numberIn({ value, decimalSeparator }: MeasurementValues): number | undefined {
	const separator = decimalSeparator || '.';
	const kept = [...value].filter((sign) => /[\d-]/.test(sign) || sign === separator).join('');
	const number = Number.parseFloat(kept.replace(separator, '.'));
	return Number.isNaN(number) ? undefined : number;
}

/** With its unit, once what was `was` long is `now` long. */
export function writtenFor(values: MeasurementValues, was: number, now: number): string | undefined {
	const value = numberIn(values);
	if (!was || value === undefined) return undefined;
	const { decimals = 0, decimalSeparator, unit } = values;
	const text = ((value * now) / was).toFixed(Math.max(0, decimals));
	const short = text.includes('.') ? text.replace(/\.?0+$/, '') : text;
	return [short.replace('.', decimalSeparator || '.'), ...(unit ? [unit] : [])].join(' ');
}

/** It grows with the number of its letters. */
export function textWidthFor({ value, unit = '', textWidth = 0 }: MeasurementValues, text?: string): number {
	const written = `${value} ${unit}`.trim();
	return text !== undefined && written ? (textWidth * text.length) / written.length : textWidth;
}

/** From one end to the other, with the unit of another square. */
export function squareBetween(square: Matrix2D, start: XY, end: XY): Matrix2D | undefined {
	const [x, y] = [end.x - start.x, end.y - start.y];
	const length = Math.hypot(x, y);
	if (!length) return undefined;
	const unit = square.lengthOfYAxis() / length;
	return new Matrix2D(x, y, -y * unit, x * unit, start.x, start.y);
}

/** `ortho`, as with Shift: both help lines get as long, and the dimension line keeps its distance. */
export function shaped(
	{ values, square }: Measurement,
	handle: number,
	at: XY,
	ortho = false,
): Measurement | undefined {
	if (isAnEnd(handle)) {
		const [start, end] = handle === 2 ? [at, square.apply(1, 0)] : [square.apply(0, 0), at];
		const moved = squareBetween(square, start, end);
		return moved && { values, square: moved };
	}
	const across = square.invert()?.apply(at.x, at.y).y;
	if (across === undefined) return undefined;
	if (handle < 2) {
		const length = -sideOf(values) * across;
		const first = handle === 0 || ortho ? { helpLineLength1: length } : {};
		const second = handle === 1 || ortho ? { helpLineLength2: length } : {};
		return { values: { ...values, ...first, ...second }, square };
	}
	if (ortho) return { values, square };
	const below = across ? across > 0 : values.below;
	const lineDistance = Math.abs(across) - (values.overhang ?? 0);
	return { values: { ...values, below, lineDistance }, square };
}

/** By their numbers. */
export function placesOfHandles({ values, square }: Measurement): XY[] {
	const { lineDistance = 0, overhang = 0, helpLineLength1 = 0, helpLineLength2 = 0 } = values;
	const side = sideOf(values);
	const far = side * (lineDistance + overhang);
	const places = [
		[0, -side * helpLineLength1],
		[1, -side * helpLineLength2],
		[0, 0],
		[1, 0],
		[0, far],
		[1, far],
	];
	return places.map(([x, y]) => {
		const place = square.apply(x, y);
		return { x: Math.round(place.x), y: Math.round(place.y) };
	});
}

/** What it writes while an end is taken there; nothing for the other handles, which measure nothing. */
export function reading(measurement: Measurement, handle: number, at: XY): string | undefined {
	const { values, square } = measurement;
	const after = isAnEnd(handle) ? shaped(measurement, handle, at) : undefined;
	return after && writtenFor(values, square.lengthOfXAxis(), after.square.lengthOfXAxis());
}

export function outline(
	measurement: Measurement,
	handle: number,
	at: XY,
	ortho?: boolean,
): PathPolygon[] | undefined {
	const after = shaped(measurement, handle, at, ortho);
	const width = textWidthFor(measurement.values, reading(measurement, handle, at));
	return after && laidOut(after.values, after.square, width);
}

/** One like it, on another line. */
export function between(
	{ values, square }: Measurement,
	start: XY,
	end: XY,
): { outline: PathPolygon[]; value?: string } | undefined {
	const there = squareBetween(square, start, end);
	const value = there && writtenFor(values, square.lengthOfXAxis(), there.lengthOfXAxis());
	const outline = there && laidOut(values, there, textWidthFor(values, value));
	return outline && { outline, value };
}

// --- Keys that are held

/** Whole units of what is written, or tenths where those are written too. */
export function snapped(
	{ values, square }: Measurement,
	handle: number,
	at: XY,
	steps: 'whole' | 'tenth',
): XY | undefined {
	const value = numberIn(values);
	const length = measuredLength(square);
	if (!value || !length) return undefined;
	const { decimals = 0, overhang = 0 } = values;
	const step = Math.abs(((steps === 'whole' || decimals < 1 ? 1 : 0.1) * length) / value);
	if (isAnEnd(handle)) {
		const fixed = square.apply(handle === 2 ? 1 : 0, 0);
		return EndOnAWay.snapped(fixed, at, step * square.lengthOfYAxis());
	}
	const across = square.invert()?.apply(at.x, at.y).y;
	if (across === undefined) return undefined;
	const x = handle === 0 || handle === 4 ? 0 : 1;
	const nearest = (distance: number) => Math.round(distance / step) * step;
	if (handle < 2) return square.apply(x, nearest(across));
	return square.apply(x, (across < 0 ? -1 : 1) * (nearest(Math.abs(across) - overhang) + overhang));
}

/** An end keeps the direction, and a far end its place. */
export function heldWithShift(measurement: Measurement, handle: number, at: XY): XY {
	if (handle < 2) return at;
	if (!isAnEnd(handle)) return placesOfHandles(measurement)[handle] ?? at;
	const { square } = measurement;
	const [start, end] = [square.apply(0, 0), square.apply(1, 0)];
	const way = { x: end.x - start.x, y: end.y - start.y };
	return EndOnAWay.heldTo(handle === 2 ? end : start, way, at);
}
