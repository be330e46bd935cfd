/**
 * Which handler builds which type of widget. Each folder lists its own in its `widgets.ts`, and `src/main.ts` hands
 * in those that the page begins with; the others come with the first window that needs them.
 */

import type { WidgetJSON } from '../../../protocol/dialogs/widgets';
import type { WidgetHandler } from './widgetTypes';

/** Some widgets look different in the phone's wizard, or in the ribbon. */
export type BuilderKind = 'dialog' | 'mobile-wizard' | 'notebookbar';

export type WidgetRow = readonly [type: string, build: WidgetHandler, only?: BuilderKind];

const handlers = new Map<string, WidgetHandler>();

export function addWidgets(...lists: WidgetRow[][]): void {
	for (const [type, build, only] of lists.flat()) {
		const key = keyOf(type, only);
		if (handlers.has(key)) throw new Error(`Two handlers for the widget "${key}"`);
		handlers.set(key, build);
	}
}

/** A row, with the type of the descriptions that the handler reads. */
export function widget<Data extends WidgetJSON>(
	type: string,
	build: WidgetHandler<Data>,
	only?: BuilderKind,
): WidgetRow {
	return [type, build as WidgetHandler, only];
}

export function handlerOf(type: string, kind: BuilderKind = 'dialog'): WidgetHandler | undefined {
	return handlers.get(keyOf(type, kind)) ?? handlers.get(type);
}

function keyOf(type: string, only?: BuilderKind): string {
	return only ? `${type} in ${only}` : type;
}
