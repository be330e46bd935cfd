/** What the widgets that fill a whole menu have in common. */

import type { WidgetJSON } from '../../../protocol/dialogs/widgets';
import type { JSDialogBuilder } from '../../jsdialog/builder/JSDialogBuilder';
import { part } from '../../jsdialog/layout/frames';

/** The menu has the id of the widget in it. */
export function closeMenu({ id }: WidgetJSON, builder: JSDialogBuilder): void {
	builder.callback('dialog', 'close', { id }, null, builder);
}

export function horizontalSeparator(parent: HTMLElement, moreClasses = ''): void {
	part('div', `jsdialog ui-separator horizontal ${moreClasses}`, parent).role = 'none';
}
