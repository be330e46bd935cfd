/**
 * Called when a show goes: whoever holds a key to get to its end, or steps on once too often, means nothing of what was below
 * it. Without this, Space would go on in the text there, and Enter and Backspace in the list of slides.
 */

import { keys } from './playback/keys';

/** Milliseconds between the keys of somebody who steps on in a hurry. */
const HURRY = 300;

/** `last` is the last key of the show. */
export function ignoreKeysOfShow(last?: KeyboardEvent): void {
	let time = last && last.key !== 'Escape' ? last.timeStamp : Number.NEGATIVE_INFINITY;
	const over = new AbortController();
	const onKeyDown = (event: KeyboardEvent) => {
		const isHurried = isStep(event.key) && event.timeStamp - time < HURRY;
		if (!event.repeat && !isHurried) {
			over.abort();
			return;
		}
		time = event.timeStamp;
		event.preventDefault();
		event.stopImmediatePropagation();
	};
	window.addEventListener('keydown', onKeyDown, { capture: true, signal: over.signal });
}

/** Letters are steps, too, but more likely the beginning of a text. */
const isStep = (key: string) => keys.has(key) && (key === ' ' || key.length > 1);
