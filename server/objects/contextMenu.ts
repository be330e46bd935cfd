/** What the right button offers for selected objects. On phones it is the only way to delete one. */

import { type ContextMenuEntry, contextMenu } from '../../src/protocol/contextMenu';
import type { SlidesView } from '../slides/SlidesView';
import { commands, openContextMenu } from '../text/contextMenu';
import type { ObjectsView } from './ObjectsView';

const separator: ContextMenuEntry = { type: 'separator' };

export function openMenuOfObjects(view: SlidesView): void {
	if (!sendMenuOfObjects(view)) openContextMenu(view);
}

/** False where none are selected. */
export function sendMenuOfObjects(view: ObjectsView): boolean {
	const [object, ...others] = view.objectSelection.objects;
	if (!object || view.isWriting) return false;
	const grouping = others.length ? ['FormatGroup'] : object.fields.kind === 'group' ? ['FormatUngroup'] : [];
	const menu = [
		...commands(['Cut', 'Copy', 'Paste']),
		// The command's own name tells of cells.
		{ type: 'command', command: '.vyx:Delete', text: 'Delete' } as const,
		separator,
		...commands(grouping),
		separator,
		...commands(['BringToFront', 'ObjectForwardOne', 'ObjectBackOne', 'SendToBack']),
		separator,
		...commands(['TransformDialog']),
	];
	view.client.send(contextMenu.write({ menu }));
	return true;
}
