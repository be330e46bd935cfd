/**
 * Widgets that take a new description as they stand. Whoever is in one stays there: the focus, the caret, the open
 * list and the scrolling are those of the same elements.
 */

import type { WidgetJSON } from '../../../protocol/dialogs/widgets';
import { isBorrowed } from './borrowedElements';
import type { JSDialogBuilder } from './JSDialogBuilder';
import type { WidgetElement } from './widgetTypes';

/** The builder itself shows these, for all widgets. */
const common = new Set(['enabled', 'visible']);

/** On these the layout around a widget depends. */
const placing = ['id', 'type', 'visible', 'left', 'top', 'width', 'height', 'hexpand', 'vexpand'];

/** The widget shows what is new in these members. When anything else changes, it is built anew. */
export function updateInPlace<Data extends WidgetJSON>(
	element: WidgetElement,
	data: Data,
	members: string[],
	show: (data: Data) => void,
): void {
	let known = data;
	element.update = (next) => {
		if (!isSameBut(members, known, next)) return false;
		known = next as Data;
		show(known);
		return true;
	};
}

/** What only holds other widgets hands on what is new in each, as long as they are the same ones. */
export function updateChildrenInPlace(
	element: WidgetElement,
	data: WidgetJSON,
	builder: JSDialogBuilder,
): void {
	let known = data;
	element.update = (next) => {
		const { children = [] } = next;
		const isSameChild = (child: WidgetJSON, at: number) => {
			const before = known.children![at];
			const stands = child.id && builder._findElement(element, child.id);
			return stands && !isBorrowed(stands) && placing.every((member) => before[member] === child[member]);
		};
		if (children.length !== known.children?.length || !isSameBut(['children'], known, next)) return false;
		if (!children.every(isSameChild)) return false;
		known = next;
		for (const child of children) builder._replaceWidget(element, child);
		return true;
	};
}

export function isSameBut(members: string[], before: WidgetJSON, after: WidgetJSON): boolean {
	const names = new Set([...Object.keys(before), ...Object.keys(after)]);
	return names
		.difference(common)
		.difference(new Set(members))
		.values()
		.every((name) => isSame(before[name], after[name]));
}

/** As far as it can be written. */
export function isSame(a: unknown, b: unknown): boolean {
	return a === b || JSON.stringify(a) === JSON.stringify(b);
}
