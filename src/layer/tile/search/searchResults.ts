/** What a search has found. The engine selects it, which marks it; here the view goes to it. */

import { app } from '../../../core/app';
import { Bounds } from '../../../geometry/Bounds';
import { Point } from '../../../geometry/Point';
import { twipsToCss } from '../../../geometry/units';
import { readRectangles } from '../../../protocol/rectangles';
import type { SearchReport } from '../../../protocol/search';
import type { CanvasTileLayer } from '../CanvasTileLayer';

export interface SearchResult {
	/** The index of its part. */
	part: number;
	/** CSS pixels. */
	rectangles: Bounds[];
	/** As the server names them: "x, y, width, height", several separated by ";". */
	twipsRectangles: string;
}

export const searchResults = {
	/** "searchresultselection:" */
	_onSearchResultSelection(this: CanvasTileLayer, report: SearchReport): void {
		const { searchString, highlightAll, searchResultSelection } = report;
		const results = searchResultSelection.map(
			({ part, rectangles }): SearchResult => ({
				part: this.getIndexFromPart(part),
				rectangles: this._twipsRectanglesToPixelBounds(rectangles),
				twipsRectangles: rectangles,
			}),
		);
		this._searchTerm = searchString;
		this._map.fire('search', {
			originalPhrase: searchString,
			count: results.length,
			highlightAll,
			results,
		});
		if (!results.length || this._viewId === undefined) return;
		const [{ part }] = results;
		if (part !== this._selectedPart && results.length > 1) this._map.setPart(part);
		// The reports of the caret came before this one: it may stand out of sight, if this view followed nobody.
		app.setFollowingUser(this._viewId);
		if (app.file.textCursor.visible) this._onUpdateCursor(true);
	},

	/** "searchnotfound:" */
	_onSearchNotFoundMsg(this: CanvasTileLayer, phrase: string): void {
		this._clearSearchResults();
		this._map.fire('search', { originalPhrase: phrase, count: 0 });
	},

	/** With them goes the selection that marks them. */
	_clearSearchResults(this: CanvasTileLayer): void {
		if (this._searchTerm) app.activeDocument.activeView.clearTextSelection();
		this._searchTerm = undefined;
	},

	_twipsRectanglesToPixelBounds(this: CanvasTileLayer, text: string): Bounds[] {
		return readRectangles(text).map(
			([x, y, width, height]) =>
				new Bounds(
					new Point(twipsToCss(x), twipsToCss(y)),
					new Point(twipsToCss(x + width), twipsToCss(y + height)),
				),
		);
	},
};
