/** Marks the field with the font's name when the server doesn't have that font, and shows another in its place. */

import type { DocumentView } from '../DocumentView';
import type { MapEvents } from '../events';

const COMMAND = '.vyx:CharFontName';

export const fontMark = {
	_onFontName(
		this: DocumentView,
		{ commandName }: MapEvents['commandstatechanged'] | MapEvents['updatetoolbarcommandvalues'],
	): void {
		if (commandName === COMMAND) this._updateMissingFontMark(this._getCurrentFontName());
	},

	_getCurrentFontName(this: DocumentView): string {
		return String(this.stateChangeHandler.getItemValue(COMMAND) ?? '');
	},

	_updateMissingFontMark(this: DocumentView, fontName: string): void {
		const fonts = this._docLayer?._toolbarCommandValues.get(COMMAND) as Record<string, unknown> | undefined;
		const isKnown = !fonts || !Object.keys(fonts).length || Object.hasOwn(fonts, fontName);
		const isMissing = Boolean(fontName) && !isKnown;
		document.getElementById('fontnamecombobox')?.classList.toggle('missing-font', isMissing);
	},

	/** A new field has no mark yet. */
	markFontNameBox(this: DocumentView, _container: HTMLElement): void {
		this._updateMissingFontMark(this._getCurrentFontName());
	},
};
