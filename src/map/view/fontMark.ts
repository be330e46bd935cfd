/** Marks the field with the font's name when the server doesn't have that font, and shows another in its place. */

import type { DocumentView } from '../DocumentView';

const COMMAND = '.vyx:CharFontName';

export const fontMark = {
	_markMissingFont(this: DocumentView): void {
		const fontName = String(this.stateChangeHandler.getItemValue(COMMAND) ?? '');
		const fonts = this._docLayer?._toolbarCommandValues.get(COMMAND) as Record<string, unknown> | undefined;
		const isKnown = !fonts || !Object.keys(fonts).length || Object.hasOwn(fonts, fontName);
		const isMissing = Boolean(fontName) && !isKnown;
		document.getElementById('fontnamecombobox')?.classList.toggle('missing-font', isMissing);
	},

	/** Marks a new field if need be. */
	markFontNameBox(this: DocumentView, _container: HTMLElement): void {
		this._markMissingFont();
	},
};
