/** The mouse on the pictures of a text: a press selects one by itself, and carries it along. */

import type { mouse } from '../../../src/protocol/input';
import { QFButtons, VYXModifier } from '../../../src/protocol/modifiers';
import { openContextMenu } from '../contextMenu';
import type { TextView } from '../TextView';
import { movePicture } from './placingPictures';

/** Twips: who presses and lets go is rarely quite still. */
const SHORTEST_WAY = 100;

/** False where it is about something else. */
export function takeMouseOnPictures(view: TextView, event: ReturnType<typeof mouse.read>): boolean {
	const { pictures } = view;
	if (!pictures) return false;
	const { type, x, y, count, buttons, modifier } = event;
	const { carriedFrom: from, picture } = pictures;
	if (type === 'move') return from !== undefined;
	pictures.carriedFrom = undefined;
	if (type === 'buttonup') {
		const isMoved = from && Math.hypot(x - from.x, y - from.y) > SHORTEST_WAY;
		if (isMoved && picture) movePicture(pictures, picture.x + x - from.x, picture.y + y - from.y);
		return from !== undefined;
	}
	// Three clicks select the paragraph, and Shift all text up to there.
	const pressed = count < 3 && !(modifier & VYXModifier.SHIFT) ? pictures.under(x, y) : undefined;
	if (!pressed) return false;
	view.select(pressed);
	if (buttons & QFButtons.right) openContextMenu(view);
	else pictures.carriedFrom = { x, y };
	return true;
}
