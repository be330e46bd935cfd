/**
 * What many changes of blocks of cells come to: blocks that lie beside each other, each of cells that are alike. Stored
 * sheets have these in the place of the changes.
 */

import { type Edit, longAgo, splitFinal } from '../../undo/edits';
import type { CellRange } from './addresses';
import type { Axes, KeptCells, PlacesOfCells } from './KeptCells';

/** Part of a change: what becomes of each cell in a block. */
export interface Layer<Value> extends CellRange {
	apply: (value: Value | undefined) => Value | undefined;
}

interface Kept {
	edit: Edit;
	cells: KeptCells;
}

interface Alike<Value> {
	value: Value;
	blocks: CellRange[];
}

export class SettledBlocks<Change extends Kept, Value> {
	/** They stay the same while people write into cells, and a sheet is stored after each word. */
	private counted: readonly unknown[] = [];
	private settled: readonly Alike<Value>[] = [];

	constructor(
		private readonly axes: Axes,
		private readonly layersOf: (change: Change, range: CellRange) => readonly Layer<Value>[],
		/** The same for values that are alike. */
		private readonly keyOf: (value: Value) => string,
	) {}

	of(changes: readonly Change[]): readonly Alike<Value>[] {
		const counting = changes.filter(({ edit }) => !edit.undone);
		const counted = [this.axes.columns.report, this.axes.rows.report, ...counting];
		if (counted.length !== this.counted.length || counted.some((each, i) => each !== this.counted[i])) {
			this.counted = counted;
			this.settled = settle(this.layersIn(counting), this.keyOf);
		}
		return this.settled;
	}

	/** The same for changes that nobody can undo any more, also in columns and rows that are gone and may come back. */
	join(final: readonly Change[]): { value: Value; range: CellRange; places: PlacesOfCells }[] {
		const places = { columns: this.axes.columns.amongAll, rows: this.axes.rows.amongAll };
		return settle(this.layersIn(final, places), this.keyOf).flatMap(({ value, blocks }) =>
			blocks.map((range) => ({ value, range, places })),
		);
	}

	private layersIn(changes: readonly Change[], places: PlacesOfCells = this.axes): Layer<Value>[] {
		const layers: Layer<Value>[] = [];
		for (const change of changes) {
			const range = change.cells.rangeAmong(places);
			if (range) layers.push(...this.layersOf(change, range));
		}
		return layers;
	}
}

/** So many are kept as they came: rows that are put in between two joined blocks look plain, as in a stored sheet. */
const MOST_FINAL = 2000;

/**
 * What is left of changes when some edits have become final. Once there are many that nobody can undo any more, they are
 * joined. That takes its time, and so waits until there are several times as many as the last time has left.
 */
export function withoutFinal<Change extends Kept>(
	changes: readonly Change[],
	join: (final: readonly Change[]) => Change[],
): Change[] {
	const [final, open] = splitFinal(changes);
	const joined = final.filter(({ edit }) => edit === longAgo).length;
	return [...(final.length > MOST_FINAL + 3 * joined ? join(final) : final), ...open];
}

/** From one row in which a layer begins or ends to the next, all rows are alike. */
function settle<Value>(layers: readonly Layer<Value>[], keyOf: (value: Value) => string): Alike<Value>[] {
	const found = new Map<string, Alike<Value>>();
	const byStart = Array.from(layers.keys()).sort((a, b) => layers[a].first.row - layers[b].first.row);
	let next = 0;
	let active: number[] = [];
	let above = new Map<string, CellRange>();
	const stops = ends(layers, 'row');
	for (const [i, row] of stops.entries()) {
		active = active.filter((layer) => layers[layer].last.row >= row);
		const left = active.length;
		while (next < byStart.length && layers[byStart[next]].first.row === row) active.push(byStart[next++]);
		if (left && active.length > left) active.sort((a, b) => a - b);
		const here = new Map<string, CellRange>();
		const last = stops[i + 1] - 1;
		const stretches = alikeIn(
			active.map((at) => layers[at]),
			keyOf,
		);
		for (const { first: column, last: lastColumn, key, value } of stretches) {
			const place = `${column} ${lastColumn} ${key}`;
			const grown = above.get(place);
			const block = grown ?? { first: { column, row }, last: { column: lastColumn, row: last } };
			block.last.row = last;
			here.set(place, block);
			if (grown) continue;
			if (!found.has(key)) found.set(key, { value, blocks: [] });
			found.get(key)!.blocks.push(block);
		}
		above = here;
	}
	return [...found.values()];
}

interface Stretch<Value> {
	first: number;
	last: number;
	key: string;
	value: Value;
}

/** The stretches of columns that are alike in a row through all these layers. */
function alikeIn<Value>(layers: readonly Layer<Value>[], keyOf: (value: Value) => string): Stretch<Value>[] {
	const stretches: Stretch<Value>[] = [];
	// There may be a hundred thousand rows with one each.
	const stops =
		layers.length === 1 ? [layers[0].first.column, layers[0].last.column + 1] : ends(layers, 'column');
	for (const [i, first] of stops.slice(0, -1).entries()) {
		let value: Value | undefined;
		for (const layer of layers) {
			if (layer.first.column <= first && layer.last.column >= first) value = layer.apply(value);
		}
		if (value === undefined) continue;
		const last = stops[i + 1] - 1;
		const key = keyOf(value);
		const before = stretches.at(-1);
		if (before?.key === key && before.last === first - 1) before.last = last;
		else stretches.push({ first, last, key, value });
	}
	return stretches;
}

/** Where layers begin, and where they have ended. */
function ends(layers: readonly CellRange[], along: 'column' | 'row'): number[] {
	const all = new Set<number>();
	for (const { first, last } of layers) all.add(first[along]).add(last[along] + 1);
	return [...all].sort((a, b) => a - b);
}
