import { on } from '../../../app/connection/messageTable';
import { cellCursor } from '../../../protocol/cells';
import type { TavloTileLayer } from './TavloTileLayer';

export const sheetMessages = [
	on(cellCursor, (layer: TavloTileLayer, report) => layer._onCellCursorMsg?.(report)),
];
