/** The cells of a sheet that are joined: each block shows as one cell, which has the text of its first one. */

import type { Edit } from '../../undo/edits';
import { type Address, type CellRange, isSame, isWithin, overlap, rangeBetween } from './addresses';
import { type Axes, KeptCells } from './KeptCells';

interface Change {
	edit: Edit;
	cells: KeptCells;
	/** Else they were parted. */
	isJoined: boolean;
	at: number;
}

/** Milliseconds in which somebody may not have seen yet what others have joined. */
const UNSEEN_FOR = 1000;

export class MergedCells {
	/** The edits in their order. Those that were undone don't count. */
	private readonly changes: Change[] = [];
	/** What the blocks were last made of. */
	private counted: readonly unknown[] = [];
	private blocks: readonly CellRange[] = [];

	constructor(private readonly sheet: Axes) {}

	set(edit: Edit, range: CellRange, isJoined: boolean): void {
		this.changes.push({ edit, cells: new KeptCells(this.sheet, range), isJoined, at: Date.now() });
	}

	/** No two of them overlap: where an undo would lead to that, the newer one stays. */
	get all(): readonly CellRange[] {
		if (!this.changes.length) return this.blocks;
		const { columns, rows } = this.sheet;
		const counting = this.changes.filter(({ edit }) => !edit.undone);
		const counted = [columns.report, rows.report, ...counting];
		if (counted.length !== this.counted.length || counted.some((each, i) => each !== this.counted[i])) {
			this.counted = counted;
			this.blocks = blocksOf(counting);
		}
		return this.blocks;
	}

	/** The block that a cell belongs to. */
	at(cell: Address): CellRange | undefined {
		return this.all.find((block) => isWithin(block, cell));
	}

	/** All that a cell covers: mostly itself. */
	cellsAt(cell: Address): CellRange {
		return this.at(cell) ?? { first: cell, last: cell };
	}

	/** The cell that is meant by one of a block. */
	firstAt(cell: Address): Address {
		return this.at(cell)?.first ?? cell;
	}

	/** It shows nothing of its own. */
	isCovered(cell: Address): boolean {
		return !isSame(this.firstAt(cell), cell);
	}

	isOneCell({ first, last }: CellRange): boolean {
		return isSame(first, last) || isSame(this.cellsAt(first).last, last);
	}

	in(range: CellRange): CellRange[] {
		return this.inAny([range]);
	}

	/** For many ranges at once: which blocks there are is worked out only once. */
	inAny(ranges: readonly CellRange[]): CellRange[] {
		return this.all.filter((block) => ranges.some((range) => overlap(block, range)));
	}

	/** With every block whole that the range touches. One may lead to the next. Whole columns and rows stay as they are. */
	cover(range: CellRange): CellRange {
		const { columns, rows } = this.sheet;
		const isWhole =
			(range.first.row === 0 && range.last.row === rows.count - 1) ||
			(range.first.column === 0 && range.last.column === columns.count - 1);
		if (isWhole) return range;
		for (let covered = range; ; ) {
			const touched = this.all.find(
				(block) =>
					overlap(block, covered) && !(isWithin(covered, block.first) && isWithin(covered, block.last)),
			);
			if (!touched) return covered;
			covered = around(covered, touched);
		}
	}

	/** Whether others have joined or parted cells there so lately that the person may have meant them as they were. */
	hasUnseenIn(range: CellRange, own: (edit: Edit) => boolean): boolean {
		return this.changes.some(({ edit, cells, at }) => {
			if (edit.undone || Date.now() - at > UNSEEN_FOR || own(edit)) return false;
			return cells.range !== undefined && overlap(cells.range, range);
		});
	}

	/** The blocks that an edit has joined or parted. */
	rangesOf(edit: Edit): CellRange[] {
		return this.changes.flatMap((change) => (change.edit === edit ? (change.cells.range ?? []) : []));
	}
}

/** Each change ends all that it touches, also where it has been ended itself since. */
function blocksOf(changes: readonly Change[]): CellRange[] {
	const newer: CellRange[] = [];
	const blocks = changes.toReversed().flatMap(({ cells: { range }, isJoined }) => {
		if (!range) return [];
		const isThere = isJoined && !isSame(range.first, range.last);
		const isEnded = newer.some((other) => overlap(other, range));
		newer.push(range);
		return isThere && !isEnded ? [range] : [];
	});
	return blocks.reverse();
}

function around(a: CellRange, b: CellRange): CellRange {
	return {
		first: rangeBetween(a.first, b.first).first,
		last: rangeBetween(a.last, b.last).last,
	};
}
