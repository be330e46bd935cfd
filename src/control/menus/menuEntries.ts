/** The forms in which the lists of menus are written. */

import { _VYX, type LabelComponent } from '../../app/commandTexts/commandLabel';
import { app } from '../../core/app';
import type { WidgetJSON } from '../../protocol/dialogs/widgets';
import type { HostProperties } from '../../protocol/session';
import { commandOf, type DropdownEntry } from '../jsdialog/dropdown/DropdownEntry';

export type Menu = [name: string, entries: DropdownEntry[]];

/** Openings write into entries, so none stands in two places. */
export const separator = (): DropdownEntry => ({ type: 'separator' });

/**
 * Entries that send their command and have its label; "-" is a separator. The prefix of a command may be missing. The
 * labels of context menus say more: "Insert Rows Above".
 */
export function commandEntries(
	component: LabelComponent | undefined,
	commands: string[],
	isContext = false,
): DropdownEntry[] {
	return commands.map((vyx) => {
		if (vyx === '-') return separator();
		const command = commandOf(vyx);
		return {
			text: _VYX(command, component, isContext),
			vyx,
			isEnabled: () => app.map.stateChangeHandler.statusOf(command).isEnabled,
		};
	});
}

/** A menu that one widget fills. The line below it gives the menu's button its arrow. */
export function widgetMenu(id: string, content: WidgetJSON): DropdownEntry[] {
	return [
		{ id, type: 'json', content },
		{ id: `${id}Separator`, type: 'separator' },
	];
}

/** A menu that is a popup, which another part of the page makes. */
export function htmlMenu(htmlId: string): DropdownEntry[] {
	return [{ type: 'html', htmlId }, separator()];
}

/** The page that frames the editor may forbid files of one's own, and offer its own instead. It says so after the start. */
export function offeredBy(offers: (host: HostProperties) => unknown, entry: DropdownEntry): DropdownEntry {
	return {
		...entry,
		get hidden() {
			return !offers(app.map.wopi);
		},
	};
}

export const allowsLocalFiles = (host: HostProperties) => !host.DisableInsertLocalImage;
