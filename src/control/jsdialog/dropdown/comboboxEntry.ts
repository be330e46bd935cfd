/** One entry of a dropdown. It says what was done with it, and the dropdown decides what follows. */

import { ownPicture } from '../../../app/icons/ownPictures';
import { QFUtil } from '../../../app/QFUtil';
import { elementIdOf, type WidgetJSON } from '../../../protocol/dialogs/widgets';
import { setDisabled } from '../builder/enabledState';
import type { JSDialogBuilder } from '../builder/JSDialogBuilder';
import { widget } from '../builder/widgetTable';
import './dropdown.css';

export interface ComboboxEntryJSON extends WidgetJSON {
	/** The dropdown, or the combobox, that the entry belongs to. */
	comboboxId: string;
	/**
	 * Sent back with each event in front of the text, as in "3;Bold", so the dropdown finds the
	 * entry by its place and not by its label.
	 */
	pos: number;
	hint?: string;
	shortcut?: string;
	w2icon?: string;
	selected?: boolean;
	hasSubMenu?: boolean;
	customRenderer?: (row: HTMLElement, text: HTMLElement) => void;
}

/**
 * Builds one row and turns clicks, mouse moves and keys into `combobox` events under the id of the
 * dropdown. It opens and closes nothing itself.
 */
export function comboboxEntry(
	parent: HTMLElement,
	data: ComboboxEntryJSON,
	builder: JSDialogBuilder,
): boolean {
	const classes = `${builder.options.cssClass} ui-combobox-entry ${data.class ?? ''}`;
	const element = builder._createIdentifiable('div', classes, parent, data);
	element.role = 'option';
	element.ariaSelected = String(data.selected === true);
	// Only the selected row is a tab stop; the others can still be focused by script.
	element.tabIndex = data.selected ? 0 : -1;
	element.dataset.filterText = builder._cleanText(data.text).toLowerCase();
	if (data.hint) element.title = data.hint;
	// The check matters: `toggle` with undefined as its second argument would flip the class on.
	if (data.checked !== undefined) element.classList.toggle('checked', data.checked);
	addParts(element, data, builder);

	const isDisabled = data.enabled === false;
	if (isDisabled) setDisabled(element, true);
	const tell = (event: string) =>
		builder.callback(
			'combobox',
			event,
			{ id: data.comboboxId },
			`${data.pos};${builder._cleanText(data.text)}`,
			builder,
		);
	element.addEventListener('focus', () => element.classList.add('selected'));
	element.addEventListener('blur', () => element.classList.remove('selected'));
	// A disabled row still shows focus by its class, but reports nothing.
	if (isDisabled) return false;

	element.addEventListener('click', () => tell('selected'));
	// Limits the report to one for each visit of the pointer; otherwise every small move would
	// take the focus and send the event again.
	let isHovered = false;
	element.addEventListener('pointerleave', () => {
		isHovered = false;
	});
	// A menu may open under a pointer that rests, while people use the keys: only a moving one counts.
	element.addEventListener('pointermove', ({ pointerType }) => {
		if (isHovered || pointerType !== 'mouse') return;
		isHovered = true;
		// Without `preventScroll` a half visible row would scroll the list under the pointer.
		element.focus({ preventScroll: true });
		tell(data.hasSubMenu ? 'showsubmenu' : 'hideothersubmenu');
	});
	element.addEventListener('keydown', (event) => {
		const isRight = event.key === 'ArrowRight';
		// ArrowRight counts only on a row with a submenu, where Enter and the space bar open it
		// too.
		const opens = data.hasSubMenu && (isRight || event.key === 'Enter' || event.key === ' ');
		const leaves = event.key === 'ArrowLeft' && element.closest('.is-submenu');
		// Other keys, such as the up and down arrows, pass on untouched to whoever listens further
		// out.
		if (!opens && !leaves && event.key !== 'Enter' && event.key !== ' ') return;
		event.preventDefault();
		event.stopPropagation();
		// Opening comes first, then leaving: ArrowLeft within a submenu gives `hidedropdown`, and
		// Enter on a plain row gives `selected`.
		tell(opens ? 'showsubmenu' : leaves ? 'hidedropdown' : 'selected');
	});
	return false;
}

/**
 * Parts are appended in reading order: picture, text, shortcut, arrow. A custom renderer runs
 * after the text is in the row, so what it appends stands before the shortcut.
 */
function addParts(element: HTMLElement, data: ComboboxEntryJSON, builder: JSDialogBuilder): void {
	const addText = (name: string, text: string) => {
		const part = document.createElement('span');
		part.className = `ui-combobox-entry-${name}`;
		part.textContent = text;
		element.append(part);
		return part;
	};
	const icon = data.w2icon ?? data.icon;
	if (icon) {
		const image = document.createElement('img');
		image.alt = '';
		element.append(image);
		// A colon marks a name for `ownPicture`; any other name is looked up as a command's icon.
		if (icon.includes(':')) image.src = ownPicture(icon);
		else QFUtil.setImage(image, QFUtil.getIconNameOfCommand(icon), builder.map);
	}
	const label = addText('text', builder._cleanText(data.text));
	label.id = `${elementIdOf(data.id ?? '')}-text`;
	data.customRenderer?.(element, label);
	if (data.shortcut) addText('shortcut', data.shortcut);
	if (data.hasSubMenu) addText('arrow', '').ariaHidden = 'true';
}

function separator(parent: HTMLElement, data: WidgetJSON, builder: JSDialogBuilder): boolean {
	// Anything but "horizontal", a missing value included, gives a vertical line.
	const direction = data.orientation === 'horizontal' ? 'horizontal' : 'vertical';
	const classes = `${builder.options.cssClass} ui-separator ${direction}`;
	builder._createIdentifiable('div', classes, parent, data).role = 'none';
	return false;
}

export const dropdownWidgets = [widget('comboboxentry', comboboxEntry), widget('separator', separator)];
