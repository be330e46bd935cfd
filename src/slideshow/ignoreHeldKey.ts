/**
 * Called when a show goes: whoever holds a key to get to its end means nothing of what was below it. Without this, Space would
 * go on in the text there, and Enter in the list of slides.
 */
export function ignoreHeldKey(): void {
	const released = new AbortController();
	const options = { capture: true, signal: released.signal };
	const onKeyDown = (event: KeyboardEvent) => {
		if (event.repeat) {
			event.preventDefault();
			event.stopImmediatePropagation();
		} else released.abort();
	};
	window.addEventListener('keydown', onKeyDown, options);
	window.addEventListener('keyup', () => released.abort(), options);
}
