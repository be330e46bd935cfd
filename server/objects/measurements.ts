/**
 * Dimension lines, which write how long something is. Their unit of length is a twip, so that the distances, the arrows and
 * the letters keep their size when what is measured gets longer.
 */

import { Matrix2D } from '../../src/geometry/Matrix2D';
import { laidOut, type MeasurementValues } from '../../src/geometry/measurements/layout';
import {
	handleKind,
	placesOfHandles,
	shaped,
	squareBetween,
} from '../../src/geometry/measurements/MeasurementGhost';
import { mapped, type PathPolygon } from '../../src/geometry/paths/PathGeometry';
import { hasInches } from '../../src/protocol/lengths';
import type { VectorEntry } from '../../src/protocol/vectors/pages';
import { customsOf } from '../sheet/formulas/languages';
import { SlideLayout } from '../slides/SlideLayout';
import { TextModel, type TextParagraph } from '../text/TextModel';
import type { MeasurementFields, ObjectFields } from './fields';

const TWIPS_PER_INCH = 1440;
const units = { cm: TWIPS_PER_INCH / 2.54, in: TWIPS_PER_INCH };
const DECIMALS = 2;

/** As who makes it writes lengths: it says the same to everybody. */
export const newMeasurement = (language: string): MeasurementFields => ({
	unit: hasInches(language) ? 'in' : 'cm',
	...(customsOf(language).hasDecimalComma && { decimalSeparator: ',' }),
	lineDistance: 454,
	overhang: 113,
	helpLineDistance: 57,
});

const onePerTwip = Matrix2D.IDENTITY;

export function measuredBetween(start: { x: number; y: number }, end: { x: number; y: number }) {
	return (squareBetween(onePerTwip, start, end) ?? onePerTwip.translate(start.x, start.y)).toArray();
}

/** One that was turned over stands on the other side. Its unit stays a twip, whatever it went through. */
export function measuredOn(
	measurement: MeasurementFields,
	transform: ObjectFields['transform'],
): Partial<ObjectFields> {
	const there = Matrix2D.fromArray(transform);
	if (!there) return {};
	const isTurnedOver = there.a * there.d - there.b * there.c < 0;
	return {
		transform: measuredBetween(there.apply(0, 0), there.apply(1, 0)),
		measurement: isTurnedOver ? { ...measurement, below: !measurement.below } : measurement,
	};
}

export interface Measured {
	values: MeasurementValues;
	square: Matrix2D;
	text: readonly TextParagraph[];
}

export function measure({ measurement, transform, line }: ObjectFields): Measured | undefined {
	const square = Matrix2D.fromArray(transform);
	if (!measurement || !square) return undefined;
	const { unit, decimalSeparator = '.', ...distances } = measurement;
	const length = square.lengthOfXAxis() / (units[unit] ?? units.cm);
	const value = String(Number(length.toFixed(DECIMALS))).replace('.', decimalSeparator);
	const runs = [{ text: `${value} ${unit}`, marks: 0 }];
	const { paragraphs } = new TextModel([{ style: 'text', alignment: 'center', runs }]);
	const written = new SlideLayout(paragraphs, { left: 0, top: 0, width: 10_000, height: 0 }, 'top', 1);
	const { lineStart, lineEnd, width = 0 } = line ?? {};
	return {
		square,
		text: paragraphs,
		values: {
			...distances,
			value,
			unit,
			decimalSeparator,
			decimals: DECIMALS,
			lineWidth: width,
			startArrowWidth: lineStart?.width,
			startArrowLength: lineStart?.consumed,
			endArrowWidth: lineEnd?.width,
			endArrowLength: lineEnd?.consumed,
			textWidth: written.textWidth,
			textHeight: written.textHeight,
			textAlong: 2,
			textAcross: 2,
			textTurnsItself: true,
		},
	};
}

/** In the unit square: all that it draws, and the box of its text. */
export function outlineOfMeasurement(fields: ObjectFields): PathPolygon[] | undefined {
	const { values, square } = measure(fields) ?? {};
	const back = square?.invert();
	return back && laidOut(values!, square!)?.map((polygon) => mapped(polygon, back));
}

export function handlesOfMeasurement(fields: ObjectFields): Partial<VectorEntry> {
	const measured = measure(fields);
	if (!measured) return {};
	return {
		handlesOfItsOwnOnly: true,
		measurement: measured.values,
		handles: placesOfHandles(measured).map((place, at) => ({
			kind: handleKind,
			polygon: 0,
			point: 0,
			at,
			...place,
		})),
	};
}

/** One of its handles was taken to a place of the page. */
export function measurementTo(
	fields: ObjectFields,
	handle: number,
	to: { x: number; y: number },
	ortho = false,
): Partial<ObjectFields> | undefined {
	const measured = measure(fields);
	const after = measured && shaped(measured, handle, to, ortho);
	if (!after || !fields.measurement) return undefined;
	const { below, lineDistance, helpLineLength1, helpLineLength2 } = after.values;
	return {
		transform: after.square.toArray(),
		measurement: { ...fields.measurement, below, lineDistance, helpLineLength1, helpLineLength2 },
	};
}
