/** Short forms for what stands in a tab's page. */

import { _VYX, type LabelComponent } from '../../app/commandTexts/commandLabel';
import type { KeyTip, WidgetJSON } from '../../protocol/dialogs/widgets';
import type { OverflowGroupJSON } from './overflowGroup';

/** A command of the engine, called as its menus call it. `more` makes it big, or gives it a menu. */
export function tool(
	id: string,
	command: string,
	component: LabelComponent | undefined,
	accessibility: KeyTip,
	more: Partial<WidgetJSON> = {},
): WidgetJSON {
	return { id, type: 'toolitem', command, text: _VYX(command, component), accessibility, ...more };
}

/** Small buttons side by side. */
export function toolbox(...children: WidgetJSON[]): WidgetJSON {
	return { type: 'toolbox', children };
}

/** Two or three of them, one under the other. */
export function rows(...children: WidgetJSON[]): WidgetJSON {
	return { type: 'container', vertical: true, children };
}

/** Folds into a button where the ribbon is too narrow. */
export function group(
	id: string,
	name: string,
	accessibility: KeyTip,
	children: WidgetJSON[],
	more: Partial<OverflowGroupJSON> = {},
): OverflowGroupJSON {
	return { id, type: 'overflowgroup', name, accessibility, children, ...more };
}

/** The line behind what the name says. */
export function separator(name: string): WidgetJSON {
	return { id: `${name}-break`, type: 'separator', orientation: 'vertical' };
}
