/** Cells that are copied, filled or sorted keep their looks. */

import type { Edit } from '../../undo/edits';
import { type Address, type CellRange, onlyCell } from '../cells/addresses';
import { type CellFormat, lookOf } from '../looks/Formats';
import type { SheetView } from '../SheetView';

interface Block {
	range: CellRange;
	format: CellFormat;
}

/** Row by row. Only those count that look otherwise so far, and cells side by side that look alike are one block. */
export function writeFormats(
	{ document, part, sheet }: Pick<SheetView, 'document' | 'part' | 'sheet'>,
	edit: Edit,
	cells: Iterable<readonly [Address, CellFormat]>,
): void {
	const blocks: Block[] = [];
	for (const [at, format] of cells) {
		if (areAlike(format, sheet.formats.at(at))) continue;
		const before = blocks.at(-1);
		const { column, row } = before?.range.last ?? {};
		if (before && row === at.row && column === at.column - 1 && areAlike(before.format, format)) {
			before.range.last = at;
		} else blocks.push({ range: onlyCell(at), format });
	}
	const looks = new Map<string, { format: CellFormat; ranges: CellRange[] }>();
	for (const { range, format } of joined(blocks)) {
		const look = lookOf(format);
		if (!looks.has(look)) looks.set(look, { format, ranges: [] });
		looks.get(look)!.ranges.push(range);
	}
	for (const { format, ranges } of looks.values()) document.format(edit, part, ranges, () => format, true);
}

function areAlike(a: CellFormat, b: CellFormat): boolean {
	return a === b || lookOf(a) === lookOf(b);
}

/** Blocks that lie one below the other. */
function joined(blocks: readonly Block[]): Block[] {
	const open = new Map<string, Block>();
	return blocks.filter((block) => {
		const { first, last } = block.range;
		const key = `${first.column} ${last.column} ${lookOf(block.format)}`;
		const above = open.get(key);
		if (above?.range.last.row === first.row - 1) {
			above.range.last = last;
			return false;
		}
		open.set(key, block);
		return true;
	});
}
