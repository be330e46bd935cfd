/** The menu of paper sizes for spreadsheets, with the way to the dialog for others. */

import { app } from '../../../core/app';
import { _ } from '../../../core/translate';
import type { WidgetJSON } from '../../../protocol/dialogs/widgets';
import type { JSDialogBuilder } from '../../jsdialog/builder/JSDialogBuilder';
import { part } from '../../jsdialog/layout/frames';
import { closeMenu, horizontalSeparator } from './menuParts';
import './entries.css';

/**
 * The command of an option has two uses: it is sent on a click, and in spreadsheets it also tells
 * whether the option is the current one.
 */
export interface PageSizeJSON extends WidgetJSON {
	options?: { id: string; text: string; vyx: string }[];
}

export function createPageSizeEntryWidget(data: PageSizeJSON, builder: JSDialogBuilder): HTMLElement {
	const container = document.createElement('div');
	container.className = 'jsdialog ui-grid';
	container.tabIndex = -1;
	const isSheet = builder.map.getDocType() === 'spreadsheet';
	// Without options the list is left out entirely, and only the separator and the entry for the
	// dialog remain.
	const options = data.options ?? [];
	if (options.length) {
		const list = part('div', 'jsdialog pagesize-list', container);
		list.role = 'listbox';
		list.tabIndex = -1;
		list.ariaLabel = _('Paper size');
		for (const [position, { id, text, vyx }] of options.entries()) {
			const item = addItem(list, 'option', text, data, vyx, builder);
			item.id = id;
			// Only spreadsheets compare the option with the engine's state. Elsewhere the first
			// option counts as current, so the order of the options matters there.
			const isCurrent = isSheet ? isCurrentTavloPageSize(vyx) : position === 0;
			item.classList.toggle('selected', isCurrent);
			item.ariaSelected = String(isCurrent);
		}
	}
	horizontalSeparator(container);
	const more = addItem(container, 'button', _('More Paper Sizes...'), data, '.vyx:PageFormatDialog', builder);
	more.id = 'page-size-more';
	more.ariaHasPopup = 'dialog';
	return container;
}

/**
 * Makes both the sizes and the entry for the dialog; they differ in role, text and command. The
 * command is sent before the menu closes, and Enter goes through click to do the same.
 */
function addItem(
	parent: HTMLElement,
	role: string,
	text: string,
	data: WidgetJSON,
	command: string,
	builder: JSDialogBuilder,
): HTMLElement {
	const item = part('div', 'ui-combobox-entry jsdialog ui-grid-cell', parent);
	item.role = role;
	item.tabIndex = 0;
	item.textContent = text;
	item.addEventListener('click', () => {
		builder.map.sendVyxCommand(command);
		closeMenu(data, builder);
	});
	item.addEventListener('keydown', (event) => {
		if (event.key !== 'Enter') return;
		event.preventDefault();
		event.stopPropagation();
		item.click();
	});
	return item;
}

/**
 * Whether the pages have the paper that a command names. The engine tells its number as the state of the command that
 * sets it.
 */
export function isCurrentTavloPageSize(command: string): boolean {
	// Cuts the command into the name before the argument and the paper's number after it, whatever
	// type the argument has. A command ending in "?PaperFormat:short=9" gives "9". The number must
	// come last, as the rest of the command is compared as a whole.
	const [name, paper] = command.split(/\?PaperFormat:\w+=/);
	// A command without that argument leaves paper undefined; the first check keeps it from
	// matching a state that is undefined too. The comparison is strict, so the state has to be a
	// string.
	return paper !== undefined && app.map.stateChangeHandler.getItemValue(name) === paper;
}
