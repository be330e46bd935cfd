/**
 * The engine changes fields while people write in them. What they have typed, and it can't know yet, stays; when their
 * field is replaced with all that is around it, it goes on into the new one.
 */

type TextField = HTMLInputElement | HTMLTextAreaElement;

/** The text of each field as the engine gave it, or took it. */
const settled = new WeakMap<TextField, string>();

/** The caret stays where it is, and all that was selected still is. */
export function showText(field: TextField, text: string): void {
	const { value, selectionStart, selectionEnd } = field;
	settled.set(field, text);
	if (value === text) return;
	field.value = text;
	if (!hasFocus(field) || selectionStart === null) return;
	if (selectionEnd! - selectionStart === value.length && value) field.select();
	else field.setSelectionRange(selectionStart, selectionEnd);
}

/** The engine has been told, and may answer with another text. */
export function settleText(field: TextField): void {
	settled.set(field, field.value);
}

/** Whether somebody is about to change the text, and the engine doesn't know it yet. */
export function isTyping(field: TextField): boolean {
	return hasFocus(field) && settled.has(field) && settled.get(field) !== field.value;
}

/** The focus is in `old`, which is about to go. Gives what is to be done once `fresh` has the focus. */
export function keepTyping(old: Element): (fresh: Element) => void {
	if (!isTextField(old)) return () => {};
	const { value, selectionStart, selectionEnd, selectionDirection } = old;
	const wasTyping = isTyping(old);
	// The browser takes it for left when it goes, and the engine would be told half a word.
	if (settled.has(old)) {
		for (const event of ['change', 'blur']) old.addEventListener(event, stop, { capture: true });
	}
	return (fresh) => {
		if (!isTextField(fresh)) return;
		if (wasTyping) {
			fresh.select();
			// Only what is typed makes the browser report a change when the field is left.
			if (!document.execCommand('insertText', false, value)) fresh.value = value;
		}
		// Fields for numbers and the like have none.
		if (selectionStart === null) return;
		fresh.setSelectionRange(selectionStart, selectionEnd, selectionDirection ?? undefined);
	};
}

/** Some windows have a document of their own. */
function hasFocus(field: TextField): boolean {
	return field.ownerDocument.activeElement === field;
}

function stop(event: Event): void {
	event.stopImmediatePropagation();
}

function isTextField(element: Element): element is TextField {
	return element.matches('input, textarea');
}
