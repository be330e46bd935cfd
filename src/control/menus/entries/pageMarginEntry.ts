/** The menu of page margins: each choice with its four lengths, and the way to the dialog for others. */

import { lengthFormat } from '../../../app/interface/lengths';
import { QFUtil } from '../../../app/QFUtil';
import { app } from '../../../core/app';
import { _ } from '../../../core/translate';
import type { WidgetJSON } from '../../../protocol/dialogs/widgets';
import type { JSDialogBuilder } from '../../jsdialog/builder/JSDialogBuilder';
import { CloseDropdown } from '../../jsdialog/dropdown/openDropdowns';
import { part } from '../../jsdialog/layout/frames';
import { closeMenu, horizontalSeparator } from './menuParts';
import {
	currentPageMarginId,
	type MarginOption,
	tavloPageMarginCommand,
	textPageMarginCommands,
} from './pageMargins';
import './entries.css';

/**
 * The keys are the ids of the choices. They become the ids of the elements and are compared with
 * the id of the current margins.
 */
export interface PageMarginJSON extends WidgetJSON {
	options: Record<string, MarginOption>;
}

export function PageMarginEntry(
	parent: HTMLElement,
	data: PageMarginJSON,
	builder: JSDialogBuilder,
): boolean {
	// An empty id, for margins that fit no choice, leaves every choice unmarked.
	const current = currentPageMarginId();
	const format = lengthFormat();
	for (const [id, { title, icon, details }] of Object.entries(data.options)) {
		const item = addItem(parent, data, builder, () => applyMargins(details));
		item.id = id;
		item.classList.toggle('selected', id === current);
		// The keys take "selected" along with the focus; this stays.
		item.classList.toggle('checked', id === current);
		item.ariaSelected = String(id === current);
		const image = part('img', 'margin-icon', item);
		image.alt = '';
		QFUtil.setImage(image, QFUtil.getIconNameOfCommand(icon), builder.map);
		const text = part('div', 'margin-text-content', item);
		part('div', 'margin-title', text).textContent = title;
		const values = part('div', 'margin-values', text);
		// The lengths stand in two columns, top above left and bottom above right, so the list
		// below is grouped by column and not by row.
		const { Top, Left, Bottom, Right } = details;
		for (const column of [
			[_('Top: {top}').replace('{top}', format(Top)), _('Left: {left}').replace('{left}', format(Left))],
			[
				_('Bottom: {bottom}').replace('{bottom}', format(Bottom)),
				_('Right: {right}').replace('{right}', format(Right)),
			],
		]) {
			const element = part('div', 'margin-col', values);
			for (const line of column) part('div', '', element).textContent = line;
		}
	}
	horizontalSeparator(parent);
	// Spreadsheets have a dialog of their own for the format of pages; the other types of document
	// get the one for page settings.
	const isSheet = builder.map.getDocType() === 'spreadsheet';
	const link = addItem(parent, data, builder, () =>
		builder.map.sendVyxCommand(isSheet ? '.vyx:PageFormatDialog' : '.vyx:PageSettingDialog'),
	);
	link.id = 'customMarginsLink';
	link.classList.add('custom-margins-link');
	link.ariaHasPopup = 'dialog';
	link.textContent = _('Custom Margins…');
	return false;
}

/**
 * Shared by the margin choices and the link to the dialog. What differs is the choose function,
 * which runs on a click before the menu is closed.
 */
function addItem(
	parent: HTMLElement,
	data: WidgetJSON,
	builder: JSDialogBuilder,
	choose: () => void,
): HTMLElement {
	const item = part('div', 'margin-item', parent);
	item.role = 'option';
	item.ariaSelected = 'false';
	item.tabIndex = -1;
	// The class follows the focus, so leaving an item removes it even from the current choice. The
	// mark that must last is "checked", which PageMarginEntry sets.
	item.addEventListener('focus', () => item.classList.add('selected'));
	item.addEventListener('blur', () => item.classList.remove('selected'));
	item.addEventListener('click', () => {
		choose();
		closeMenu(data, builder);
	});
	// Other keys pass through untouched, so handlers further up can still use them. Enter and the
	// space bar go through click and so take the same path as the mouse, while Tab only closes the
	// menu, which is found by the widget's id.
	item.addEventListener('keydown', (event) => {
		if (event.key !== 'Enter' && event.key !== ' ' && event.key !== 'Tab') return;
		event.preventDefault();
		event.stopPropagation();
		if (event.key === 'Tab') CloseDropdown(data.id!);
		else item.click();
	});
	return item;
}

/**
 * A spreadsheet takes all four margins in one command, a text needs two: one for left and right,
 * one for top and bottom. In other types of document nothing is sent. The lengths come in inches
 * and are converted on the way: the normal 0.79 becomes 2007 hundredths of a millimetre.
 */
function applyMargins(margins: MarginOption['details']): void {
	const type = app.map.getDocType();
	if (type === 'spreadsheet') app.map.sendVyxCommand(tavloPageMarginCommand(margins));
	else if (type === 'text') {
		for (const command of textPageMarginCommands(margins)) app.map.sendVyxCommand(command);
	}
}
