/**
 * A window that the server opens on somebody's page: a description of widgets, and what follows when they are used.
 * Each has a file of its own, and a command that opens it (`messages.ts`).
 */

import type { WidgetAction, WidgetJSON } from '../../src/protocol/dialogs/widgets';
import {
	type DialogMessage,
	jsDialog,
	type WidgetEvent,
	type WindowDescription,
} from '../../src/protocol/dialogs/windows';
import { VYXKey } from '../../src/protocol/keys';
import type { View } from '../View';

export type DialogContent = Omit<WindowDescription, 'id' | 'jsontype' | 'action'>;

/** A button below a dialog. With a response it ends the dialog. */
export interface Answer {
	id: string;
	text: string;
	response?: number;
	/** Enter gives it. */
	has_default?: boolean;
}

export const ok: Answer = { id: 'ok', text: 'OK', response: 1, has_default: true };
export const cancel: Answer = { id: 'cancel', text: 'Cancel', response: 0 };
export const close: Answer = { id: 'close', text: '~Close', response: 7 };

export function dialogWith(
	answers: Answer[],
	dialogid: string,
	title: string,
	children: WidgetJSON[],
): DialogContent {
	const buttons = answers.map(({ response, ...answer }) => ({ type: 'pushbutton', ...answer }));
	return {
		type: 'dialog',
		dialogid,
		title,
		hasClose: true,
		vertical: true,
		responses: answers.flatMap(({ id, response }) => (response === undefined ? [] : [{ id, response }])),
		children: [...children, { type: 'buttonbox', id: 'answers', children: buttons }],
	};
}

/** A dialog with nothing to confirm: its only answer is "Close". As the default, Enter gives it. */
export function dialogToClose(
	dialogid: string,
	title: string,
	children: WidgetJSON[],
	{ has_default = false } = {},
): DialogContent {
	return dialogWith([{ ...close, has_default }], dialogid, title, children);
}

let lastId = 0;

/** All windows share the numbers; components of the client have negative ones. */
export function nextWindowId(): number {
	return ++lastId;
}

export abstract class DialogWindow<Viewed extends View = View> {
	readonly id: number = nextWindowId();
	/** Bars and panels have words of their own. */
	protected readonly jsontype: string = 'dialog';

	constructor(protected readonly view: Viewed) {}

	open(): void {
		// A button that is pressed twice opens one window. Bars and panels are there once anyway.
		if (this.jsontype === 'dialog') {
			for (const other of this.view.dialogs.values()) {
				if (other instanceof DialogWindow && other.constructor === this.constructor) other.close();
			}
		}
		this.view.dialogs.set(String(this.id), this);
		this.send({ ...this.describe(), jsontype: this.jsontype, id: this.id });
	}

	protected abstract describe(): DialogContent;

	/** Somebody uses a widget. An answer button and the closing end the window before this. */
	onEvent(_event: WidgetEvent): void {}

	/** Something in the document has changed. */
	onDocumentChange(): void {}

	/** The page has become dark or light. */
	onThemeChange(): void {}

	take(event: WidgetEvent): void {
		const isAnswer = event.type === 'responsebutton' && event.cmd === 'click';
		// The page leaves the keys in painted controls to the server.
		const isEscape = event.type === 'drawingarea' && event.data === String(VYXKey.ESCAPE);
		const isDismissal = event.cmd === 'close' && (event.type === 'dialog' || event.type === 'popover');
		if (isAnswer || isEscape || isDismissal) this.close();
		this.onEvent(event);
	}

	close(): void {
		this.view.dialogs.delete(String(this.id));
		this.send({ id: this.id, jsontype: this.jsontype, action: 'close' });
	}

	/** Puts another widget in the place of the one with the same id. */
	update(control: WidgetJSON): void {
		this.send({ id: this.id, jsontype: this.jsontype, action: 'update', control });
	}

	order(data: WidgetAction): void {
		this.send({ id: this.id, jsontype: this.jsontype, action: 'action', data });
	}

	private send(message: DialogMessage): void {
		this.view.client.send(jsDialog.write(message));
	}
}
