/**
 * Every message about dialogs comes through here, from the server or from the client itself, and goes on as an event
 * of the map: to the host of windows, or to the bar or panel that it is for. Most widgets are loaded with the first
 * window that has one.
 */

import { app } from '../../../core/app';
import type { WidgetJSON } from '../../../protocol/dialogs/widgets';
import type { DialogMessage, WindowClosing } from '../../../protocol/dialogs/windows';
import { handlerOf } from '../builder/widgetTable';
import type { JSDialogCallback } from '../builder/widgetTypes';
import type { OpenedWindow } from '../events';

type Message = Exclude<DialogMessage, { action?: undefined }> | OpenedWindow;
type Content = Pick<WidgetJSON, 'type' | 'children'>;
type Delivery = [message: Message, callback?: JSDialogCallback];

const phoneWindows = new Set(['dialog', 'popup', 'sidebar']);

/** Messages for windows whose widgets are on their way, by the window's id. */
const waiting = new Map<string, Delivery[]>();
let widgets: Promise<unknown> | undefined;
let hasAllWidgets = false;

/**
 * Bars and panels come behind the first picture, and bring the widgets along. What the server tells of them before
 * waits for them, by their word.
 */
const earlyMessages = new Map<string, Delivery[]>([
	['notebookbar', []],
	['formulabar', []],
	['sidebar', []],
	['navigator', []],
	['quickfind', []],
	['notespanel', []],
]);

/** They are the windows of somebody else than the host, who has a place of their own for them. */
const panes = ['sidebar', 'navigator', 'quickfind', 'notespanel', 'notebookbar'] as const;

export const MessageRouter = {
	processMessage(message: Message, callback?: JSDialogCallback): void {
		if (app.map._debug?.logDialogs) {
			const { type } = contentOf(message) ?? {};
			app.console.log(
				'jsdialog:',
				message.jsontype,
				message.action ?? 'new',
				message.id,
				type,
				subjectOf(message),
			);
		}
		const isPhone = window.mode.isSmallScreenDevice();
		// Phones have no ribbon that would ever take them.
		if (message.jsontype === 'notebookbar' && isPhone) return;
		// There it is a window of the wizard.
		if (isPhone) earlyMessages.delete('sidebar');
		const id = String(message.id);
		const early = earlyMessages.get(message.jsontype);
		const earlier = waiting.get(id);
		if (early) keepLastWord(early, [message, callback]);
		else if (earlier) earlier.push([message, callback]);
		else if (hasAllWidgets) deliver(message, callback);
		else if (!needsWizard(message) && isKnown(contentOf(message))) deliver(message, callback);
		else {
			waiting.set(id, [[message, callback]]);
			void deliverLater(id);
		}
	},

	/** The bar or panel of that name stands. */
	flushPending(name: string): void {
		const messages = earlyMessages.get(name) ?? [];
		earlyMessages.delete(name);
		for (const [message, callback] of messages) deliver(message, callback);
	},
};

/** A bar may never come, as the ribbon for who prefers menus: what is said of a widget replaces what was said before. */
function keepLastWord(deliveries: Delivery[], delivery: Delivery): void {
	const subject = subjectOf(delivery[0]);
	const at = deliveries.findIndex(([message]) => subject !== undefined && subjectOf(message) === subject);
	if (at >= 0) deliveries.splice(at, 1);
	deliveries.push(delivery);
}

function subjectOf(message: Message): string | undefined {
	if (message.action === undefined) return message.jsontype;
	if (message.action === 'update') return message.control.id;
	if (message.action !== 'action') return undefined;
	const { control_id, action_type, position } = message.data;
	return [control_id, action_type, action_type === 'entrypicture' ? position : ''].join(' ');
}

async function deliverLater(id: string): Promise<void> {
	try {
		widgets ??= app.definitions.dialogWidgets();
		await widgets;
		hasAllWidgets = true;
	} catch (failure) {
		// The next window tries again. This one shows what it can.
		widgets = undefined;
		app.console.error('Widgets could not be loaded:', failure);
	}
	const messages = waiting.get(id) ?? [];
	waiting.delete(id);
	for (const [message, callback] of messages) {
		try {
			deliver(message, callback);
		} catch (failure) {
			app.console.error('Skipped a message for a dialog:', failure);
		}
	}
}

function deliver(message: Message, callback?: JSDialogCallback): void {
	if (message.action === 'update') app.map.fire('jsdialogupdate', { data: message, callback });
	else if (message.action === 'action') app.map.fire('jsdialogaction', { data: message });
	else app.map.fire(eventFor(message), { data: message, callback });
}

function eventFor(message: OpenedWindow | WindowClosing) {
	if (isForWizard(message)) return 'mobilewizard';
	return panes.find((pane) => pane === message.jsontype) ?? 'jsdialog';
}

/** On phones all windows but dropdowns are shown in the wizard, which comes with the widgets. */
function needsWizard(message: Message): boolean {
	if (!window.mode.isSmallScreenDevice() || message.action !== undefined) return false;
	return phoneWindows.has(message.jsontype) && message.type !== 'dropdown';
}

function isForWizard(message: OpenedWindow | WindowClosing): boolean {
	const { mobileWizard } = app.map.uiManager;
	if (!mobileWizard) return false;
	return message.action === undefined ? needsWizard(message) : mobileWizard.hasWindow(message.id);
}

function contentOf(message: Message): Content | undefined {
	return message.action === 'update' ? message.control : message.action ? undefined : message;
}

function isKnown(data?: Content): boolean {
	const children = Array.isArray(data?.children) ? data.children : [];
	return !data || (handlerOf(data.type) !== undefined && children.every(isKnown));
}
