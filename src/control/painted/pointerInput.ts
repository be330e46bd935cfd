/** The mouse and the fingers on what the server paints. It gets all of it, and decides what was hit. */

import { app } from '../../core/app';
import type { XY } from '../../geometry/XY';
import { windowGesture, windowMouse } from '../../protocol/dialogs/paintedWindows';
import { VYXModifier } from '../../protocol/modifiers';
import type { QfkDialog } from './QfkDialog';

export const pointerInput = {
	_setupWindowEvents(this: QfkDialog, id: number, canvas: HTMLCanvasElement): void {
		const onButton = (event: MouseEvent) => {
			// The focus stays in the text input.
			event.preventDefault();
			if (this._map.uiManager.isUIBlocked()) return;
			this._postWindowMouseEvent(id, event, modifierOf(event));
			this._takeKeyboard(id);
		};
		canvas.addEventListener('contextmenu', (event) => event.preventDefault());
		canvas.addEventListener('mousemove', (event) => this._postWindowMouseEvent(id, event));
		canvas.addEventListener('mousedown', onButton);
		canvas.addEventListener('mouseup', onButton);
		canvas.addEventListener('click', (event) => {
			event.preventDefault();
			event.stopPropagation();
		});
	},

	_setupChildEvents(this: QfkDialog, id: number, canvas: HTMLCanvasElement): void {
		const onMouse = (event: MouseEvent) => {
			event.preventDefault();
			this._postWindowMouseEvent(id, event);
		};
		canvas.addEventListener('contextmenu', (event) => event.preventDefault());
		for (const type of ['mousedown', 'mousemove', 'mouseup'] as const) canvas.addEventListener(type, onMouse);

		let first: XY = { x: 0, y: 0 };
		let isTap = false;
		const onTouch = (event: TouchEvent) => {
			// The browser would make a mouse of it.
			event.preventDefault();
			const [touch] = event.type === 'touchend' ? event.changedTouches : event.targetTouches;
			const place = placeOn(canvas, touch);
			if (event.type === 'touchstart') first = place;
			const offset = Math.round(first.y - place.y);
			const type = { touchstart: 'panBegin', touchmove: 'panUpdate', touchend: 'panEnd' }[event.type]!;
			app.socket.sendMessage(windowGesture.write({ id: String(id), type, ...first, offset }));
			if (event.type === 'touchend' && isTap) {
				for (const button of ['buttondown', 'buttonup']) postMouse(id, button, first);
			}
			isTap = event.type === 'touchstart';
		};
		for (const type of ['touchstart', 'touchmove', 'touchend'] as const) {
			canvas.addEventListener(type, onTouch, { passive: false });
		}
	},

	/** The offsets of the event are pixels of the window, however it is scaled on the page. */
	_postWindowMouseEvent(this: QfkDialog, id: number, event: MouseEvent, modifier = 0): void {
		const type = { mousedown: 'buttondown', mouseup: 'buttonup' }[event.type] ?? 'move';
		postMouse(id, type, { x: event.offsetX, y: event.offsetY }, modifier);
	},
};

function postMouse(id: number, type: string, { x, y }: XY, modifier = 0): void {
	app.idleHandler.notifyActive();
	const buttons = type === 'move' ? 0 : 1;
	app.socket.sendMessage(
		windowMouse.write({
			id: String(id),
			type,
			x: Math.round(x),
			y: Math.round(y),
			count: 1,
			buttons,
			modifier,
		}),
	);
}

function modifierOf({ shiftKey, ctrlKey, altKey, metaKey }: MouseEvent): number {
	const { SHIFT, CTRL, ALT, CTRLMAC } = VYXModifier;
	return (shiftKey ? SHIFT : 0) | (ctrlKey ? CTRL : 0) | (altKey ? ALT : 0) | (metaKey ? CTRLMAC : 0);
}

/** In pixels of the window: its canvas may be shown larger or smaller. */
function placeOn(canvas: HTMLCanvasElement, { clientX, clientY }: Touch): XY {
	const { left, top, width } = canvas.getBoundingClientRect();
	const scale = width / canvas.offsetWidth || 1;
	return { x: Math.round((clientX - left) / scale), y: Math.round((clientY - top) / scale) };
}
