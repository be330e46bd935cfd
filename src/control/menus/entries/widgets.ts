/** The widgets that fill a whole menu, and those that stand in the place of one. */

import type { WidgetJSON } from '../../../protocol/dialogs/widgets';
import type { JSDialogBuilder } from '../../jsdialog/builder/JSDialogBuilder';
import { widget } from '../../jsdialog/builder/widgetTable';
import { mobileBorderSelector } from './borderSelector';
import { LineWidthCustom, LineWidthField } from './lineWidth';
import { PageMarginEntry } from './pageMarginEntry';
import { createPageSizeEntryWidget } from './pageSizeEntry';
import { createSlideLayoutEntryWidget } from './slideLayoutEntry';

/**
 * Adapts a function that returns an element to the form of the other widgets here, which put their
 * content into `parent` themselves. The result is false, as with `htmlContent`.
 */
function placed<Data extends WidgetJSON>(create: (data: Data, builder: JSDialogBuilder) => HTMLElement) {
	return (parent: HTMLElement, data: Data, builder: JSDialogBuilder): boolean => {
		parent.append(create(data, builder));
		return false;
	};
}

/**
 * The names are what the `type` of a description has to say: `widgetMenu` for margins writes
 * 'pagemarginentry', and that leads to `PageMarginEntry`. Renaming one here means renaming it in
 * the menus too.
 */
export const menuEntryWidgets = [
	widget('pagemarginentry', PageMarginEntry),
	widget('pagesizeentry', placed(createPageSizeEntryWidget)),
	widget('newslidelayoutentry', placed(createSlideLayoutEntryWidget)),
	widget('borderstyle', mobileBorderSelector),
	widget('linewidthfield', LineWidthField),
	widget('linewidthcustom', LineWidthCustom),
];
