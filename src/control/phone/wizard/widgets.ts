/** Widgets that look different on a phone. All others are the same as in windows. */

import type { WidgetJSON } from '../../../protocol/dialogs/widgets';
import type { JSDialogBuilder } from '../../jsdialog/builder/JSDialogBuilder';
import { widget } from '../../jsdialog/builder/widgetTable';
import { createForm } from '../../jsdialog/host/windowElements';
import { menuWidgets } from './menus';
import { mobileCombobox, mobileComboboxEntry } from './mobileCombobox';
import { panelWidgets } from './panels';

/** All of a window. By its id whoever has opened the window finds what was typed. */
function wizardPage(parent: HTMLElement, data: WidgetJSON, builder: JSDialogBuilder): boolean {
	const element = builder._createIdentifiable('div', '', parent, data);
	const form = createForm(data);
	element.append(form);
	builder.build(form, [{ ...data, type: 'container', id: `${data.id}-content`, vertical: true }]);
	return false;
}

export const wizardWidgets = [
	widget('wizardpage', wizardPage, 'mobile-wizard'),
	...panelWidgets,
	...menuWidgets,
	widget('combobox', mobileCombobox, 'mobile-wizard'),
	widget('comboboxentry', mobileComboboxEntry, 'mobile-wizard'),
];
