/** Presses on the objects of a page. What they mean depends on where the selection stands. */

import type { PressTaker } from '../canvas/sections/pointer/presses';
import { app } from '../core/app';
import { VYXModifier } from '../protocol/modifiers';
import { Interaction } from './Interaction';
import { objectIdAt, objectIdsAt, pointerAt } from './objects/hits';
import { selection } from './selection';

/** While somebody writes, presses go to the text, or end it: that is the server's. */
const isWriting = () => app.file.textCursor.visible;

export const objectPresses: PressTaker = {
	click({ place: { x, y }, modifier }) {
		if (isWriting()) return false;
		selection.pressedAt = { x, y };
		const isTaken = Interaction.context().press(objectIdAt(x, y), modifier);
		if (isTaken) selection.updateSelectionSection();
		return isTaken;
	},

	altClick({ place: { x, y }, modifier }) {
		if (isWriting()) return false;
		selection.pressedAt = { x, y };
		const backwards = Boolean(modifier & VYXModifier.SHIFT);
		const isTaken = Interaction.context().altPress(objectIdsAt(x, y), backwards);
		if (isTaken) selection.updateSelectionSection();
		return isTaken;
	},

	clicks({ place: { x, y } }, count) {
		if (count !== 2 || isWriting()) return false;
		const isTaken = Interaction.context().doublePress(objectIdAt(x, y));
		if (isTaken) selection.updateSelectionSection();
		return isTaken;
	},

	pointer({ place: { x, y } }) {
		const pointer = pointerAt(x, y);
		// Beside the objects of a sheet are its cells.
		return selection.isOnASheet() && pointer === 'default' ? undefined : pointer;
	},
};
