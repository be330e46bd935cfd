/** Widgets that only the ribbon has, or that look different in it. */

import { exportAsFormats } from '../../app/exportFormats';
import { app } from '../../core/app';
import type { JSDialogBuilder } from '../jsdialog/builder/JSDialogBuilder';
import { widget } from '../jsdialog/builder/widgetTable';
import { type MenuButtonJSON, menuButton } from '../toolButtons/toolButton';

/** As big as the others that have their label below. */
function ribbonMenuButton(parent: HTMLElement, data: MenuButtonJSON, builder: JSDialogBuilder): boolean {
	const isSmall = builder.options.noLabelsForVyxButtons || data.noLabel || data.inlineLabel;
	menuButton(parent, isSmall ? data : { ...data, class: `big ${data.class ?? ''}` }, builder);
	return false;
}

/** Its menu has the formats of the document's type. Each runs the button's command with the format behind it. */
function exportMenuButton(parent: HTMLElement, data: MenuButtonJSON, builder: JSDialogBuilder): boolean {
	const menu = app.exportFormats
		.filter(({ format }) => data.command !== 'exportas' || exportAsFormats.includes(format))
		.map(({ format, label }) => {
			const action = `${data.command}-${format}`;
			return { text: label, action, isEnabled: () => app.map.stateChangeHandler.statusOf(action).isEnabled };
		});
	return ribbonMenuButton(parent, { ...data, menu }, builder);
}

export const ribbonWidgets = [
	widget('menubutton', ribbonMenuButton, 'notebookbar'),
	widget('exportmenubutton', exportMenuButton),
];
