/** The texts that others have taken over from this user: what to tell of that, and when. */

import { app } from '../../../core/app';
import { _ } from '../../../core/translate';
import { getName, undoTime } from './lockElements';
import { showMessage } from './lockMessages';

interface TakeOver {
	/** The other one may still notice a mistake. Nothing is told before. */
	canGiveBack: boolean;
	/** The text or its formatting was changed since. */
	hasInput: boolean;
}

/** By the views that have taken the texts. */
const takeOvers = new Map<number, TakeOver>();

/** `isWriting` says later whether the other one still has the text. */
export function noteTakeOver(viewId: number, wasAsked: boolean, isWriting: () => boolean): void {
	const takeOver: TakeOver = { canGiveBack: !wasAsked, hasInput: false };
	takeOvers.set(viewId, takeOver);
	const tell = () => {
		// It was given back, or taken once more.
		if (takeOvers.get(viewId) !== takeOver) return;
		takeOver.canGiveBack = false;
		if (isWriting() || !takeOver.hasInput) {
			const text = _('%1 has taken over editing. Your changes were saved.');
			showMessage(
				text.replace('%1', () => getName(viewId)),
				-1,
			);
		}
		if (!isWriting()) noteEnd(viewId);
	};
	if (wasAsked) tell();
	else app.timerRegistry.setTimeout('shapelocktakeover', tell, undoTime);
}

export function noteInput(viewId: number): void {
	const takeOver = takeOvers.get(viewId);
	if (takeOver) takeOver.hasInput = true;
}

/** The view writes there no longer. */
export function noteEnd(viewId: number): void {
	const takeOver = takeOvers.get(viewId);
	if (!takeOver || takeOver.canGiveBack) return;
	takeOvers.delete(viewId);
	if (takeOver.hasInput)
		showMessage(
			_('%1 made changes.').replace('%1', () => getName(viewId)),
			-1,
		);
}

/** The text was given back, or the other one has left the document. */
export function forgetTakeOver(viewId: number): void {
	takeOvers.delete(viewId);
}
