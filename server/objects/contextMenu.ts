/** What the right button offers for selected objects. */

import { type ContextMenuEntry, contextMenu } from '../../src/protocol/contextMenu';
import type { SlidesView } from '../slides/SlidesView';
import { commands, deletion, openContextMenu } from '../text/contextMenu';
import type { ObjectsView } from './ObjectsView';

const separator: ContextMenuEntry = { type: 'separator' };

/**
 * Where no objects are selected, or the view writes in one, the menu for text opens instead.
 */
export function openMenuOfObjects(view: SlidesView): void {
	if (!sendMenuOfObjects(view)) openContextMenu(view);
}

/** False where none are selected. */
export function sendMenuOfObjects(view: ObjectsView): boolean {
	// `object` is checked before its fields are read below, so an empty selection ends here.
	const [object, ...others] = view.objectSelection.objects;
	if (!object || view.isWriting) return false;
	// Several objects can be grouped, and a single group taken apart. One object of another kind
	// gets neither entry.
	const grouping = others.length ? ['FormatGroup'] : object.fields.kind === 'group' ? ['FormatUngroup'] : [];
	const menu = [
		...commands(['Cut', 'Copy', 'Paste']),
		deletion,
		separator,
		...commands(grouping),
		separator,
		...commands(['BringToFront', 'ObjectForwardOne', 'ObjectBackOne', 'SendToBack']),
		separator,
		...commands(['TransformDialog']),
	];
	// Sent to this client alone; the returned true keeps openMenuOfObjects from sending a second
	// menu.
	view.client.send(contextMenu.write({ menu }));
	return true;
}
