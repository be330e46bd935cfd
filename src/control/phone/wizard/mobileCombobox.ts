/** On a phone a combobox is a row to write in, with the list of its entries behind it. */

import { elementIdOf, type WidgetJSON } from '../../../protocol/dialogs/widgets';
import { inputIdOf } from '../../jsdialog/basic/basicWidgets';
import type { JSDialogBuilder } from '../../jsdialog/builder/JSDialogBuilder';
import { whenAllIsBuilt } from '../../jsdialog/builder/whenAllIsBuilt';
import type { WidgetElement } from '../../jsdialog/builder/widgetTypes';
import { nameOpenButton } from '../../jsdialog/fields/combobox';
import { type ComboboxJSON, readEntries } from '../../jsdialog/fields/comboboxEntries';
import { addSearchField } from '../../jsdialog/fields/comboboxSearch';
import { part } from '../../jsdialog/layout/frames';
import { addArrow, explorableEntry } from './explorableEntry';

interface MobileComboboxJSON extends ComboboxJSON {
	/** It isn't offered on phones. */
	nosubmenu?: boolean;
}

interface EntryJSON extends WidgetJSON {
	pos: string;
	/** Classes. */
	style: string;
	/** The combobox. */
	box: WidgetJSON;
}

/** Longer lists have a field to search in. */
const SHORT_LIST = 12;

/**
 * Builds the row first and the list behind it second, then hangs handlers on the entry, where
 * mobileComboboxEntry finds them when a row is tapped.
 */
export function mobileCombobox(
	parent: HTMLElement,
	data: MobileComboboxJSON,
	builder: JSDialogBuilder,
): boolean {
	// Set only once the list stands and is long enough for a search field. For a shorter list it
	// stays undefined, and the button just goes down a level.
	let showAll: (() => void) | undefined;
	const { entry, content } = explorableEntry(parent, data, builder, (header) => {
		const field = addField(header, data, builder);
		const button = addButton(header, data, () => {
			showAll?.();
			builder.wizard?.goLevelDown?.(entry);
		});
		// The content can be read only after explorableEntry has returned, so its title has to
		// wait. Without a name from nameOpenButton it falls back on the combobox's own text.
		whenAllIsBuilt(() => {
			content.title = nameOpenButton(button, parent, field, data, builder) || builder._cleanText(data.text);
		});
	});
	if (data.nosubmenu) entry.classList.add('hidden');
	const list = part('div', 'ui-mobile-combobox-entries', content);
	// Positions count hidden entries too: if the second of three is hidden, the third still has
	// position 2, which is also the number reported when it is chosen.
	const entries = readEntries(data).map(({ text, selected, hidden }, position): EntryJSON => {
		// An entry with the same text as the combobox counts as selected even without the flag, so
		// two entries of equal text would both be marked here.
		const style = selected || text === data.text ? 'selected' : '';
		return { type: 'comboboxentry', text, visible: !hidden, pos: String(position), style, box: data };
	});
	builder.build(list, entries);
	// Twelve entries do without the field, thirteen get it.
	if (entries.length > SHORT_LIST) {
		const leave = () => builder.wizard?.goLevelUp?.();
		showAll = addSearchField({ list, cssClass: builder.options.cssClass, leave });
	}

	const element: WidgetElement = entry;
	const rows = [...list.children];
	element.onSelect = (position) => {
		// A position that has no row, such as -1, leaves none marked.
		for (const [at, row] of rows.entries()) row.classList.toggle('selected', at === position);
	};
	element.onUnSelect = (position) => rows[position]?.classList.remove('selected');
	const edit = element.querySelector<WidgetElement>('.ui-edit');
	element.onSetText = (text) => {
		// While the field has the focus its text stays, so that an update doesn't replace what is
		// being typed.
		if (!edit?.contains(document.activeElement)) edit?.onSetText?.(text);
	};
	return false;
}

function addField(header: HTMLElement, data: WidgetJSON, builder: JSDialogBuilder): HTMLInputElement {
	const id = elementIdOf(data.id ?? '');
	const left = part('div', 'ui-header-left combobox', header);
	// The field is built as an ordinary edit with an id of its own, but its events are reported as
	// those of the combobox, with the data as it came.
	builder._controlHandler('edit')!(
		left,
		{ ...data, id: `${id}-edit` },
		builder,
		(_type, event, _field, text) => builder.callback('combobox', event, data, text, builder),
	);
	const field = left.querySelector('input')!;
	// Labels look for it under this name.
	field.id = inputIdOf(id, `-${builder.options.suffix ?? ''}`);
	return field;
}

function addButton(header: HTMLElement, { id = '', enabled }: WidgetJSON, open: () => void): HTMLElement {
	const button = part('button', 'ui-header-right', header);
	button.type = 'button';
	button.id = `${elementIdOf(id)}-open`;
	// Only an explicit false disables the button, a missing value doesn't.
	button.disabled = enabled === false;
	addArrow(button);
	button.addEventListener('click', open);
	return button;
}

export function mobileComboboxEntry(parent: HTMLElement, data: EntryJSON, builder: JSDialogBuilder): boolean {
	const { cssClass } = builder.options;
	const text = builder._cleanText(data.text);
	const row = part('button', `ui-mobile-combobox-entry ui-combobox-entry ${cssClass} ${data.style}`, parent);
	row.type = 'button';
	row.textContent = text;
	row.dataset.filterText = text.toLowerCase();
	if (data.visible === false) row.classList.add('hidden');
	// The row is marked and the field filled at once, before the choice is reported. Position 3
	// with the text Arial goes out as "3;Arial", in its cleaned form.
	row.addEventListener('click', () => {
		const box = row.closest<WidgetElement>('.ui-explorable-entry');
		box?.onSelect?.(Number(data.pos));
		box?.onSetText?.(text);
		builder.wizard?.goLevelUp?.();
		builder.callback('combobox', 'selected', data.box, `${data.pos};${text}`, builder);
	});
	return false;
}
