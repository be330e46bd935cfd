/** Which characters the fields of numbers, amounts, dates and durations take. */

import type { FormControl } from '../../../protocol/vectors/formControls';

/** The engine is the judge of what is written. This only keeps out what can't belong there. */
export function takesCharacter({ kind, text = '' }: FormControl, character: string): boolean {
	if (/^[\d\s+\-.,:;'/]$/.test(character) || text.includes(character)) return true;
	if (kind === 'currencyField') return /^\p{Sc}$/u.test(character);
	// Months may be written as words, and the halves of a day.
	return (kind === 'dateField' || kind === 'timeField') && /^\p{L}$/u.test(character);
}

/** One that doesn't belong there keeps out all that comes with it. */
export function filterCharacters(editor: HTMLInputElement | HTMLTextAreaElement, model: FormControl): void {
	const takes = (text: string | null | undefined) =>
		[...(text ?? '')].every((character) => takesCharacter(model, character));
	let before = '';
	editor.addEventListener('beforeinput', (event: Event) => {
		const { isComposing, inputType, data, dataTransfer } = event as InputEvent;
		if (isComposing || !inputType.startsWith('insert')) return;
		if (!takes(data ?? dataTransfer?.getData('text/plain'))) event.preventDefault();
	});
	editor.addEventListener('compositionstart', () => {
		before = editor.value;
	});
	editor.addEventListener('compositionend', (event: Event) => {
		if (!takes((event as CompositionEvent).data)) editor.value = before;
	});
}
