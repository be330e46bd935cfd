/** Widgets that look different on a phone. All others are the same as in windows. */

import { widget } from '../jsdialog/builder/widgetTable';
import { menuWidgets } from './menus';
import { mobileCombobox, mobileComboboxEntry } from './mobileCombobox';
import { panelWidgets } from './panels';

export const wizardWidgets = [
	...panelWidgets,
	...menuWidgets,
	widget('combobox', mobileCombobox, 'mobile-wizard'),
	widget('comboboxentry', mobileComboboxEntry, 'mobile-wizard'),
];
