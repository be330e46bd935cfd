/** What the right button offers for cells. */

import { contextMenu } from '../../src/protocol/contextMenu';
import { commands } from '../text/contextMenu';
import type { SheetView } from './SheetView';

export function openContextMenu({ client }: SheetView): void {
	// One entry serves both places in the menu; `as const` keeps its type the literal instead of
	// any string.
	const separator = { type: 'separator' } as const;
	const clipboard = commands(['Cut', 'Copy', 'Paste']);
	const around = commands(['InsertRowsBefore', 'InsertColumnsBefore', 'DeleteRows', 'DeleteColumns']);
	const cells = commands(['Delete', 'FormatCellBorders']);
	// Only the client of this view gets the menu.
	client.send(contextMenu.write({ menu: [...clipboard, separator, ...around, separator, ...cells] }));
}
