/** What presses and keys mean for the objects on a page, where the client selects them itself. */

import { readModifier } from '../canvas/sections/pointer/mousePlaces';
import { app } from '../core/app';
import type { ClassicContext } from './contexts/ClassicContext';
import { contextFor } from './contexts/contextFor';
import { type ObjectPlace, placeOf } from './objects/places';
import { selection } from './selection';

/** Somebody draws a new object: until it is done, the pointer and the keys over the document are the mode's. */
export interface CreationMode {
	/** True when the key is used up. */
	keyEvent(event: KeyboardEvent, modifier: number): boolean;
	/** Ends it. */
	leave(): void;
	/** Ahead of the first message for another page. */
	pageIsLeft(): void;
}

export class Interaction {
	private static mode?: CreationMode;
	/** The last input that had left before the mode began, and the last one that the server has answered. */
	private static lastBefore = 0;
	private static lastAnswered = 0;

	/** Of the place where the selection stands now. */
	static context(): ClassicContext {
		return contextFor(placeOf(selection.selectedObjectIDs));
	}

	static contextAt(place: ObjectPlace): ClassicContext {
		return contextFor(place);
	}

	static modeOn(): CreationMode | undefined {
		return Interaction.mode;
	}

	static enterMode(mode: CreationMode): void {
		Interaction.leaveMode();
		Interaction.mode = mode;
		Interaction.lastBefore = app.file.inputSequence;
	}

	static inputAnswered(inputSequence: number): void {
		Interaction.lastAnswered = inputSequence;
	}

	/** This view writes in another text from here on. What was typed before the mode began may show only now. */
	static textHasBegun(): void {
		if (Interaction.lastAnswered > Interaction.lastBefore) Interaction.leaveMode();
	}

	/** Whoever was about to draw a new object does something else. */
	static leaveMode(): void {
		const { mode } = Interaction;
		Interaction.mode = undefined;
		mode?.leave();
	}

	/** From here on, each key of the document reaches the mode or the place ahead of everything else. */
	static followTheKeys(signal: AbortSignal): void {
		const follow = (event: KeyboardEvent) => {
			if (!app.map.hasFocus()) return;
			const taker = Interaction.mode ?? Interaction.context();
			if (!taker.keyEvent(event, readModifier(event))) return;
			event.preventDefault();
			event.stopImmediatePropagation();
		};
		for (const type of ['keydown', 'keyup'] as const) {
			window.addEventListener(type, follow, { capture: true, signal });
		}
	}
}
