/**
 * Fields for numbers: with a unit, buttons and keys that step, and room for nothing but a number. The engine has
 * three types of them, which differ in what they are given and in what they report.
 */

import { app } from '../../../core/app';
import { _ } from '../../../core/translate';
import type { WidgetJSON } from '../../../protocol/dialogs/widgets';
import { fixedText, inputIdOf } from '../basic/basicWidgets';
import { SynchronizeDisabledState, setDisabled } from '../builder/enabledState';
import type { JSDialogBuilder } from '../builder/JSDialogBuilder';
import { isTyping, settleText } from '../builder/typedText';
import { updateInPlace } from '../builder/updateInPlace';
import { widget } from '../builder/widgetTable';
import type { JSDialogCallback } from '../builder/widgetTypes';
import { AddAriaDescription, SetupA11yLabelForLabelableElement } from '../focus/names';
import {
	_convertSpinFieldValue,
	_formatSpinFieldValue,
	_setSpinFieldValue,
	addStep,
	beginsLength,
	decimalSign,
	fitsIntoNumber,
} from './numbers';
import './fieldWithButtons.css';
import './spinField.css';

/** All numbers with "." and "-". */
interface SpinFieldJSON extends WidgetJSON {
	value?: number | string;
	/** As the engine calls it; ":" means none. Without one it is sought in the text, or the value. */
	unit?: string;
	min?: number | string;
	max?: number | string;
	step?: number | string;
	digits?: number;
	/** A text beside the field. */
	label?: string;
	readOnly?: boolean;
	/** In letters. */
	widthChars?: number;
	halign?: string;
}

export interface SpinFieldElement extends HTMLElement {
	/** As people see it. */
	_unit: string;
	_min?: number;
	_max?: number;
	_step: number;
	_digits?: number;
}

interface SpinField {
	container: SpinFieldElement;
	spinfield: HTMLInputElement;
}

/** How far a wheel turns for a step, in pixels. Wheels with notches turn farther at once, touch pads bit by bit. */
const WHEEL_STEP = 50;

/** With a callback of its own the field doesn't report that it is left. */
export function baseSpinField(
	parent: HTMLElement,
	data: SpinFieldJSON,
	builder: JSDialogBuilder,
	callback?: JSDialogCallback,
): SpinField {
	const { cssClass } = builder.options;
	const container = Object.assign(
		builder._createIdentifiable('div', `${cssClass} spinfieldcontainer`, parent, data),
		{
			_unit: '',
			_min: numberOf(data.min),
			_max: numberOf(data.max),
			_step: numberOf(data.step) ?? 1,
			_digits: data.digits,
		},
	);
	const spinfield = createInput(container, data, builder);
	if (data.label) {
		const label = { type: 'fixedtext', text: data.label, labelFor: data.id };
		fixedText(parent, label, builder);
	} else SetupA11yLabelForLabelableElement(parent, spinfield, data, builder);
	AddAriaDescription(spinfield, data);

	const step = (direction: 1 | -1) => {
		if (!isDisabled(container) && !spinfield.readOnly) _spinFieldStep(container, spinfield, direction);
	};
	const buttons = [
		createStepButton('up', _('Increment value'), cssClass, () => step(1)),
		createStepButton('down', _('Decrement value'), cssClass, () => step(-1)),
	];
	const column = document.createElement('div');
	column.className = `${cssClass} spinfieldbuttons`;
	column.append(...buttons);
	container.append(column);
	const parts = [spinfield, ...buttons];
	if (data.enabled === false) for (const part of [container, ...parts]) setDisabled(part, true);
	SynchronizeDisabledState(container, parts);

	spinfield.addEventListener('beforeinput', (event) => refuseOtherLetters(event, container._unit));
	spinfield.addEventListener('keydown', (event) => onKey(event, container, spinfield, step));
	stepByWheel(container, spinfield, step);
	if (!callback) {
		spinfield.addEventListener('blur', () => {
			if (isDisabled(container)) return;
			builder.callback('spinfield', 'focus_out', container, spinfield.value, builder);
		});
	}
	return { container, spinfield };
}

export function spinfieldControl(
	parent: HTMLElement,
	data: SpinFieldJSON,
	builder: JSDialogBuilder,
	callback?: JSDialogCallback,
): boolean {
	const { container, spinfield } = baseSpinField(parent, data, builder, callback);
	followValue(container, spinfield, data, builder, ({ text, children }) =>
		(text ?? children?.[0]?.text ?? '').replace(/[^\d.-]/g, ''),
	);
	reportChanges(container, spinfield, ['change'], builder, callback);
	return false;
}

export function metricfieldControl(
	parent: HTMLElement,
	data: SpinFieldJSON,
	builder: JSDialogBuilder,
	callback?: JSDialogCallback,
): boolean {
	const { container, spinfield } = baseSpinField(parent, data, builder, callback);
	if (Number(data.widthChars) > 0) container.style.width = `${data.widthChars}ch`;
	if (data.halign) container.style.justifySelf = data.halign;
	followValue(container, spinfield, data, builder, ({ value }) => numberOf(value) ?? '');
	reportChanges(container, spinfield, callback ? ['change'] : ['change', 'value'], builder, callback);
	return false;
}

/** Its unit may stand in its text only: "12 pt", "50%". */
export const formattedfieldControl = metricfieldControl;

/** What the engine says of the number, also later, unless somebody is writing another one. */
function followValue(
	container: SpinFieldElement,
	field: HTMLInputElement,
	data: SpinFieldJSON,
	builder: JSDialogBuilder,
	numberIn: (data: SpinFieldJSON) => number | string,
): void {
	const show = (described: SpinFieldJSON) => {
		if (isTyping(field)) return;
		container._unit = unitOf(described, builder);
		if (container._unit) container.dataset.unit = container._unit;
		_setSpinFieldValue(field, _formatSpinFieldValue(numberIn(described), container._unit));
	};
	show(data);
	updateInPlace(container, data, ['text', 'value', 'unit', 'children'], show);
}

function createInput(container: SpinFieldElement, data: SpinFieldJSON, builder: JSDialogBuilder) {
	const input = document.createElement('input');
	input.className = `${builder.options.cssClass} spinfield`;
	input.id = inputIdOf(data.id ?? '');
	input.type = 'text';
	input.inputMode = 'decimal';
	input.role = 'spinbutton';
	input.spellcheck = false;
	input.autocomplete = 'off';
	input.tabIndex = 0;
	input.dir = document.documentElement.dir;
	input.readOnly = data.readOnly === true;
	input.classList.toggle('hidden', data.hidden === true);
	if (container._min !== undefined) input.ariaValueMin = String(container._min);
	if (container._max !== undefined) input.ariaValueMax = String(container._max);
	container.append(input);
	return input;
}

function createStepButton(direction: string, name: string, cssClass: string, step: () => void) {
	const button = document.createElement('button');
	button.type = 'button';
	button.className = `${cssClass} spinfieldbutton-${direction}`;
	button.tabIndex = -1;
	button.ariaLabel = name;
	// The focus stays where it is.
	button.addEventListener('mousedown', (event) => event.preventDefault());
	button.addEventListener('click', step);
	return button;
}

function unitOf({ type, unit, text, value }: SpinFieldJSON, builder: JSDialogBuilder): string {
	if (unit === ':') return '';
	const shown = text || String(value ?? '');
	const words = type === 'formattedfield' ? shown.split(' ') : [];
	return builder._unitToVisibleString(
		unit || (words.length === 2 ? words[1] : shown.replace(/[\d.-]/g, '').trim()),
	);
}

function numberOf(value: unknown): number | undefined {
	const number = Number.parseFloat(String(value));
	return Number.isNaN(number) ? undefined : number;
}

const isDisabled = (container: HTMLElement) => container.hasAttribute('disabled');

// --- What people do

/** Only numbers can be typed, and behind them units of length. What is pasted is reported as far as it is one. */
function refuseOtherLetters(event: InputEvent, unit: string): void {
	const { value, selectionStart, selectionEnd } = event.target as HTMLInputElement;
	if (event.inputType !== 'insertText' || !event.data) return;
	const [before, after] = [value.slice(0, selectionStart!), value.slice(selectionEnd!)];
	if (/[^\d.,]/.test(event.data) && beginsLength(before + event.data + after, unit)) return;
	const rest = before + after;
	// Some keyboards have only one of the two, whatever the language.
	const typed = /^[.,]$/.test(event.data) ? decimalSign() : event.data;
	const fits = fitsIntoNumber(typed, rest);
	if (fits && typed === event.data) return;
	event.preventDefault();
	if (fits) document.execCommand('insertText', false, typed);
}

function onKey(
	event: KeyboardEvent,
	container: SpinFieldElement,
	field: HTMLInputElement,
	step: (direction: 1 | -1) => void,
): void {
	const { key } = event;
	if (key === 'ArrowUp' || key === 'ArrowDown') step(key === 'ArrowUp' ? 1 : -1);
	else if ((key === 'Home' || key === 'End') && app.map.keyboard._isCtrlKey(event)) {
		const bound = key === 'Home' ? container._min : container._max;
		if (bound === undefined || field.readOnly) return;
		setByHand(field, _formatSpinFieldValue(bound, container._unit), bound);
	} else return;
	event.preventDefault();
	event.stopPropagation();
}

/** While the field has the focus; otherwise the wheel scrolls the window. */
function stepByWheel(
	container: HTMLElement,
	field: HTMLInputElement,
	step: (direction: 1 | -1) => void,
): void {
	let turned = 0;
	const onWheel = (event: WheelEvent) => {
		event.preventDefault();
		turned += event.deltaMode === WheelEvent.DOM_DELTA_PIXEL ? event.deltaY : event.deltaY * WHEEL_STEP;
		if (Math.abs(turned) < WHEEL_STEP) return;
		step(turned < 0 ? 1 : -1);
		turned = 0;
	};
	// Listening slows down scrolling, so it lasts no longer than the focus.
	field.addEventListener('focus', () => container.addEventListener('wheel', onWheel, { passive: false }));
	field.addEventListener('blur', () => container.removeEventListener('wheel', onWheel));
}

/** From what the field says now, within its bounds. */
function _spinFieldStep(container: SpinFieldElement, field: HTMLInputElement, direction: 1 | -1): void {
	const { _unit, _digits, _step } = container;
	const current = numberOf(_convertSpinFieldValue(field.value, _unit)) ?? 0;
	const next = limit(container, addStep(current, direction * (_step || 1)));
	const shown = _digits === undefined ? next : next.toFixed(_digits);
	setByHand(field, _formatSpinFieldValue(shown, _unit), next);
}

function setByHand(field: HTMLInputElement, shown: string, value: number): void {
	_setSpinFieldValue(field, shown, value);
	field.dispatchEvent(new Event('change', { bubbles: true }));
}

function limit({ _min = -Infinity, _max = Infinity }: SpinFieldElement, value: number): number {
	return Math.max(_min, Math.min(_max, value));
}

/** What the engine is told. The field goes on showing what was typed, until the engine answers. */
function _clampSpinFieldValue(container: SpinFieldElement, field: HTMLInputElement): string {
	const text = _convertSpinFieldValue(field.value, container._unit);
	const number = numberOf(text);
	return number === undefined ? text : String(limit(container, number));
}

function reportChanges(
	container: SpinFieldElement,
	field: HTMLInputElement,
	events: string[],
	builder: JSDialogBuilder,
	callback: JSDialogCallback = builder.callback,
): void {
	field.addEventListener('change', () => {
		settleText(field);
		if (isDisabled(container)) return;
		const value = _clampSpinFieldValue(container, field);
		for (const event of events) callback('spinfield', event, container, value, builder);
	});
}

export const spinFieldWidgets = [
	widget('spinfield', spinfieldControl),
	widget('metricfield', metricfieldControl),
	widget('formattedfield', formattedfieldControl),
];
