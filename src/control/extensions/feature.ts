/** What comes once the document is there and the server may offer extensions. */

import { app } from '../../core/app';
import { keyboardShortcuts } from '../../map/commands/Shortcuts';
import type { DocumentView } from '../../map/DocumentView';
import { loadExtensions } from './discovery';
import { ScriptServices } from './ScriptServices';

/** Menus, ribbon and keys then offer what they bring. */
export async function startExtensions(map: DocumentView): Promise<void> {
	const extensions = await loadExtensions(map, map.getDocType()!, new ScriptServices(map));
	if (!extensions.size) return;
	for (const [id, extension] of extensions) map._extensions.set(id, extension);
	map.menubar?.refresh();
	map.uiManager.refreshNotebookbarLayouts();
	keyboardShortcuts.applyExtensionKeybindings();
	app.console.debug(`Extensions: ${[...extensions.keys()].join(', ')}`);
}
