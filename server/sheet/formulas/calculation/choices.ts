/** Functions that choose among values, tell what these are, and find some among cells. */

import FormulaParser, { type RangeReference, type Value } from 'fast-formula-parser';
import { compareValues, kindOf, numberOf, sameAs, truthOf } from '../values';
import {
	type Cells,
	forEach,
	type Given,
	isError,
	type OfCells,
	type OfLists,
	type OfValues,
	oneOf,
	rangeOf,
	rowsOf,
	valuesOf,
} from './given';

const { FormulaError } = FormulaParser;

const isMissing = (value: Value) => value instanceof FormulaError && value.name === FormulaError.NA.name;

/** These are told of errors, too. */
export const ofAnyValues: OfValues = {
	IFERROR: (value, otherwise = null) => (isError(value) ? otherwise : value),
	IFNA: (value, otherwise = null) => (isMissing(value) ? otherwise : value),
	ISERROR: isError,
	ISERR: (value) => isError(value) && !isMissing(value),
	ISNA: isMissing,
	ISNUMBER: (value) => kindOf(value) === 'number',
	ISTEXT: (value) => kindOf(value) === 'string',
	ISNONTEXT: (value) => kindOf(value) !== 'string',
	ISLOGICAL: (value) => kindOf(value) === 'boolean',
	ISBLANK: (value) => value === null,
};

// --- Finding

/**
 * The first place of a value among others. With `order` 1, or -1 where they fall, that of the last one up to it in a sorted
 * list.
 */
function placeOf(wanted: Given, values: readonly Value[], order: number): number {
	// Empty cells are never found.
	const value = oneOf(wanted) ?? 0;
	const isUpTo = (other: Value) =>
		kindOf(other) === kindOf(value) && order * compareValues(other, value) <= 0;
	const place = order ? values.findLastIndex(isUpTo) : values.findIndex(sameAs(value));
	if (place < 0) throw FormulaError.NA;
	return place;
}

/** Looks for a value in the first column or row of some cells, and gives what stands at the same place in another one. */
const lookUp =
	(
		firstOf: (rows: Value[][]) => readonly Value[],
		cellOf: (rows: Value[][], place: number, line: number) => Value | undefined,
	) =>
	(wanted: Given, cells: Given, line: Given, sorted: Given = true): Value => {
		const [rows, index] = [rowsOf(cells), Math.trunc(numberOf(oneOf(line))) - 1];
		if (index < 0) throw FormulaError.VALUE;
		const found = cellOf(rows, placeOf(wanted, firstOf(rows), Number(truthOf(oneOf(sorted)))), index);
		if (found === undefined) throw FormulaError.REF;
		return found;
	};

/** The one that is nearest to a value, on the side that `way` says. Its list is in no order. */
function nearestPlace(value: Value, values: readonly Value[], way: number): number {
	let nearest = -1;
	for (const [place, other] of values.entries()) {
		if (kindOf(other) !== kindOf(value) || compareValues(other, value) * way < 0) continue;
		if (nearest < 0 || compareValues(other, values[nearest]) * way < 0) nearest = place;
	}
	return nearest;
}

/** `kind` is -1 or 1 to take the next smaller or larger value, and 2 for one with "*" or "?" in it. */
function findAnywhere(
	wanted: Given,
	list: Given,
	among: Given,
	otherwise?: Given,
	kind?: Given,
	way?: Given,
) {
	const [value, values] = [oneOf(wanted) ?? 0, valuesOf([list])];
	const matching = numberOf(oneOf(kind));
	const isPlain = matching !== 2 && typeof value === 'string';
	const isSame = sameAs(isPlain ? value.replace(/[~*?]/g, '~$&') : value);
	let place = numberOf(oneOf(way)) < 0 ? values.findLastIndex(isSame) : values.findIndex(isSame);
	if (place < 0 && Math.abs(matching) === 1) place = nearestPlace(value, values, matching);
	if (place < 0) {
		if (otherwise === undefined || otherwise === null) throw FormulaError.NA;
		return otherwise;
	}
	const rows = rowsOf(among);
	const isAcross = Array.isArray(list) && list.length === 1 && values.length > 1;
	return isAcross ? rows.map((row) => [row[place] ?? null]) : [rows[place] ?? [null]];
}

export const ofLists: OfLists = {
	MATCH: (wanted, list, order = 1) =>
		placeOf(wanted, valuesOf([list]), Math.sign(numberOf(oneOf(order)))) + 1,
	VLOOKUP: lookUp(
		(rows) => rows.map(([first]) => first),
		(rows, place, column) => rows[place][column],
	),
	HLOOKUP: lookUp(
		([first]) => first,
		(rows, place, row) => rows[row]?.[place],
	),
	LOOKUP(wanted, list, among = list) {
		const values = valuesOf([among]);
		return values[placeOf(wanted, valuesOf([list]), 1)] ?? null;
	},
	XLOOKUP: findAnywhere,
};

// --- Choosing. What isn't chosen may have errors.

const placeIn = (given: Given | undefined) => Math.trunc(numberOf(oneOf(given)));

/** Cells that lie so far from others. */
function cellsAt({ sheet, from }: RangeReference, row: number, column: number, height = 1, width = 1): Cells {
	const start = { row: from.row + row, col: from.col + column };
	if (start.row < 1 || start.col < 1 || height < 1 || width < 1) throw FormulaError.REF;
	if (height === 1 && width === 1) return { ref: { sheet, ...start } };
	return { ref: { sheet, from: start, to: { row: start.row + height - 1, col: start.col + width - 1 } } };
}

export const ofCells: OfCells = {
	IF(read, condition, then, otherwise = false) {
		const truth = read(condition);
		if (!Array.isArray(truth)) return (truthOf(truth) ? then : otherwise) ?? 0;
		return forEach(
			(value, ...choices) => (value instanceof FormulaError ? value : choices[truthOf(value) ? 0 : 1]),
			[truth, read(then), read(otherwise)],
		);
	},
	IFS(read, ...pairs) {
		for (let at = 0; at + 1 < pairs.length; at += 2) {
			if (truthOf(oneOf(read(pairs[at])))) return pairs[at + 1];
		}
		throw FormulaError.NA;
	},
	SWITCH(read, wanted, ...pairs) {
		const value = oneOf(read(wanted));
		for (let at = 0; at + 1 < pairs.length; at += 2) {
			if (compareValues(value, oneOf(read(pairs[at]))) === 0) return pairs[at + 1];
		}
		if (pairs.length % 2 === 0) throw FormulaError.NA;
		return pairs[pairs.length - 1];
	},
	CHOOSE(read, place, ...choices) {
		const index = placeIn(read(place)) - 1;
		if (!(index in choices)) throw FormulaError.VALUE;
		return choices[index];
	},
	/** On whichever sheet they are. In a single row, the first number is that of the column. */
	INDEX(read, cells, first, second) {
		const range = rangeOf(cells);
		const [height, width] = [range.to.row - range.from.row + 1, range.to.col - range.from.col + 1];
		const isAlong = second === undefined && height === 1;
		const place = placeIn(read(first));
		const further = second === undefined && width === 1 ? 1 : placeIn(read(second));
		const [row, column] = isAlong ? [1, place] : [place, further];
		if (!(row >= 0 && column >= 0 && row <= height && column <= width)) throw FormulaError.REF;
		return cellsAt(
			range,
			Math.max(0, row - 1),
			Math.max(0, column - 1),
			row ? 1 : height,
			column ? 1 : width,
		);
	},
	OFFSET(read, cells, rows, columns, height, width) {
		const range = rangeOf(cells);
		const { from, to } = range;
		return cellsAt(
			range,
			placeIn(read(rows)),
			placeIn(read(columns)),
			placeIn(read(height)) || to.row - from.row + 1,
			placeIn(read(width)) || to.col - from.col + 1,
		);
	},
};
