/** All functions that we work out ourselves, by their English names. */

import * as choices from './choices';
import * as conditions from './conditions';
import * as dates from './dates';
import {
	type Cells,
	forEach,
	type Given,
	isCells,
	isError,
	type OfCells,
	type OfLists,
	type OfValues,
	type Reader,
	safely,
} from './given';
import * as loans from './loans';
import * as numbers from './numbers';
import * as texts from './texts';

/** Where something was left out, there is null. */
type Work = (read: Reader, given: readonly (Given | Cells)[]) => Given | Cells;

/**
 * An error among the values is the result at once, the first of them in the order they are given,
 * so the work itself never meets one. Since this and `safely` both sit inside `forEach`, one bad
 * cell spoils its own result and leaves the rest of the block alone.
 */
function withValues(work: OfValues[string]): Work {
	const each = safely(work);
	return (read, given) => forEach((...values) => values.find(isError) ?? each(...values), given.map(read));
}

/**
 * Errors go on to the work here, for functions that have to see them themselves.
 */
function withAnyValues(work: OfValues[string]): Work {
	const each = safely(work);
	return (read, given) => forEach(each, given.map(read));
}

/** What is in a single cell counts as one in a list of them. */
const withLists = (work: OfLists[string]): Work =>
	safely((read, given) =>
		work(
			...given.map((each) => {
				// A lone cell may be read as a bare value, which `numbersOf` would force into a
				// number. As a block of one, a text in it is passed over instead.
				const values = read(each);
				return isCells(each) && !Array.isArray(values) ? [[values]] : values;
			}),
		),
	);

/**
 * Nothing is read beforehand: the work gets the places along with the reader.
 */
const withCells = (work: OfCells[string]): Work => safely((read, given) => work(read, ...given));

function table<Function>(
	rows: Record<string, Function>,
	workFor: (work: Function) => Work,
): [string, Work][] {
	return Object.entries(rows).map(([name, work]) => [name, workFor(work)]);
}

/**
 * Where two tables have the same name, the later one wins.
 */
export const ownFunctions: ReadonlyMap<string, Work> = new Map([
	...table({ ...numbers.ofValues, ...texts.ofValues, ...dates.ofValues, ...loans.ofValues }, withValues),
	...table(choices.ofAnyValues, withAnyValues),
	...table(
		{ ...numbers.ofLists, ...texts.ofLists, ...dates.ofLists, ...loans.ofLists, ...choices.ofLists },
		withLists,
	),
	...table({ ...choices.ofCells, ...conditions.ofCells }, withCells),
]);
