/**
 * What dialogs of the engine do on the page beyond their widgets, by the names of the dialogs. The host calls it once
 * for each window that it has built.
 */

import { app } from '../../../core/app';
import { dialogEvent, type WidgetEvent, type WindowKey } from '../../../protocol/dialogs/windows';

export interface BuiltDialog {
	id?: WindowKey;
	container?: HTMLElement;
	/** Ends when the window closes. */
	signal?: AbortSignal;
}

type Modification = (dialog: BuiltDialog) => void;

const modifications = new Map<string, Modification>();

/** Adds changes to dialogs of the engine. They come with the widgets that such dialogs need. */
export function addDialogModifications(rows: [dialogId: string, modify: Modification][]): void {
	for (const row of rows) modifications.set(...row);
}

export function getDialogModificationCallback(dialogId = ''): Modification | undefined {
	return modifications.get(dialogId);
}

/** For a widget that hasn't reported by itself. */
export function reportFor(
	{ id }: BuiltDialog,
	widgetId: string,
	event: Omit<WidgetEvent, 'windowId' | 'id'>,
): void {
	if (id !== undefined) {
		app.socket.sendMessage(dialogEvent.write({ windowId: String(id), id: widgetId, ...event }));
	}
}
