/** Labels as people see them, and the access keys in them. */

import type { JSDialogBuilder } from './JSDialogBuilder';

/** Where the buttons of the page stand. */
const BARS = '#toolbar-wrapper, #sidebar-dock-wrapper';

/** Without the mark before the letter of the access key. */
export function cleanText(text?: string): string {
	return text?.replace('~', '') ?? '';
}

/** Units that are written differently from what the engine calls them. */
const unitSigns = new Map([
	['percent', '%'],
	['degree', '°'],
	['inch', '″'],
	['foot', 'ft'],
	['mile', 'mi'],
	['point', 'pt'],
	['pica', 'pc'],
	['pixel', 'px'],
	['second', 's'],
	['millisecond', 'ms'],
]);

export const labelTexts = {
	_cleanText(this: JSDialogBuilder, text?: string): string {
		return cleanText(text);
	},

	_getAccessKeyFromText(this: JSDialogBuilder, text?: string): string | undefined {
		return /~(\S)/u.exec(text ?? '')?.[1];
	},

	_setAccessKey(this: JSDialogBuilder, element: HTMLElement, key?: string): void {
		if (key) element.accessKey = key;
	},

	/** Underlines the letter in the text that the element shows. */
	_stressAccessKey(this: JSDialogBuilder, element: HTMLElement, key?: string): void {
		const text = element.textContent ?? '';
		const at = key ? text.indexOf(key) : -1;
		if (at < 0) return;
		const letter = document.createElement('u');
		letter.className = 'access-key';
		letter.textContent = key!;
		element.replaceChildren(text.slice(0, at), letter, text.slice(at + key!.length));
	},

	_unitToVisibleString(this: JSDialogBuilder, unit: string): string {
		return unitSigns.get(unit) ?? unit;
	},

	/**
	 * Who presses a button of a bar goes on writing where they were. Who was in the bars goes on in the document: the
	 * next word would end in a font box, or nowhere.
	 */
	_preventDocumentLosingFocusOnClick(this: JSDialogBuilder, element: HTMLElement): void {
		element.addEventListener('mousedown', (event) => {
			event.preventDefault();
			// The buttons beside a search lead from place to place, and its words are written on.
			if (element.closest('search')) return;
			if (element.closest(BARS) && document.activeElement?.closest(BARS)) this.map.focus();
		});
	},
};
