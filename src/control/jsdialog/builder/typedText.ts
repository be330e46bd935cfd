/**
 * An update of a window replaces the fields in it, also the one in which somebody writes. What they have typed, and
 * the engine can't know yet, goes on into the new field.
 */

type TextField = HTMLInputElement | HTMLTextAreaElement;

/** The text of each field as the engine gave it, or took it. */
const settled = new WeakMap<TextField, string>();

export function showText(field: TextField, text: string): void {
	field.value = text;
	settled.set(field, text);
}

/** The engine has been told, and may answer with another text. */
export function settleText(field: TextField): void {
	settled.set(field, field.value);
}

/** The focus is in `old`, which is about to go. Gives what is to be done once `fresh` has the focus. */
export function keepTyping(old: Element): (fresh: Element) => void {
	if (!isTextField(old)) return () => {};
	const { value, selectionStart, selectionEnd, selectionDirection } = old;
	const isTyping = settled.has(old) && settled.get(old) !== value;
	// The browser takes it for left when it goes, and the engine would be told half a word.
	if (settled.has(old)) {
		for (const event of ['change', 'blur']) old.addEventListener(event, stop, { capture: true });
	}
	return (fresh) => {
		if (!isTextField(fresh)) return;
		if (isTyping) {
			fresh.select();
			// Only what is typed makes the browser report a change when the field is left.
			if (!document.execCommand('insertText', false, value)) fresh.value = value;
		}
		// Fields for numbers and the like have none.
		if (selectionStart === null) return;
		fresh.setSelectionRange(selectionStart, selectionEnd, selectionDirection ?? undefined);
	};
}

function stop(event: Event): void {
	event.stopImmediatePropagation();
}

function isTextField(element: Element): element is TextField {
	return element.matches('input, textarea');
}
