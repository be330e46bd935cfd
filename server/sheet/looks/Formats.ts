/**
 * How the cells of a sheet look, but for their borders. As with those, each change covers a block of cells, however
 * large, and counts until its edit is undone.
 */

import { type Edit, longAgo } from '../../undo/edits';
import type { Address, CellRange } from '../cells/addresses';
import { type Axes, KeptCells } from '../cells/KeptCells';
import { SettledBlocks, withoutFinal } from '../cells/SettledBlocks';
import type { Condition } from './conditions/Condition';
import type { NumberFormat } from './numberFormats';

export interface CellFormat {
	/** Bits of `Mark`, and a look. */
	readonly marks: number;
	/** The colour behind the text. */
	readonly fill?: number;
	/** Numbers stand at the right and texts at the left where nothing else was said. */
	readonly across?: 'left' | 'center' | 'right';
	/** Where the text of merged cells, which has been centred, stands once they are parted. */
	readonly acrossApart?: CellFormat['across'];
	/** At the bottom, where nothing else was said. */
	readonly down?: 'top' | 'middle';
	readonly isWrapped?: boolean;
	readonly number?: NumberFormat;
	/** What follows from the value. */
	readonly conditions?: readonly Condition[];
}

export const plainFormat: CellFormat = { marks: 0 };

const looks = new WeakMap<CellFormat, string>();

/** The same text for formats that look alike. */
export function lookOf(format: CellFormat): string {
	let look = looks.get(format);
	if (look === undefined) {
		const { marks, fill, across, acrossApart, down, isWrapped = false, number, conditions = [] } = format;
		const ofNumbers = number && [number.kind, number.decimals, Boolean(number.isGrouped), number.currency];
		look = JSON.stringify([marks, fill, across, acrossApart, down, isWrapped, ofNumbers, ...conditions]);
		looks.set(format, look);
	}
	return look;
}

interface Change {
	edit: Edit;
	cells: KeptCells;
	apply: (format: CellFormat) => CellFormat;
	/** What it makes of plain cells. */
	onPlain: CellFormat;
}

type PlacedChange = Pick<Change, 'edit' | 'apply'> & CellRange;

export class Formats {
	private changes: Change[] = [];
	/** Some cells may need more room than a plain row has. */
	hasTallCells = false;
	hasConditions = false;
	/** Where the changes lie, as long as columns and rows are in these places. */
	private placed: readonly PlacedChange[] = [];
	private places: readonly unknown[] = [];
	/** Those in one row: cells are mostly asked for row by row. */
	private inRow: readonly PlacedChange[] = [];
	private row?: number;
	private readonly settled: SettledBlocks<Change, CellFormat>;

	constructor(private readonly sheet: Axes) {
		this.settled = new SettledBlocks(
			sheet,
			({ apply, onPlain }, { first, last }) => [
				{ first, last, apply: (format) => (format ? apply(format) : onPlain) },
			],
			lookOf,
		);
	}

	change(edit: Edit, range: CellRange, apply: Change['apply']): void {
		const onPlain = apply(plainFormat);
		this.changes.push({ edit, cells: new KeptCells(this.sheet, range), apply, onPlain });
		this.hasConditions ||= onPlain.conditions !== undefined;
		this.places = [];
	}

	/** The formats that there are now, each with its cells. */
	get blocks() {
		return this.settled.of(this.changes);
	}

	at({ column, row }: Address): CellFormat {
		let format = plainFormat;
		for (const { edit, first, last, apply } of this.changesIn(row)) {
			if (!edit.undone && column >= first.column && column <= last.column) format = apply(format);
		}
		return format;
	}

	private changesIn(row: number): readonly PlacedChange[] {
		const { columns, rows } = this.sheet;
		const places = [columns.report, rows.report];
		if (places[0] !== this.places[0] || places[1] !== this.places[1]) {
			this.places = places;
			this.placed = this.changes.flatMap(({ edit, cells: { range }, apply }) =>
				range ? { edit, apply, ...range } : [],
			);
			this.row = undefined;
		}
		if (row !== this.row) {
			this.row = row;
			this.inRow = this.placed.filter(({ first, last }) => row >= first.row && row <= last.row);
		}
		return this.inRow;
	}

	forgetFinal(): void {
		this.changes = withoutFinal(this.changes, (final) =>
			this.settled.join(final).flatMap(({ value, range, places }) => {
				const cells = new KeptCells(this.sheet, range, places);
				const isPlain = lookOf(value) === lookOf(plainFormat);
				return isPlain ? [] : [{ edit: longAgo, cells, apply: () => value, onPlain: value }];
			}),
		);
		this.places = [];
	}

	/** The corner cells of what an edit has changed. */
	cornersOf(edit: Edit): Address[] {
		return this.changes
			.filter((change) => change.edit === edit)
			.flatMap(({ cells: { range } }) => (range ? [range.first, range.last] : []));
	}
}
