/*
 * Takes the handles of one horizontal dimension line elsewhere and checks the text, the values and
 * the places that result. The cases share one measurement and spread copies of it where they need
 * other values.
 */
import { expect, test } from 'vitest';
import { Matrix2D } from '../Matrix2D';
import type { MeasurementValues } from './layout';
import * as MeasurementGhost from './MeasurementGhost';

/**
 * Ten cm cover 2000 twips, so one cm is 200. Without `below`, the dimension line stands at
 * negative y.
 */
const values: MeasurementValues = {
	value: '10',
	unit: 'cm',
	lineDistance: 400,
	overhang: 100,
	textWidth: 50,
	textHeight: 20,
};
/** 1,000 of its units long, of which each is two twips. */
const measurement = { values, square: new Matrix2D(2000, 0, 0, 2, 500, 500) };
const { between, reading, shaped, snapped, heldWithShift, writtenFor } = MeasurementGhost;

// Zeros at the end go only after a separator: 15.00 becomes 15, but 100 stays.
test.each<[Partial<MeasurementValues>, length: number, written: string | undefined]>([
	[{ value: '12,50', decimalSeparator: ',', decimals: 2 }, 1500, '18,75 cm'],
	[{ value: '12,50', decimalSeparator: ',', decimals: 2 }, 1200, '15 cm'],
	[{ value: '100', unit: '' }, 1000, '100'],
	[{ value: 'long' }, 1500, undefined],
])('%o, once it is %d long', (own, length, written) => {
	expect(writtenFor({ ...values, ...own }, 1000, length)).toBe(written);
});

test('an end is dragged: it writes what is measured then, in a box as wide as that', () => {
	expect(reading(measurement, 3, { x: 3500, y: 500 })).toBe('15 cm');
	expect(reading(measurement, 4, { x: 500, y: 900 })).toBeUndefined();
	// Here the end falls on the other one, which leaves no length.
	expect(reading(measurement, 3, { x: 500, y: 500 })).toBeUndefined();
	const drawn = between(measurement, { x: 0, y: 0 }, { x: 0, y: 20_000 })!;
	expect(drawn.value).toBe('100 cm');
	// Along the line, which runs down.
	const [start, end] = drawn.outline.at(-1)!.points;
	expect(end.y - start.y).toBeCloseTo((2 * 50 * 6) / 5);
});

test('a help line goes to the other side, and Shift keeps both alike', () => {
	// (1900 - 500) / 2 is 700 across; less the overhang of 100, that leaves 600.
	const far = shaped(measurement, 4, { x: 500, y: 1900 })!.values;
	expect(far).toMatchObject({ below: true, lineDistance: 600 });
	expect(shaped(measurement, 4, { x: 500, y: 1900 }, true)!.values).toEqual(values);
	const both = { helpLineLength1: 50, helpLineLength2: 50 };
	expect(shaped(measurement, 0, { x: 500, y: 600 }, true)!.values).toMatchObject(both);
	// The far end lies 400 + 100 units, so 1000 twips, above 500.
	expect(heldWithShift(measurement, 5, { x: 0, y: 0 })).toEqual({ x: 2500, y: -500 });
	expect(heldWithShift(measurement, 3, { x: 3000, y: 900 })).toEqual({ x: 3000, y: 500 });
});

test('lengths go in whole units of what is written, and in tenths where those are written', () => {
	const to = { x: 2750, y: 500 };
	// Without decimals a tenth counts as a whole cm: 2250 twips from the fixed end round to 11
	// steps of 200.
	expect(snapped(measurement, 3, to, 'tenth')).toEqual({ x: 2700, y: 500 });
	const exact = { ...measurement, values: { ...values, decimals: 2 } };
	expect(snapped(exact, 3, to, 'tenth')!.x).toBeCloseTo(2760);
	expect(snapped({ ...measurement, values: { ...values, value: '-' } }, 3, to, 'whole')).toBeUndefined();
});
