/** Which button stands for which type of tool item. */

import type { JSDialogBuilder } from '../jsdialog/builder/JSDialogBuilder';
import { widget } from '../jsdialog/builder/widgetTable';
import { colorPickerButton } from './colorButton';
import {
	customToolItem,
	type MenuButtonJSON,
	menuButton,
	type ToolButtonJSON,
	toolItem,
	withLabel,
} from './toolButton';

/** Buttons for colours have the name of their menu behind their id, and no type of their own. */
function commandItem(parent: HTMLElement, data: ToolButtonJSON, builder: JSDialogBuilder): boolean {
	const isColor = data.id?.endsWith(':ColorPickerMenu');
	return (isColor ? colorPickerButton : toolItem)(parent, data, builder);
}

export const toolWidgets = [
	widget('toolitem', commandItem),
	widget('bigtoolitem', withLabel(commandItem)),
	widget('customtoolitem', customToolItem),
	widget('bigcustomtoolitem', withLabel(customToolItem)),
	widget('colorlistbox', colorPickerButton),
	widget('menubutton', (parent: HTMLElement, data: MenuButtonJSON, builder: JSDialogBuilder) => {
		menuButton(parent, data, builder);
		return false;
	}),
];
