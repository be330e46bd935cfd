/**
 * Widgets that the engine only names, as it has none like them: they come as "customwidget" with the name of their
 * handler, and report under that type.
 */

import { app } from '../../../core/app';
import type { WidgetJSON } from '../../../protocol/dialogs/widgets';
import type { JSDialogBuilder } from './JSDialogBuilder';
import { widget } from './widgetTable';
import type { WidgetHandler } from './widgetTypes';

interface CustomWidgetJSON extends WidgetJSON {
	name?: string;
}

const handlers = new Map<string, WidgetHandler>();

export function registerCustomWidgetHandler(name: string, handler: WidgetHandler): void {
	handlers.set(name, handler);
}

function customWidget(parent: HTMLElement, data: CustomWidgetJSON, builder: JSDialogBuilder): boolean {
	const build = handlers.get(data.name ?? '');
	if (!build) app.console.warn(`Unknown custom widget: "${data.name}"`);
	return build?.(parent, data, builder) ?? false;
}

/** For who writes events of a window without a widget; nothing when they can't be sent. */
export function resolveWindowId({ windowId }: Pick<JSDialogBuilder, 'windowId'>): number | undefined {
	const id = typeof windowId === 'string' && /^-?\d+$/.test(windowId) ? Number(windowId) : windowId;
	return typeof id === 'number' ? id : undefined;
}

export const customWidgets = [widget('customwidget', customWidget)];
