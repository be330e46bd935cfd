/** Page elements that people type into. Whoever is there keeps the keyboard. */

/** Types of input fields that hold no text. */
const withoutText = new Set([
	'button',
	'checkbox',
	'color',
	'file',
	'image',
	'radio',
	'range',
	'reset',
	'submit',
]);

export function isTextField(element: Element | null): boolean {
	if (element instanceof HTMLTextAreaElement) return true;
	if (element instanceof HTMLInputElement) return !element.readOnly && !withoutText.has(element.type);
	return element instanceof HTMLElement && element.isContentEditable;
}
