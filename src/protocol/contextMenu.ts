/** The menu that the engine makes for a place of the document: where people press the right button, or at the caret. */

import { jsonForm } from './forms';

export interface ContextMenuEntry {
	type: 'command' | 'menu' | 'separator';
	/** ".vyx:Cut", maybe with arguments behind a "?". */
	command?: string;
	/** Of a menu, or of a command that has no name of its own, as one that writes a word. */
	text?: string;
	enabled?: boolean;
	/** The entries of a submenu. */
	menu?: ContextMenuEntry[];
}

export interface ContextMenu {
	menu: ContextMenuEntry[];
}

/** ← */
export const contextMenu = jsonForm<ContextMenu>('contextmenu:');
