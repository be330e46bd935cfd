/**
 * The buttons of bars and toolboxes. Most stand for a command: they show its state, and are disabled when it is. A
 * menu button opens a dropdown under itself.
 */

import { QFUtil } from '../../app/QFUtil';
import { app } from '../../core/app';
import type { CommandStatus } from '../../map/handler/StateChanges';
import { elementIdOf, type WidgetJSON } from '../../protocol/dialogs/widgets';
import { OnStateChange } from '../jsdialog/builder/enabledState';
import type { JSDialogBuilder } from '../jsdialog/builder/JSDialogBuilder';
import type { JSDialogCallback } from '../jsdialog/builder/widgetTypes';
import { IsDialogButton, IsDropdownButton, IsToggleButton } from '../jsdialog/buttons/buttonKinds';
import type { DropdownEntry } from '../jsdialog/dropdown/DropdownEntry';
import { OpenDropdown } from '../jsdialog/dropdown/dropdowns';
import { CloseAllDropdowns } from '../jsdialog/dropdown/openDropdowns';
import { AddAriaDescription } from '../jsdialog/focus/names';
import { part } from '../jsdialog/layout/frames';
import { hasHtmlPopup } from '../menus/htmlPopups';
import { MenuDefinitions } from '../menus/MenuDefinitions';
import { Tooltip } from '../tooltips/Tooltip';
import './toolButton.css';

export interface ToolButtonJSON extends WidgetJSON {
	noLabel?: boolean;
	/** Beside the icon, in place of under it. */
	inlineLabel?: boolean;
	/**
	 * Replaces the tooltip while the button is disabled, and comes before the one for being on.
	 */
	disabledTooltip?: string;
	/** While it is on. */
	activeTooltip?: string;
	/**
	 * The look before any state arrives, and the fallback when a state doesn't say whether it is
	 * on.
	 */
	selected?: boolean;
	/** It is on while its command has this state, or the one that is named for it. */
	stateValue?: unknown;
	stateCommand?: string;
	hideWhenDisabled?: boolean;
	/** A command: the button is away while that one is enabled. */
	hideWhenEnabled?: string;
	doubleClickCommand?: string;
	doubleClickCommandArgs?: object;
	readOnlyDisabled?: boolean;
	/** The place in a grid of buttons: "row:column". */
	index?: string;
}

export interface MenuButtonJSON extends ToolButtonJSON {
	/**
	 * Used in place of the menu that the id names.
	 */
	menu?: DropdownEntry[];
	/** What the main part does: a function, an engine command, or an action of the client. */
	applyCallback?: (() => void) | string;
}

export interface ToolButton {
	container: HTMLElement;
	button: HTMLButtonElement;
	label?: HTMLElement;
	arrow?: HTMLElement;
}

/**
 * Builds the element without any click handling; callers add that to the returned parts. The order
 * matters near the end: the kind is set before the command is followed, because following updates
 * a pressed state only where one exists.
 */
export function toolButton(
	parent: HTMLElement,
	data: ToolButtonJSON,
	builder: JSDialogBuilder,
	{ hasDropdownArrow = false } = {},
): ToolButton {
	const { options } = builder;
	const isInline = options.useInLineLabelsForVyxButtons || data.inlineLabel;
	const container = builder._createIdentifiable(
		'div',
		`vyxtoolbutton ${options.cssClass} ui-content vyxspan ${isInline ? 'inline' : ''} ${data.class ?? ''}`,
		parent,
		data,
	);
	container.setAttribute('modelid', data.id || (data.command ?? '').replace(/^\.vyx:/, ''));
	const button = part('button', 'ui-content vyxbutton', container);
	button.type = 'button';
	button.id = `${container.id}-button`;
	if (data.tabIndex !== undefined) button.tabIndex = data.tabIndex;
	if (data.index) button.setAttribute('index', data.index);
	// Only an empty image string means no picture, and an icon or icon path overrules even that. A
	// missing image still counts as one, since the icon is then looked up by command.
	const hasPicture = data.image !== '' || Boolean(data.icon || data.iconpath);
	if (hasPicture) addIcon(button, data, builder);

	const text = builder._cleanText(data.text);
	const built: ToolButton = { container, button };
	const hasLabel = !options.noLabelsForVyxButtons && !data.noLabel;
	// A button without a picture shows its text even where labels are switched off, or it would be
	// blank. In the other case the text becomes the accessible name.
	if (text && (hasLabel || !hasPicture)) {
		built.label = part('span', 'ui-content vyxlabel', button);
		built.label.textContent = text;
		// Hands the length of the label to the style sheet: "Bold" gives 4.
		button.style.setProperty('--letters', String(text.length));
	} else button.ariaLabel = data.aria?.label || text || builder._cleanText(data.tooltip);
	if (hasDropdownArrow) {
		built.arrow = part('span', 'arrowbackground', container);
		built.arrow.ariaHidden = 'true';
	}
	AddAriaDescription(button, data);
	setKind(button, data, builder);
	followCommand(built, data, builder);
	builder._preventDocumentLosingFocusOnClick(container);
	Tooltip.attachEventListener(container, builder.map);
	return built;
}

function addIcon(button: HTMLElement, data: ToolButtonJSON, builder: JSDialogBuilder): void {
	const image = part('img', '', button);
	image.alt = '';
	// An explicit icon goes before an image from the engine. Without either, the name comes from
	// the command, then the menu in the id, then the id itself.
	if (!data.icon && QFUtil.hasEngineImage(data)) {
		QFUtil.showEngineImage(image, data, builder.map);
		return;
	}
	const name = data.icon
		? QFUtil.getIconNameOfIcon(data.icon)
		: QFUtil.getIconNameOfCommand(data.command ?? menuNameIn(data.id) ?? data.id ?? '');
	if (name) QFUtil.setImage(image, name, builder.map);
	else image.remove();
}

function setKind(
	button: HTMLElement,
	{ id = '', command = '', stateValue }: ToolButtonJSON,
	builder: JSDialogBuilder,
) {
	// The first match decides, so a dropdown is never marked as a toggle. A button with a state
	// value is a toggle whatever its command.
	if (IsDropdownButton(id, command)) button.ariaHasPopup = 'true';
	else if (IsDialogButton(id, command)) button.ariaHasPopup = 'dialog';
	else if (IsToggleButton(id, command, builder) || stateValue !== undefined) button.ariaPressed = 'false';
}

/** Shows what the command's state says, now and with every change. */
function followCommand(
	{ container, button }: ToolButton,
	data: ToolButtonJSON,
	builder: JSDialogBuilder,
): void {
	const { map, signal } = builder;
	const { hideWhenEnabled, disabledTooltip, activeTooltip } = data;
	// The state may come from another command than the one a click sends.
	const command = data.stateCommand ?? data.command;
	const tooltip = builder._cleanText(data.tooltip || data.text);
	let isOn = data.selected === true;

	const showTooltip = () => {
		const isDisabled = container.hasAttribute('disabled');
		// Being disabled outranks being on, and the plain tooltip is the last resort. With no text
		// at all, the attribute stays as it was.
		const shown = (isDisabled && disabledTooltip) || (isOn && activeTooltip) || tooltip;
		if (shown) container.dataset.vexatip = builder._cleanText(shown);
	};
	OnStateChange(container, (enabled) => {
		button.ariaDisabled = enabled ? null : 'true';
		if (data.hideWhenDisabled) container.classList.toggle('hidden', !enabled);
		showTooltip();
	});
	const setOn = (on: boolean) => {
		isOn = on;
		container.classList.toggle('selected', on);
		// The string "false" is truthy, so this asks whether the button is a toggle, not whether
		// it is pressed. Others have null here and stay without a pressed state.
		if (button.ariaPressed) button.ariaPressed = String(on);
		showTooltip();
	};
	setOn(isOn);
	if (data.enabled === false || (data.readOnlyDisabled && !map.isEditMode())) {
		container.setAttribute('disabled', 'true');
		button.ariaDisabled = 'true';
	}

	const { stateChangeHandler: states } = map;
	if (hideWhenEnabled) {
		const hide = ({ isEnabled }: CommandStatus) => container.classList.toggle('hidden', isEnabled);
		states.follow(hideWhenEnabled, hide, signal);
	}
	if (!command) return;
	const show = ({ value, isOn, isEnabled }: CommandStatus) => {
		// A button that was described as disabled stays so, even when its command becomes enabled.
		if (!isEnabled) container.setAttribute('disabled', 'true');
		else if (data.enabled !== false) container.removeAttribute('disabled');
		const isSelected = data.selected === true;
		// Without a state value, the command's own on or off counts. With one, the values are
		// compared: for "left", the state "left" turns the button on and "right" turns it off,
		// unless the description selects it.
		setOn(data.stateValue === undefined ? (isOn ?? isSelected) : value === data.stateValue || isSelected);
	};
	states.follow(command, show, signal);
}

/** A press, unless the button is disabled. */
function onPress(
	{ container }: ToolButton,
	press: (event: MouseEvent) => void,
	target: HTMLElement = container,
): void {
	// The disabled state is an attribute on a div, which the browser doesn't act on, so it is
	// checked at every click. Stopping the event keeps a click on the arrow from also running the
	// main action of the container around it.
	target.addEventListener('click', (event) => {
		if (container.hasAttribute('disabled')) return;
		event.stopPropagation();
		press(event);
	});
}

export function toolItem(parent: HTMLElement, data: ToolButtonJSON, builder: JSDialogBuilder): boolean {
	const built = toolButton(parent, data, builder);
	onPress(built, () => builder.callback('toolbutton', 'click', built.container, data.command, builder));
	const { doubleClickCommand, doubleClickCommandArgs } = data;
	if (doubleClickCommand) {
		// The browser sends two clicks before a double click, so the button's own command has gone
		// out twice by then.
		built.container.addEventListener('dblclick', () =>
			builder.map.sendVyxCommand(doubleClickCommand, doubleClickCommandArgs),
		);
	}
	return false;
}

/** An action of the client. */
export function customToolItem(parent: HTMLElement, data: ToolButtonJSON, builder: JSDialogBuilder): boolean {
	// Without a command, the id names the action. It is passed on in the data too, so the icon and
	// the state are looked up under the same name.
	const command = data.command ?? elementIdOf(data.id ?? '');
	const built = toolButton(parent, { ...data, command }, builder);
	onPress(built, () => app.dispatcher.dispatch(command));
	return false;
}

/** Big buttons always show their label. */
export function withLabel(build: typeof toolItem): typeof toolItem {
	return (parent, data, builder) => {
		const { noLabelsForVyxButtons } = builder.options;
		// The options belong to the builder and are shared with its other widgets, so the flag is
		// changed only while this button is built and then put back.
		builder.options.noLabelsForVyxButtons = false;
		build(parent, { ...data, class: `big ${data.class ?? ''}` }, builder);
		builder.options.noLabelsForVyxButtons = noLabelsForVyxButtons;
		return false;
	};
}

/** The name of a menu stands behind the ":" of its button's id. */
function menuNameIn(id = ''): string | undefined {
	// "FontColor:ColorPickerMenu" gives "ColorPickerMenu"; an id without a colon gives undefined.
	return id.split(':')[1];
}

/** The parts are for those who put more into the button. */
export function menuButton(parent: HTMLElement, data: MenuButtonJSON, builder: JSDialogBuilder): ToolButton {
	// Entries given in the data come first, then the defined menu of that name, then an empty
	// list. They are looked up once, when the button is built.
	const entries = data.menu ?? MenuDefinitions.get(menuNameIn(data.id) ?? '') ?? [];
	const lacksPopup = entries.some(({ type, htmlId }) => type === 'html' && !hasHtmlPopup(htmlId));
	// The host may have forbidden all that it offers.
	const isEmpty = entries.length > 0 && entries.every(({ hidden }) => hidden);
	// Disabling through the description makes it last: later states of the command can't enable
	// the button. An empty list doesn't count as forbidden, though every() is true for it.
	const described = lacksPopup || isEmpty ? { ...data, enabled: false } : data;
	const built = toolButton(parent, described, builder, { hasDropdownArrow: true });
	const { container, button, arrow } = built;
	const { applyCallback } = data;
	button.ariaHasPopup = 'menu';
	const open = () => OpenDropdown(container.id, container, entries, onMenuEvent(container, builder));
	// Without a main action, a click anywhere on the button opens the menu. Otherwise only the
	// arrow does, and the rest runs the action.
	if (!applyCallback) onPress(built, open);
	else {
		onPress(built, open, arrow);
		onPress(built, () => {
			if (typeof applyCallback === 'function') applyCallback();
			else app.dispatcher.dispatch(applyCallback);
		});
		// The arrow takes no focus.
		button.addEventListener('keydown', (event) => {
			// Alt+Down opens the menu from the keyboard. Other keys pass through untouched, so
			// Enter and Space still press the main part.
			if (!event.altKey || event.key !== 'ArrowDown' || container.hasAttribute('disabled')) return;
			event.preventDefault();
			event.stopPropagation();
			open();
		});
	}
	return built;
}

/** What the menu itself doesn't do: actions of the client, buttons in it, and entries that only their owner knows. */
function onMenuEvent(container: HTMLElement, builder: JSDialogBuilder): JSDialogCallback {
	// Returns true when the event was dealt with here by dispatching an action, and false
	// otherwise.
	return (type, event, _object, data, entry) => {
		if (type === 'toolbutton' && event === 'click') {
			app.dispatcher.dispatch(String(data));
			CloseAllDropdowns();
			return true;
		}
		if (event !== 'selected') return false;
		const { id, action } = entry as DropdownEntry;
		// An entry without an action is reported to the builder's callback by its id, in the name
		// of the button that owns the menu.
		if (!action) builder.callback('menubutton', 'select', container, id, builder);
		else {
			CloseAllDropdowns();
			app.dispatcher.dispatch(action);
		}
		return Boolean(action);
	};
}
