/** The name of a sheet is written in its tab. An input there would be no part of a tab for screen readers. */

import { app } from '../../../core/app';
import { _ } from '../../../core/translate';
import { isSheetName } from '../../../protocol/sheets';

export function isRenaming(tab: HTMLElement): boolean {
	return tab.isContentEditable;
}

/** `finish` gets the new name, or nothing when the old one stays. */
export function renameInPlace(
	tab: HTMLElement,
	otherNames: () => string[],
	finish: (name: string | undefined) => void,
): void {
	const before = tab.textContent;
	const wasFocused = document.activeElement === tab;
	const ended = new AbortController();
	const { signal } = ended;
	tab.contentEditable = 'plaintext-only';
	tab.focus();
	getSelection()!.selectAllChildren(tab);

	const end = (takesName: boolean, byKey = false) => {
		const name = tab.textContent.replace(/\s+/g, ' ').trim();
		const isNew = takesName && name !== '' && name !== before;
		if (isNew && !isSheetName(name, otherNames())) {
			app.map.uiManager.showSnackbar(_('This name is taken, or has signs that no sheet can have.'));
			if (byKey) return;
			takesName = false;
		}
		ended.abort();
		tab.contentEditable = 'inherit';
		tab.scrollLeft = 0;
		getSelection()!.removeAllRanges();
		if (byKey && !wasFocused) app.map.focus();
		finish(isNew && takesName ? name : undefined);
	};
	tab.addEventListener(
		'keydown',
		(event) => {
			// None of them is for the document.
			event.stopPropagation();
			if (event.isComposing || (event.key !== 'Enter' && event.key !== 'Escape')) return;
			event.preventDefault();
			end(event.key === 'Enter', true);
		},
		{ signal },
	);
	// Another window may have the focus for a while.
	tab.addEventListener('blur', () => document.activeElement !== tab && end(true), { signal });
}
