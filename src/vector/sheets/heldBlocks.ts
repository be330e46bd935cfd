/** Which blocks of a sheet a pane needs, along one axis. */

import type { SheetDimension } from '../../geometry/sheet/SheetDimension';
import { IndexDirection } from '../../geometry/sheet/SpanList';

export interface HeldBlocks {
	/** The last element in the pane that shows. */
	lastShown: number;
	/** The blocks in the pane, in their order. */
	view: number[];
	/** Those too around them: text reaches out of them, and the next scroll shows them. */
	held: number[];
}

/** `first` and `end` are the elements at the edges of the pane. */
export function tavloHeldBlocks(
	dimension: SheetDimension,
	first: number,
	end: number,
	blockSize: number,
): HeldBlocks {
	const { Forward, Backward } = IndexDirection;
	const blockOf = (index: number) => Math.floor(index / blockSize);
	const isShown = (dimension.getElementData(end)?.size ?? 0) > 0;
	// Behind hidden rows, the last one of the sheet may be a million rows away.
	const lastShown = isShown ? end : dimension.getNextVisibleIndex(end, Backward);

	const view: number[] = [];
	for (let block = blockOf(first); lastShown >= first && block <= blockOf(lastShown); block++) {
		const shown = dimension.getNextVisibleIndex(block * blockSize - 1, Forward);
		if (shown < 0) break;
		block = blockOf(shown);
		if (block > blockOf(lastShown)) break;
		view.push(block);
	}
	if (!view.length) return { lastShown, view, held: [] };

	const held = new Set(view);
	const [before, after] = [view[0], view.at(-1)!];
	if (before > 0) held.add(before - 1);
	// Beyond the last row that shows there is nothing to see.
	const nextShown = dimension.getNextVisibleIndex((after + 1) * blockSize - 1, Forward);
	if (nextShown >= 0) held.add(after + 1).add(blockOf(nextShown));
	const lastBefore = dimension.getNextVisibleIndex(before * blockSize, Backward);
	if (lastBefore >= 0) held.add(blockOf(lastBefore));
	return { lastShown, view, held: [...held].sort((a, b) => a - b) };
}
