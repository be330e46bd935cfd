/** Boxes to tick, whose command may keep the mark, and chips: buttons with smaller ones beside them. */

import { ownPicture } from '../../../app/icons/ownPictures';
import { QFUtil } from '../../../app/QFUtil';
import { app } from '../../../core/app';
import type { CommandStatus } from '../../../map/handler/StateChanges';
import { elementIdOf, type WidgetJSON } from '../../../protocol/dialogs/widgets';
import { Tooltip } from '../../tooltips/Tooltip';
import { SynchronizeDisabledState, setDisabled } from '../builder/enabledState';
import type { JSDialogBuilder } from '../builder/JSDialogBuilder';
import { updateInPlace } from '../builder/updateInPlace';
import { widget } from '../builder/widgetTable';
import { AddAriaDescription, SetupA11yLabelForLabelableElement } from '../focus/names';
import { part } from '../layout/frames';
import './checkbox.css';

export interface CheckboxJSON extends WidgetJSON {
	/** The command's state is a record, and this is the member that the box stands for. */
	commandField?: string;
	/** That member is an argument of the command by itself. */
	commandFieldFlat?: boolean;
}

/** The engine's names for the types of values. */
const types: Record<string, string> = { boolean: 'boolean', number: 'long', string: 'string' };
/**
 * Goes out as the type of the whole argument when every member of the state is sent along, see
 * `sendMember`.
 */
const RECORD = '[]com.vyx.api.beans.PropertyValue';

/**
 * Without a command the mark comes from the description and ticks go to the builder's callback.
 * With one, the mark follows the command's state, and ticks go to the dispatcher or, for a single
 * member of the state, through `sendMember`. False in both cases: the builder has no children to
 * build here.
 */
export function Checkbox(parent: HTMLElement, data: CheckboxJSON, builder: JSDialogBuilder): boolean {
	const { map, options, signal } = builder;
	const { cssClass } = options;
	const { command } = data;
	// Only the first colon and the first dot go: ".vyx:Bold" gives the class "vyxBold".
	const commandClass = command?.replace(':', '').replace('.', '') ?? '';
	const classes = `${cssClass} ui-checkbox checkbutton ${commandClass} ${data.class ?? ''}`;
	const container = builder._createIdentifiable('div', classes, parent, data);
	const box = part('input', `${cssClass} ui-checkbox-input`, container);
	box.type = 'checkbox';
	box.id = `${container.id}-input`;
	box.tabIndex = 0;
	if (data.text) {
		const label = part('label', `${cssClass} ui-checkbox-label`, container);
		label.id = `${container.id}-label`;
		// Ties the text to the box, so that a click on it ticks as well. The id must be set on the
		// box before this.
		label.htmlFor = box.id;
		label.textContent = builder._cleanText(data.text);
	} else SetupA11yLabelForLabelableElement(parent, box, data, builder);
	AddAriaDescription(box, data);

	// Container and box change together: the change listeners below ask the container, while the
	// browser goes by the box.
	const setEnabled = (enabled: boolean) => {
		for (const element of [container, box]) setDisabled(element, !enabled);
	};
	setEnabled(data.enabled !== false);
	SynchronizeDisabledState(container, [box]);
	if (data.hidden) box.classList.add('hidden');

	if (!command) {
		// A description without `checked` clears the mark.
		const show = ({ checked }: CheckboxJSON) => {
			box.checked = checked === true;
		};
		show(data);
		// A new description that differs only in `checked` keeps this element, and with it the
		// focus. Another text, for example, has the widget built anew. Boxes with a command don't
		// offer this and are always replaced.
		updateInPlace(container, data, ['checked'], show);
		box.addEventListener('change', () => {
			if (!container.hasAttribute('disabled')) {
				builder.callback('checkbox', 'change', container, box.checked, builder);
			}
		});
		return false;
	}

	// An unknown state leaves the mark as it is. With `commandField` the state must be a record; a
	// member missing from it counts as not ticked.
	const showState = () => {
		const { value, isOn } = map.stateChangeHandler.statusOf(command);
		if (data.commandField) {
			if (isRecord(value)) box.checked = Boolean(value[data.commandField]);
		} else if (isOn !== undefined) box.checked = isOn;
	};
	builder._preventDocumentLosingFocusOnClick(container);
	box.addEventListener('change', () => {
		if (container.hasAttribute('disabled')) return;
		// A member is sent with the value just ticked, and the mark isn't set back meanwhile as it
		// is for a whole command.
		if (data.commandField) sendMember(data.commandField, data, box.checked, builder);
		else {
			app.dispatcher.dispatch(command);
			// The engine's word counts: until it comes, the mark is where it was.
			showState();
		}
	});
	const onState = ({ isEnabled }: CommandStatus) => {
		showState();
		setEnabled(isEnabled);
	};
	// Ends with the builder's signal, so a replaced box no longer hears of the command.
	map.stateChangeHandler.follow(command, onState, signal);
	// Until the engine speaks of the command again.
	if (data.enabled === false) setEnabled(false);
	return false;
}

/**
 * A flat member travels alone as an argument. Otherwise the command gets its whole last known
 * state with this one member changed; without such a state nothing is sent.
 */
function sendMember(field: string, data: CheckboxJSON, checked: boolean, { map }: JSDialogBuilder): void {
	const command = data.command!;
	if (data.commandFieldFlat) {
		map.sendVyxCommand(command, { [field]: { type: types.boolean, value: checked } });
		return;
	}
	const state = map.stateChangeHandler.getItemValue(command);
	if (!isRecord(state)) return;
	// The ticked member comes last in the spread and so wins over its old value. With the state {
	// A: false, B: 3 } and A ticked, this gives A as boolean true and B as long 3. Members of
	// other types are labelled as strings, their value unconverted.
	const value = Object.fromEntries(
		Object.entries({ ...state, [field]: checked }).map(([name, member]) => [
			name,
			{ type: types[typeof member] ?? types.string, value: member },
		]),
	);
	map.sendVyxCommand(command, { [command.replace(/^\.vyx:/, '')]: { type: RECORD, value } });
}

/**
 * Null has to be ruled out by itself, as its `typeof` is "object" too. Arrays pass.
 */
function isRecord(state: unknown): state is Record<string, unknown> {
	return typeof state === 'object' && state !== null;
}

interface ChipAction {
	id: string;
	image?: string;
	text?: string;
	tooltip?: string;
	enabled?: boolean;
	aria?: { label?: string };
}

interface ChipJSON extends WidgetJSON {
	pressed?: boolean;
	actions?: ChipAction[];
}

/**
 * The chip's own button reports as "chip" with the container, whose id stands for the widget; the
 * smaller buttons report under ids of their own.
 */
export function chip(parent: HTMLElement, data: ChipJSON, builder: JSDialogBuilder): boolean {
	const { cssClass } = builder.options;
	const container = builder._createIdentifiable('div', `ui-chip ${cssClass}`, parent, data);
	const main = part('button', `ui-chip-main ${cssClass}`, container);
	main.type = 'button';
	main.id = `${elementIdOf(data.id ?? '')}-main`;
	main.tabIndex = 0;
	main.ariaPressed = String(data.pressed === true);
	if (data.aria?.label) main.ariaLabel = data.aria.label;
	if (data.icon) {
		const icon = part('span', 'ui-chip-icon', main);
		// Names that begin with "lc_" are pictures; anything else is shown as text, such as a
		// single sign.
		if (data.icon.startsWith('lc_')) {
			const name = QFUtil.getIconNameOfIcon(data.icon) || data.icon;
			QFUtil.setImage(emptyImage(icon), name, builder.map);
		} else icon.textContent = data.icon;
	}
	part('span', 'ui-chip-text', main).textContent = builder._cleanText(data.text);
	if (data.enabled === false) for (const element of [container, main]) setDisabled(element, true);
	SynchronizeDisabledState(container, [main]);
	main.addEventListener('click', () => builder.callback('chip', 'click', container, undefined, builder));
	for (const action of data.actions ?? []) addAction(container, action, builder);
	return false;
}

/**
 * Reports as a "pushbutton" with nothing but the action's id, so the callback can't tell from it
 * which chip it sat in.
 */
function addAction(container: HTMLElement, action: ChipAction, builder: JSDialogBuilder): void {
	const { id, image, tooltip } = action;
	const button = part('button', `ui-chip-action ${builder.options.cssClass}`, container);
	button.type = 'button';
	button.id = id;
	button.tabIndex = 0;
	if (action.aria?.label) button.ariaLabel = action.aria.label;
	// Three cases in this order: an "lc_" name, another picture, and the text only when there is
	// no picture.
	if (image?.startsWith('lc_')) QFUtil.setImage(emptyImage(button), image, builder.map);
	else if (image) emptyImage(button).src = ownPicture(image);
	else button.textContent = builder._cleanText(action.text);
	if (tooltip) {
		button.dataset.vexatip = builder._cleanText(tooltip);
		Tooltip.attachEventListener(button, builder.map);
	}
	if (action.enabled === false) setDisabled(button, true);
	button.addEventListener('click', () => builder.callback('pushbutton', 'click', { id }, undefined, builder));
}

/**
 * The empty `alt` keeps screen readers from announcing the picture beside the button's name.
 */
function emptyImage(parent: HTMLElement): HTMLImageElement {
	const image = part('img', '', parent);
	image.alt = '';
	return image;
}

export const checkWidgets = [widget('checkbox', Checkbox), widget('chip', chip)];
