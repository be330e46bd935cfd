/**
 * Who presses a button of the server's goes on typing, and the field that this leads to comes later. The keys wait on the
 * button until then, and go into the field as if they had just been pressed.
 */

import { isTextField } from '../../../dom/textFields';

export function keepKeysAhead(container: HTMLElement): void {
	let pressed: EventTarget | null = null;
	let keys: string[] = [];
	const forget = () => {
		pressed = null;
		keys = [];
	};
	container.addEventListener('click', ({ target }) => {
		pressed = (target as Element).closest('button');
	});
	container.addEventListener('mousedown', forget);
	container.addEventListener(
		'keydown',
		(event) => {
			const { key, target, isComposing, ctrlKey, altKey, metaKey } = event;
			const isCommand = (ctrlKey || altKey || metaKey) && !event.getModifierState('AltGraph');
			if (!pressed || target !== pressed || isCommand || isComposing) return;
			// Without a letter before them, these are for the button.
			const isKept = isLetter(key) && (key !== ' ' || keys.length > 0);
			if (!isKept && !(keys.length && ['Enter', 'Tab', 'Backspace'].includes(key))) return;
			keys.push(key);
			event.preventDefault();
			event.stopPropagation();
		},
		{ capture: true },
	);
	container.addEventListener('focusin', ({ target }) => {
		if (target === pressed) return;
		const waiting = keys;
		forget();
		// Once the field is ready: its text may be about to be selected.
		if (waiting.length) queueMicrotask(() => waiting.forEach(pressAgain));
	});
}

const isLetter = (key: string) => [...key].length === 1;

/** In the field that has the focus now: a key before may have led on to the next one. */
function pressAgain(key: string): void {
	const field = document.activeElement;
	if (!isTextField(field)) return;
	if (isLetter(key)) document.execCommand('insertText', false, key);
	else if (key === 'Backspace') document.execCommand('delete');
	else field!.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true }));
}
