/** The ribbon of a text: all of its tabs, and a page that is written and formatted from there. */

import type { DropdownEntry } from '../src/control/jsdialog/dropdown/DropdownEntry';
import type { OverflowGroupJSON } from '../src/control/notebookbar/overflowGroup';
import type { AppState } from '../src/core/app';
import type { WidgetJSON } from '../src/protocol/dialogs/widgets';
import { expect, test } from './editor';

/** Commands that the engine refuses, though their buttons can be pressed. */
async function tryCommands(): Promise<string[]> {
	const { app, JSDialog } = window as unknown as {
		app: AppState;
		JSDialog: { MenuDefinitions: Map<string, DropdownEntry[]> };
	};
	const { map } = app;
	const commands = new Set<string | undefined>();
	const walk = (widget: WidgetJSON) => {
		const [, menu] = (widget.id ?? '').split(':');
		const entries = JSDialog.MenuDefinitions.get(menu);
		for (const { vyx } of entries ?? []) commands.add(vyx && `.vyx:${vyx.replace('.vyx:', '')}`);
		// The boxes and colours have values to send.
		const sendsItself = widget.type !== 'combobox' && (!entries || typeof widget.applyCallback === 'string');
		if (sendsItself) commands.add(String(widget.applyCallback ?? widget.command));
		commands.add((widget as OverflowGroupJSON).more?.command);
		widget.children?.forEach(walk);
	};
	map.uiManager.notebookbar!.getFullJSON().children!.forEach(walk);

	const refused: string[] = [];
	for (const command of commands) {
		const [name] = (command ?? '').split('?');
		// The client does some of them itself, and what goes through the clipboard is the browser's.
		const isOwn = !name.startsWith('.vyx:') || app.dispatcher.actionsMap.has(name);
		if (isOwn || /:(Cut|Copy|Paste)/.test(name)) continue;
		if (map.stateChangeHandler.getItemValue(name) === 'disabled') continue;
		const answered = new Promise<{ success?: boolean }>((resolve) => map.once('commandresult', resolve));
		map.sendVyxCommand(command!, undefined, true);
		if (!(await answered).success) refused.push(command!);
	}
	return refused;
}

test('every button and menu of every tab does something, or says that it can not', async ({ open }) => {
	const { page } = await open('# Title\none two');
	await expect(page.locator('#Home-container')).toBeAttached();
	expect(await page.evaluate(tryCommands)).toEqual([]);
});
