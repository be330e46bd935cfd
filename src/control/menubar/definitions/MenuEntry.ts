/** The entries of the classic menus as data, and the forms in which the menus of each type of document are written. */

import { _VYX, type LabelComponent } from '../../../app/commandTexts/commandLabel';
import type { DropdownEntry } from '../../jsdialog/dropdown/DropdownEntry';
import { commandOf } from '../../jsdialog/dropdown/DropdownEntry';

export interface MenuEntry {
	/** Without it the entry is called as its command. */
	name?: string;
	/** By this actions run, and the host hides entries. */
	id?: string;
	/** Without one, an entry with a command sends it. */
	type?: 'menu' | 'action' | 'separator' | 'vyxcommand';
	/** The engine's command. That of an action only says whether it is enabled. */
	vyx?: string;
	/** The command that an action stands for: who hides the command hides the action. */
	vyxid?: string;
	menu?: MenuEntry[];
	/** The key tip of a top-level menu. */
	accessibility?: { combination: string };
	/** Whose shortcut is shown, where the entry's own command has none. */
	shortcut?: string;
	/** False keeps it out of native apps. On phones, true keeps it out of browsers. */
	mobileapp?: boolean;
	iosapp?: boolean;
	tablet?: boolean;
	hideWhenDisabled?: boolean;
	/** Built, but not shown. */
	hidden?: boolean;
	disabled?: boolean;
	/** The page style whose header or footer it switches. */
	tag?: string;
	/** The command whose icon it has on phones. */
	iconCommand?: string;
	/** A button of the host, which hears of the choice. */
	postmessage?: boolean;
}

/** A command without its ".vyx:", "-" for a line, or an entry that needs more words. */
export type Item = string | MenuEntry;

export function entries(...items: Item[]): MenuEntry[] {
	return items.map((item) => {
		if (typeof item !== 'string') return item;
		return item === '-' ? { type: 'separator' } : { vyx: commandOf(item) };
	});
}

/** It is called as the command, unless `more` has a name. */
export function submenu(command: string, items: Item[], more?: MenuEntry): MenuEntry {
	return { type: 'menu', vyx: commandOf(command), menu: entries(...items), ...more };
}

/** One that stands in the bar itself. */
export function topMenu(id: string, name: string, combination: string, items: Item[]): MenuEntry {
	return { type: 'menu', id, name, accessibility: { combination }, menu: entries(...items) };
}

export function action(id: string, name: string, more?: MenuEntry): MenuEntry {
	return { type: 'action', id, name, ...more };
}

/** An action that is called as the command for which it stands. */
export function actionFor(command: string, id: string, component?: LabelComponent): MenuEntry {
	const vyxid = commandOf(command);
	return action(id, _VYX(vyxid, component), { vyxid });
}

/** A menu of the ribbon as a submenu. The prefix keeps its ids apart from ours. */
export function menuDefinitionEntries(list: DropdownEntry[], idPrefix: string): MenuEntry[] {
	return list.map(({ type, text, id, vyx, img }) =>
		type === 'separator'
			? { type }
			: { name: text, id: id && idPrefix + id, vyx: vyx && commandOf(vyx), iconCommand: img },
	);
}
