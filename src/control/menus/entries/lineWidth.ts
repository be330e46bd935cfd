/** The width of a shape's line: a field for it, and a menu entry for the last width that was typed into one. */

import { app } from '../../../core/app';
import { _ } from '../../../core/translate';
import type { WidgetJSON } from '../../../protocol/dialogs/widgets';
import { setDisabled } from '../../jsdialog/builder/enabledState';
import type { JSDialogBuilder } from '../../jsdialog/builder/JSDialogBuilder';
import { CloseAllDropdowns } from '../../jsdialog/dropdown/openDropdowns';
import { followCommandState } from '../../jsdialog/fields/followCommandState';
import { _formatSpinFieldValue, _setSpinFieldValue } from '../../jsdialog/fields/numbers';
import { type SpinFieldElement, spinfieldControl } from '../../jsdialog/fields/spinField';
import { part } from '../../jsdialog/layout/frames';
import { horizontalSeparator } from './menuParts';
import './entries.css';

const COMMAND = '.vyx:LineWidth';
const LAST_WIDTH = 'lastCustomLineWidth';
/** The engine counts in hundredths of a millimetre. */
const HUNDREDTHS_PER_POINT = 2540 / 72;

/**
 * Builds a spin field that starts with the width the engine last told, or empty when none is
 * known. Input goes through send to the engine, and later states of the command come back into the
 * field.
 */
export function LineWidthField(parent: HTMLElement, data: WidgetJSON, builder: JSDialogBuilder): boolean {
	const current = widthIn(builder.map.stateChangeHandler.getItemValue(COMMAND));
	const text = current === undefined ? '' : `${current.toFixed(1)} pt`;
	// Replaced below. The spin field needs its callback before the container exists that
	// followCommandState needs, so the callback reaches the real function through this variable.
	let noteSent = (_hundredths: number) => {};
	spinfieldControl(parent, { ...data, text }, builder, (_type, _event, _object, value) => {
		const points = Number.parseFloat(String(value));
		// Written as a negation so that NaN, from text without a number, is refused together with
		// negative widths.
		if (!(points >= 0)) return false;
		// Zero is sent but not remembered, since LineWidthCustom takes 0 to mean that there is no
		// last width.
		if (points > 0) window.prefs.set(LAST_WIDTH, points);
		noteSent(send(points));
		return true;
	});
	const container = builder._findElement(parent, data.id ?? '') as SpinFieldElement | undefined;
	const field = container?.querySelector('input');
	if (!container || !field) return false;
	noteSent = followCommandState(builder, container, COMMAND, (state) => {
		const points = widthIn(state);
		// A state without a number, such as "disabled", leaves the field as it is.
		if (points === undefined) return;
		_setSpinFieldValue(field, _formatSpinFieldValue(points.toFixed(1), container._unit), points);
	});
	return false;
}

/** Points, to one decimal. */
function widthIn(state: unknown): number | undefined {
	// "35" gives 35 / 35.28 = 0.99, so 1.0 point, and "79" gives 2.2. Text that isn't a number
	// becomes NaN, fails the comparison and ends as undefined.
	const hundredths = Number.parseInt(String(state), 10);
	return hundredths >= 0 ? Math.round((hundredths / HUNDREDTHS_PER_POINT) * 10) / 10 : undefined;
}

/**
 * Returns the rounded number that was really sent, for noteSent: 1.5 points are 52.9, so 53.
 */
function send(points: number): number {
	const hundredths = Math.round(points * HUNDREDTHS_PER_POINT);
	app.map.sendVyxCommand(`${COMMAND}?LineWidth:long=${hundredths}`);
	return hundredths;
}

/**
 * The stored width is read once, when the entry is built; a width typed later shows only in an
 * entry that is built after it.
 */
export function LineWidthCustom(parent: HTMLElement, data: WidgetJSON, builder: JSDialogBuilder): boolean {
	horizontalSeparator(parent, 'ui-linewidth-section-separator');
	const classes = `${builder.options.cssClass} ui-combobox-entry ui-linewidth-lastcustom`;
	const entry = builder._createIdentifiable('div', classes, parent, { ...data, id: `${data.id}-lastcustom` });
	entry.role = 'option';
	entry.tabIndex = -1;
	entry.ariaSelected = 'false';
	const name = _('Last Custom Value');
	const label = part('span', '', entry);
	const points = window.prefs.getNumber(LAST_WIDTH);
	if (points > 0) {
		label.textContent = _formatSpinFieldValue(points.toFixed(1), 'pt');
		entry.ariaLabel = `${name}: ${label.textContent}`;
		// The preview is 2.4 pixels high per point, kept between 1 and 20: 1.5 points give 4
		// pixels, 0.2 would round to 0 but gives 1, and 10 gives 20.
		const height = Math.min(20, Math.max(1, Math.round(points * 2.4)));
		entry.style.setProperty('--ui-linewidth-preview-height', `${height}px`);
	} else {
		label.textContent = name;
		entry.classList.add('disabled');
		setDisabled(entry, true);
	}

	const choose = () => {
		// The listeners are added to the disabled entry too, so this check is what keeps it from
		// sending a width.
		if (!(points > 0)) return;
		send(points);
		CloseAllDropdowns();
	};
	entry.addEventListener('click', choose);
	// Tab closes the menus without choosing; Enter and the space bar do the same as a click.
	entry.addEventListener('keydown', (event) => {
		if (!['Enter', ' ', 'Tab'].includes(event.key)) return;
		event.preventDefault();
		event.stopPropagation();
		if (event.key === 'Tab') CloseAllDropdowns();
		else choose();
	});
	return false;
}
