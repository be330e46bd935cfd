/** Texts and pictures, and the plain controls: a line to write in, a short list, links, radio buttons. */

import { ownPicture } from '../../../app/icons/ownPictures';
import { _ } from '../../../core/translate';
import { elementIdOf, type WidgetJSON } from '../../../protocol/dialogs/widgets';
import { SynchronizeDisabledState, setDisabled } from '../builder/enabledState';
import type { JSDialogBuilder } from '../builder/JSDialogBuilder';
import { isTyping, settleText, showText } from '../builder/typedText';
import { updateInPlace } from '../builder/updateInPlace';
import { whenAllIsBuilt } from '../builder/whenAllIsBuilt';
import { MakeIdUnique } from '../builder/widgetIds';
import { widget } from '../builder/widgetTable';
import type { JSDialogCallback, WidgetElement } from '../builder/widgetTypes';
import { AddAriaDescription, SetupA11yLabelForLabelableElement } from '../focus/names';
import './basicWidgets.css';

/**
 * Both fields together decide whether the browser ties the text to its control and under which id
 * that control is sought.
 */
interface FixedTextJSON extends WidgetJSON {
	/** The widget that the text names. */
	labelFor?: string;
	/**
	 * Chooses the form of the id in labelledIdOf. "customwidget" also makes the text a span
	 * instead of a label.
	 */
	labelForType?: string;
}

interface EditJSON extends WidgetJSON {
	placeholder?: string;
	password?: boolean;
}

/**
 * Missing numbers count as 0 of 100.
 */
interface ProgressBarJSON extends WidgetJSON {
	value?: number;
	maxValue?: number;
	/** It shows that work is done, not how much. */
	infinite?: boolean;
}

/**
 * The text is tied to its control in two ways: by the "for" attribute where browsers support it,
 * and by a click listener for the other cases. Like the other handlers here it returns false, so
 * the builder builds no children into it.
 */
export function fixedText(parent: HTMLElement, data: FixedTextJSON, builder: JSDialogBuilder): boolean {
	// Browsers know of labels only for their own fields.
	const isLabel = data.labelFor && data.labelForType !== 'customwidget';
	const tag = isLabel ? 'label' : 'span';
	const element: WidgetElement = builder._createIdentifiable(
		tag,
		`${builder.options.cssClass} ui-text`,
		parent,
		data,
	);
	// Setting textContent removes the markup inside the element, so the access key has to be
	// stressed anew with each text. Only texts that name a widget get one.
	const show = (text?: string) => {
		element.textContent = builder._cleanText(text);
		if (data.labelFor) builder._stressAccessKey(element, builder._getAccessKeyFromText(text));
	};
	show(data.text);
	element.onSetText = show;
	updateInPlace(element, data, ['text'], ({ text }) => show(text));
	if (data.labelFor) {
		const field = labelledIdOf(data, builder);
		if (isLabel) element.setAttribute('for', field);
		// Another window may have a field of that name too, and not every field is one for the browser.
		element.addEventListener('click', (event) => {
			// The search starts from the window around the text, at the time of the click, so the
			// field may be built after its label.
			const window = element.closest('.jsdialog-window');
			const target = window && builder._findElement(window, field);
			// The browser finds the first element of the document with that id. If this is our
			// field and it can have labels, the native behaviour is enough, and a second click
			// from here would toggle a checkbox back.
			if (!target || (target === document.getElementById(field) && 'labels' in target)) return;
			// Keeps the browser from activating the field of the same id in another window.
			event.preventDefault();
			target.click();
			target.focus();
		});
	}
	if (data.allyRole) element.role = data.allyRole;
	if (data.ariaLive) element.ariaLive = data.ariaLive;
	if (data.tooltip) element.title = data.tooltip;
	if (data.hidden) element.classList.add('hidden');
	return false;
}

function edit(
	parent: HTMLElement,
	data: EditJSON,
	builder: JSDialogBuilder,
	callback: JSDialogCallback = builder.callback,
): boolean {
	const { element, control } = createField('input', 'ui-edit', parent, data, builder);
	control.type = data.password ? 'password' : 'text';
	showText(control, data.text ?? '');
	control.placeholder = data.placeholder ?? '';
	control.autocomplete = 'off';
	control.dir = 'auto';
	element.onSetText = (text) => showText(control, text);
	// An update leaves the field alone while someone types in it. The direct order through
	// onSetText has no such condition.
	updateInPlace(element, data, ['text'], ({ text }) => {
		if (!isTyping(control)) showText(control, text ?? '');
	});
	// Browsers fire "change" when the entry is committed, not with every key, so the callback gets
	// the finished value once.
	control.addEventListener('change', () => {
		settleText(control);
		callback('edit', 'change', data, control.value, builder);
	});
	return false;
}

/**
 * Each option's value is its position, and selections are exchanged as positions too.
 */
function listbox(parent: HTMLElement, data: WidgetJSON, builder: JSDialogBuilder): boolean {
	const { element, control } = createField('select', 'ui-listbox', parent, data, builder);
	const show = ({ entries = [], selectedEntries }: WidgetJSON) => {
		// Replacing the options also drops the selection. Without selectedEntries the browser's
		// own choice stays, which is the first option in a drop-down.
		control.replaceChildren(...entries.map((entry, at) => new Option(String(entry), String(at))));
		// None is, when what is selected in the document differs.
		if (selectedEntries) control.selectedIndex = Number(selectedEntries[0] ?? -1);
	};
	show(data);
	updateInPlace(element, data, ['entries', 'selectedEntries', 'selectedCount'], show);
	// Setting selectedIndex from a script fires no "change", so a selection made this way isn't
	// reported back.
	element.onSelect = (position) => {
		control.selectedIndex = position;
	};
	// Position and text go out together, under the type "combobox": choosing the third entry,
	// "Green", reports "2;Green".
	control.addEventListener('change', () => {
		const { selectedIndex, selectedOptions } = control;
		builder.callback('combobox', 'selected', data, `${selectedIndex};${selectedOptions[0]?.text}`, builder);
	});
	return false;
}

function radioButton(parent: HTMLElement, data: WidgetJSON, builder: JSDialogBuilder): boolean {
	const { element, control } = createField('input', 'ui-radiobutton radiobutton', parent, data, builder);
	control.type = 'radio';
	// The group is recognised by the other buttons in it, which may not be on the page while this
	// one is built.
	whenAllIsBuilt(() => {
		const group = groupOf(control);
		group.id ||= MakeIdUnique('radio-group');
		// Browsers let one button per name be checked. With the window's id in it, group "orient"
		// of window 7 becomes "orient-7" and doesn't disturb the same group in window 8.
		control.name = `${group.id}-${builder.windowId}`;
	});
	const show = ({ checked }: WidgetJSON) => {
		control.checked = checked === true;
	};
	show(data);
	updateInPlace(element, data, ['checked'], show);
	const label = document.createElement('label');
	label.htmlFor = control.id;
	label.textContent = builder._cleanText(data.text);
	control.after(label);
	control.addEventListener('change', () => {
		// Only the newly checked button reports. The one that loses its mark gets no event from
		// the browser.
		if (control.checked) builder.callback('radiobutton', 'change', data, true, builder);
	});
	return false;
}

/** What is around the button and others. It may have a row to itself, with a field. */
function groupOf(button: HTMLElement): Element {
	const named = button.closest('[role="radiogroup"], fieldset');
	if (named) return named;
	const alone = button.parentElement!;
	// Climbs to the nearest element with at least two radio buttons. The window itself is still
	// examined, but nothing beyond it, so buttons of other windows don't count. A lone button
	// falls back to its parent.
	for (let around: Element | null = alone; around?.parentElement; around = around.parentElement) {
		if (around.querySelectorAll('[type="radio"]').length > 1) return around;
		if (around.matches('.jsdialog-window')) break;
	}
	return alone;
}

function linkButton(parent: HTMLElement, data: WidgetJSON, builder: JSDialogBuilder): boolean {
	const element = builder._createIdentifiable('button', `${builder.options.cssClass} ui-link`, parent, data);
	element.type = 'button';
	element.textContent = builder._cleanText(data.text);
	// Only an explicit false disables; a missing value means enabled. The button is itself the
	// outer element, so no inner control has to follow it.
	setDisabled(element, data.enabled === false);
	element.addEventListener('click', () => builder.callback('linkbutton', 'click', data, undefined, builder));
	return false;
}

function image(parent: HTMLElement, data: WidgetJSON, builder: JSDialogBuilder): boolean {
	const element = builder._createIdentifiable('img', `${builder.options.cssClass} ui-image`, parent, data);
	const address = ownPicture(data.image);
	if (address) element.src = address;
	element.alt = builder._cleanText(data.text);
	// Said to have none, and not forgotten.
	if (data.text === '') element.classList.add('ui-decorative-image');
	return false;
}

function spinnerImage(parent: HTMLElement, data: WidgetJSON, builder: JSDialogBuilder): boolean {
	const element = builder._createIdentifiable('div', `${builder.options.cssClass} ui-spinner`, parent, data);
	element.role = 'img';
	element.ariaLabel = _('Busy');
	return false;
}

/** The slide show calls it too, with no more of a builder than the classes. */
export function progressbar(
	parent: HTMLElement,
	data: ProgressBarJSON,
	builder: { options: { cssClass: string } },
): boolean {
	// Made by hand, because the builder passed in may have nothing but its options.
	const element: WidgetElement & HTMLProgressElement = document.createElement('progress');
	element.className = `${builder.options.cssClass} ui-progressbar`;
	element.id = elementIdOf(data.id ?? '');
	element.max = data.maxValue ?? 100;
	const show = ({ infinite, value = 0 }: ProgressBarJSON) => {
		// A progress element without a value is shown by browsers as indeterminate, so an infinite
		// one must not get any, not even 0.
		if (!infinite) element.value = value;
	};
	show(data);
	updateInPlace(element, data, ['value'], show);
	element.ariaLabel = data.aria?.label ?? _('Progress');
	parent.append(element);
	return false;
}

/** The control to which a label belongs. */
function labelledIdOf({ labelFor = '', labelForType }: FixedTextJSON, { options }: JSDialogBuilder): string {
	// These two carry the widget's id on the control itself; the others have it on the outer
	// element and need the "-input" form. A combobox adds its suffix: "font" with suffix "a" gives
	// "font-input-a".
	if (labelForType === 'multilineedit' || labelForType === 'customwidget') return elementIdOf(labelFor);
	return inputIdOf(labelFor, labelForType === 'combobox' ? `-${options.suffix ?? ''}` : '');
}

/**
 * Labels and createField both derive the id here, so a label finds its control only while the two
 * agree.
 */
export function inputIdOf(widgetId: string, ending = ''): string {
	return `${elementIdOf(widgetId)}-input${ending}`;
}

/** A control in an element of its own, which has the widget's id and says whether it is enabled. */
export function createField<Tag extends 'input' | 'select' | 'textarea'>(
	tag: Tag,
	classes: string,
	parent: HTMLElement,
	data: WidgetJSON,
	builder: JSDialogBuilder,
): { element: WidgetElement; control: HTMLElementTagNameMap[Tag] } {
	const { cssClass } = builder.options;
	// The first class names the parts: "ui-radiobutton radiobutton" gives
	// "ui-radiobutton-container" and "ui-radiobutton-input".
	const [first] = classes.split(' ');
	const element = builder._createIdentifiable(
		'div',
		`${cssClass} ${first}-container ${classes}`,
		parent,
		data,
	);
	const control = document.createElement(tag);
	control.className = `${cssClass} ${first}-input`;
	control.id = inputIdOf(data.id ?? '');
	element.append(control);
	// The observer behind SynchronizeDisabledState reports only later changes, so the initial
	// state has to be set on both parts here.
	if (data.enabled === false) for (const part of [element, control]) setDisabled(part, true);
	SynchronizeDisabledState(element, [control]);
	SetupA11yLabelForLabelableElement(parent, control, data, builder);
	AddAriaDescription(control, data);
	return { element, control };
}

export const basicWidgets = [
	widget('fixedtext', fixedText),
	widget('edit', edit),
	widget('listbox', listbox),
	widget('radiobutton', radioButton),
	widget('linkbutton', linkButton),
	widget('image', image),
	widget('spinnerimg', spinnerImage),
	widget('progressbar', progressbar),
];
