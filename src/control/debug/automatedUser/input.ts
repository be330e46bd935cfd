/** Keys and clicks as those of a user, for who plays one. */

import { app } from '../../../core/app';
import { removeTextContext } from '../../../protocol/input';
import { VYXKey } from '../../../protocol/keys';
import { QFButtons } from '../../../protocol/modifiers';

/** Milliseconds from letter to letter. */
const TYPING_PACE = 100;

/** Each letter comes after the one before, also when whoever types has been stopped meanwhile. */
export function typeText(text: string): void {
	[...text].forEach((letter, at) => {
		app.timerRegistry.setTimeout('typetext', () => typeLetter(letter), at * TYPING_PACE);
	});
}

export function typeLetter(letter: string): void {
	if (letter === '\n') pressKey(VYXKey.RETURN);
	else post(letter.charCodeAt(0), 0);
}

export function pressKey(key: number): void {
	post(0, key);
}

function post(letter: number, key: number): void {
	// Else the page would take its user for gone, and send nothing.
	app.idleHandler.notifyActive();
	app.map._debug.tileInvalidations?.keyPressed();
	app.map._docLayer.postKeyboardEvent('input', letter, key);
}

/** In twips. */
export function click(x: number, y: number): void {
	app.idleHandler.notifyActive();
	for (const type of ['buttondown', 'buttonup'] as const) {
		app.map._docLayer._postMouseEvent(type, x, y, 1, QFButtons.left, 0);
	}
}

export function clickInCentre(): void {
	const { x1, x2, y1, y2 } = app.activeDocument.activeLayout.viewedRectangle;
	click((x1 + x2) / 2, (y1 + y2) / 2);
}

export function deleteNext(): void {
	app.socket.sendMessage(removeTextContext.write({ id: '0', before: 0, after: 1 }));
}
