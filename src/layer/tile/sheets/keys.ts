/** Keys that move the cell cursor or the end of a selection of cells, ahead of the server. */

import type { KeyTaker } from '../../../app/keyTable';
import { VYXKey } from '../../../protocol/keys';
import { VYXModifier } from '../../../protocol/modifiers';
import type { TavloTileLayer } from './TavloTileLayer';

const { SHIFT } = VYXModifier;

interface Steps {
	columns?: -1 | 1;
	rows?: -1 | 1;
	pages?: -1 | 1;
}

const steps = new Map<number, Steps>([
	[VYXKey.LEFT, { columns: -1 }],
	[VYXKey.RIGHT, { columns: 1 }],
	[VYXKey.UP, { rows: -1 }],
	[VYXKey.DOWN, { rows: 1 }],
	[VYXKey.PAGEUP, { pages: -1 }],
	[VYXKey.PAGEDOWN, { pages: 1 }],
]);

export function cellKeys(layer: TavloTileLayer): KeyTaker {
	return (_event, key) => {
		const found = steps.get(key & ~SHIFT);
		const extend = (key & SHIFT) !== 0;
		if (!found || !layer.canMoveCellCursorHere()) return false;
		if (extend && !layer.canExtendCellSelectionHere()) return false;
		const { columns = 0, rows = 0, pages } = found;
		if (pages) {
			if (extend) layer.pageCellSelectionHere(pages);
			else layer.pageCellCursorHere(pages);
		} else {
			const mirrored = columns && layer.isTavloRTL() ? -columns : columns;
			if (extend) layer.extendCellSelectionHere(mirrored, rows);
			else layer.moveCellCursorHere(mirrored, rows);
		}
		return true;
	};
}
