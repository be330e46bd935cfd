/** What comes once the document is there and the server may offer extensions. */

import { app } from '../../core/app';
import { keyboardShortcuts } from '../../map/commands/Shortcuts';
import type { DocumentView } from '../../map/DocumentView';
import { loadExtensions } from './discovery';
import { ScriptServices } from './ScriptServices';

/** Milliseconds between two looks whether people have left the bars. */
const LOOK_INTERVAL = 300;

/** Menus, ribbon and keys then offer what they bring. */
export async function startExtensions(map: DocumentView): Promise<void> {
	const extensions = await loadExtensions(map, map.getDocType()!, new ScriptServices(map));
	if (!extensions.size) return;
	for (const [id, extension] of extensions) map._extensions.set(id, extension);
	keyboardShortcuts.applyExtensionKeybindings();
	app.console.debug(`Extensions: ${[...extensions.keys()].join(', ')}`);
	// Built anew, the bars would close what somebody has just opened there.
	while (areBarsUsed()) await new Promise((done) => setTimeout(done, LOOK_INTERVAL));
	map.menubar?.refresh();
	map.uiManager.refreshNotebookbarLayouts();
}

function areBarsUsed(): boolean {
	const bars = document.getElementById('toolbar-wrapper')!;
	const open = bars.querySelector('[aria-haspopup][aria-expanded="true"]');
	return open !== null || bars.contains(document.activeElement);
}
