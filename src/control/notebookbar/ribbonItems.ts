/** The forms in which the pages of the ribbon are written. */

import { _VYX, type LabelComponent } from '../../app/commandTexts/commandLabel';
import { app } from '../../core/app';
import { _ } from '../../core/translate';
import type { KeyTip, WidgetJSON } from '../../protocol/dialogs/widgets';
import { canRun } from '../menubar/choices';
import type { OverflowGroupJSON } from './overflowGroup';
import { keyTip } from './ribbonTab';

type Further = Partial<WidgetJSON>;

/** Letters after which people go on in the ribbon, or in what it has opened. */
export function stayingTip(combination: string, de?: string): KeyTip {
	return keyTip(combination, de, false);
}

/** Items that run commands of the engine, with the labels that these have in a type of document. */
export function commandItems(component?: LabelComponent) {
	const item =
		(type: string) =>
		(id: string, name: string, accessibility?: KeyTip, further?: Further): WidgetJSON => {
			const command = `.vyx:${name}`;
			return { id, type, command, text: _VYX(command, component), accessibility, ...further };
		};
	return {
		small: item('toolitem'),
		big: item('bigtoolitem'),
		/** What stands behind the ":" of its id names the menu. */
		menu: item('menubutton'),
		checkbox: item('checkbox'),
	};
}

/** Some buttons are described before there is what they do. Without a type they are left out. */
const typeFor = (type: string, action: string) => (action.startsWith('.vyx:') || canRun(action) ? type : '');

const action =
	(type: string) =>
	(id: string, text: string, accessibility?: KeyTip, further?: Further): WidgetJSON => ({
		id,
		type: typeFor(type, further?.command ?? id),
		text,
		accessibility,
		...further,
	});

/** They run an action of the client: the one of their `command`, or of their id. */
export const smallAction = action('customtoolitem');
export const bigAction = action('bigcustomtoolitem');
export const actionCheckbox = (id: string, text: string, accessibility: KeyTip, further?: Further) =>
	action('checkbox')(id, text, accessibility, { command: id, ...further });

export function brush(): WidgetJSON {
	return commandItems().small('home-brush', 'FormatPaintbrush', keyTip('FP'), {
		tooltip: _('Clone Formatting (double click to keep active)'),
		activeTooltip: _('Clone Formatting is active (click again or press Esc to exit)'),
		doubleClickCommand: '.vyx:FormatPaintbrush',
		doubleClickCommandArgs: { PersistentCopy: { type: 'boolean', value: true } },
	});
}

/** The boxes for the font and its size. They show the engine's values as soon as those are known. */
export function fontBoxes(size: string): WidgetJSON[] {
	const box = (id: string, command: string, label: string, value: string, letters: string): WidgetJSON => ({
		id,
		type: 'combobox',
		command,
		text: value,
		aria: { label },
		entries: [value],
		selectedCount: 1,
		selectedEntries: ['0'],
		changeOnEnterOnly: true,
		focusMapOnEnter: true,
		accessibility: stayingTip(letters),
	});
	return [
		box('fontnamecombobox', '.vyx:CharFontName', _('Font Name'), 'Carlito', 'FF'),
		box('fontsizecombobox', '.vyx:FontHeight', _('Font Size'), size, 'FS'),
	];
}

export function separator(id: string): WidgetJSON {
	return { id: `${id}-break`, type: 'separator', orientation: 'vertical' };
}

export function toolbox(...children: WidgetJSON[]): WidgetJSON {
	return { type: 'toolbox', children };
}

/** Rows of small items, one above the other. */
export function stacked(...rows: (WidgetJSON | WidgetJSON[])[]): WidgetJSON {
	return { type: 'container', vertical: 'true', children: rows.map((row) => toolbox(...[row].flat())) };
}

/** Folds into a button where there is no room for it. */
export function group(
	id: string,
	name: string,
	accessibility: KeyTip | undefined,
	children: WidgetJSON[],
	further?: Partial<OverflowGroupJSON>,
): OverflowGroupJSON {
	return { id, type: 'overflowgroup', name, accessibility, children, ...further };
}

/** The dialog that has the rest of what belongs to a group. */
export function more(command: string, accessibility: KeyTip): Partial<OverflowGroupJSON> {
	return typeFor('more', command) ? { more: { command, accessibility } } : {};
}

/** Between filling in the document's forms and changing their controls. It shows while the document has any. */
export function designModeSwitch(): WidgetJSON[] {
	const visible = String(app.map.offersFormControlDesignMode());
	return [
		{ ...separator('insert-designmode'), visible },
		bigAction('insert-switch-control-design-mode', _('Design Mode'), keyTip('FD'), {
			command: 'switchcontroldesignmode',
			stateCommand: '.vyx:SwitchControlDesignMode',
			stateValue: 'true',
			visible,
		}),
	];
}

/** What stands here only sometimes. */
export function when(condition: unknown, ...items: WidgetJSON[]): WidgetJSON[] {
	return condition ? items : [];
}
