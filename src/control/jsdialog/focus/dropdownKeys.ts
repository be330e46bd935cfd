/** The keys of an open menu that its entries leave: through them, to its ends, and the choice of one. */

import { isTextField } from '../../../dom/textFields';
import { FindFocusableWithin } from './focusables';
import { KeyboardGridNavigation } from './gridNavigation';
import { moveToEnd, moveToFocusableEntry, moveToText } from './listNavigation';
import { TypeAhead } from './TypeAhead';

const typeAhead = new TypeAhead();

/** True when the key has moved the focus or chosen something. In a grid, the arrows go to all sides. */
export function useDropdownKey(event: KeyboardEvent, content: HTMLElement, isGrid: boolean): boolean {
	const { key } = event;
	const current = content.ownerDocument.activeElement as HTMLElement;
	const isUpOrDown = key === 'ArrowUp' || key === 'ArrowDown';
	if (!content.contains(current)) {
		if (isUpOrDown) FindFocusableWithin(content, key === 'ArrowDown' ? 'next' : 'previous')?.focus();
		return isUpOrDown;
	}
	const isWriting = isTextField(current);
	if (current instanceof HTMLSelectElement || (isWriting && !isUpOrDown)) return false;
	if ((isGrid || isWriting) && key.startsWith('Arrow')) {
		KeyboardGridNavigation(event, current, content);
		return true;
	}
	switch (key) {
		case 'ArrowDown':
		case 'ArrowUp':
			moveToFocusableEntry(current, key === 'ArrowDown' ? 'next' : 'previous');
			return true;
		case 'Home':
		case 'End':
			moveToEnd(current, key === 'Home');
			return true;
		case 'Enter':
		case ' ':
			// The browser does it.
			if (current.matches('a, button, input')) return false;
			current.click();
			return true;
		default:
			if (key.length > 1) return false;
			typeAhead.add(key);
			moveToText(current, typeAhead.text);
			return true;
	}
}
