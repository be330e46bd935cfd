/** The list of a dropdown as widgets, with its marks and the entry that gets the focus. */

import { app } from '../../../core/app';
import type { WidgetJSON } from '../../../protocol/dialogs/widgets';
import { CreateDropdownEntriesId, commandOf, type DropdownEntry, entryIdOf } from './DropdownEntry';
import { CloseDropdown } from './openDropdowns';

export interface EntriesGrid extends WidgetJSON {
	initialSelectedId?: string;
}

export function createEntriesGrid(
	dropdownId: string,
	entries: DropdownEntry[],
	noDefaultSelection = false,
	/** Of the menu, when it has no header that says it. */
	label?: string,
): EntriesGrid {
	entries.forEach(takeState);
	const isSelected = entries.some(({ selected }) => selected === true);
	const first = entries.findIndex(({ type, hidden }) => type !== 'header' && !hidden);
	const defaultAt = noDefaultSelection || isSelected ? -1 : first;

	let selectedId: string | undefined;
	let checkedId: string | undefined;
	const children: WidgetJSON[] = [];
	entries.forEach((entry, position) => {
		const id = entryIdOf(dropdownId, position);
		const checked = isChecked(entry);
		const selected = position === defaultAt || entry.selected;
		if (entry.type === 'json') selectedId = entry.content?.initialSelectedId as string | undefined;
		else if (isPlain(entry) && selected) selectedId = id;
		else if (isPlain(entry) && checked) checkedId = id;

		const widget = entry.hidden ? undefined : widgetOf(dropdownId, entry, position, { checked, selected });
		if (widget) children.push(widget);
		if (entry.separatorAfter) children.push(separator(`${dropdownId}-separator-${position}`));
	});
	const header = entries.find(({ type }) => type === 'header');
	return {
		id: CreateDropdownEntriesId(dropdownId),
		type: 'grid',
		allyRole: children.every(isOption) ? 'listbox' : 'group',
		cols: 1,
		rows: entries.length,
		children,
		initialSelectedId: selectedId ?? checkedId,
		aria: header
			? { label: header.aria?.label ?? header.text, describedBy: headerIdOf(dropdownId) }
			: { label },
	};
}

/** The items of a widget may be options too, which it says as its role. */
function isOption({ type, allyRole }: WidgetJSON): boolean {
	return type === 'comboboxentry' || type === 'separator' || allyRole === 'option';
}

/** The arrow keys go to all sides in it. */
export function needsGridNavigation({ type, content }: DropdownEntry): boolean {
	const inner = content?.gridContent as WidgetJSON | undefined;
	if (type === 'json') return content?.type === 'grid' || inner?.type === 'grid';
	return type === 'html' || type === 'colorpicker';
}

function isPlain({ type }: DropdownEntry): boolean {
	return !['separator', 'header', 'json', 'html', 'colorpicker'].includes(type ?? '');
}

/** A state says which side of a pair of entries holds, or the position of the chosen one. */
function takeState(entry: DropdownEntry, position: number): void {
	const state = entry.statusCommand && app.map.stateChangeHandler.getItemValue(entry.statusCommand);
	if (!state) return;
	const side = /[?&]\w+:bool=(true|false)/.exec(entry.vyx ?? '')?.[1];
	if (side) {
		const wanted = side === 'true' ? 'islandscape' : 'isportrait';
		entry.checked = String(state).toLowerCase() === wanted;
		// Enter right after the opening keeps it.
		entry.selected = entry.checked;
	} else entry.selected = Number.parseInt(String(state), 10) === position;
}

function isChecked({ checked, vyx, action }: DropdownEntry): boolean | undefined {
	if (checked === undefined) return undefined;
	const isOn = (command: string) => app.map.stateChangeHandler.statusOf(command).isOn === true;
	return checked || (vyx !== undefined && isOn(commandOf(vyx))) || (action !== undefined && isOn(action));
}

function widgetOf(
	dropdownId: string,
	entry: DropdownEntry,
	pos: number,
	marks: { checked?: boolean; selected?: boolean },
): WidgetJSON | undefined {
	const id = entryIdOf(dropdownId, pos);
	switch (entry.type) {
		case 'separator':
			return separator(id);
		case 'header':
			return undefined;
		case 'json':
			return entry.content;
		case 'html':
			return {
				id,
				type: 'htmlcontent',
				htmlId: entry.htmlId,
				closeCallback: () => CloseDropdown(dropdownId),
			};
		case 'colorpicker':
			return entry as WidgetJSON;
	}
	const { text, hint, shortcut, customRenderer, isEnabled, enabled, items } = entry;
	return {
		id,
		type: 'comboboxentry',
		comboboxId: dropdownId,
		pos,
		text,
		hint,
		shortcut,
		customRenderer,
		class: entry.class,
		icon: entry.img,
		w2icon: entry.icon,
		...marks,
		enabled: isEnabled ? isEnabled() : enabled,
		hasSubMenu: items !== undefined,
	};
}

function separator(id: string): WidgetJSON {
	return { id, type: 'separator', orientation: 'horizontal' };
}

function headerIdOf(dropdownId: string): string {
	return `${dropdownId}-header`;
}

const SHORT_HEADER = 16;
const HEADER_END = 12;

/** A long header is cut in its middle: its start and its end both say what the menu is for. */
export function createHeader(dropdownId: string, text = ''): WidgetJSON {
	const id = headerIdOf(dropdownId);
	const letters = [...text];
	if (letters.length <= SHORT_HEADER) return { id, type: 'fixedtext', text, tooltip: text };
	let split = letters.length - HEADER_END;
	const blank = letters.slice(Math.max(split - 8, 1), split).lastIndexOf(' ');
	if (blank >= 0) split = Math.max(split - 8, 1) + blank + 1;
	// A blank at the end of a text that stands alone would not show.
	const start = letters.slice(0, split).join('').replace(/ $/, '\u00a0');
	return {
		id,
		type: 'container',
		tooltip: text,
		children: [
			{ id: `${id}-start`, type: 'fixedtext', text: start },
			{ id: `${id}-end`, type: 'fixedtext', text: letters.slice(split).join('') },
		],
	};
}
