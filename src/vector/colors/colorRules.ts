/** How the colours of a document follow a dark view, so that all of it can still be read. */

import type { Backdrop, RunPrimitive } from '../../protocol/vectors/primitives';
import type { VectorPrimitiveRenderer } from '../VectorPrimitiveRenderer';
import { AUTOMATIC, blend, getDarkVariant, getLightVariant, isDark, parse } from './VectorColors';

const BLACK = '#000000';
const WHITE = '#FFFFFF';

export const colorRules = {
	_followsDarkView(this: VectorPrimitiveRenderer): boolean {
		return this._documentBackgroundIsDark && !this._authoredColors;
	},

	_surfaceColor(this: VectorPrimitiveRenderer, color: string): string {
		return this._followsDarkView() ? getDarkVariant(color, this._documentBackground) : color;
	},

	_fillColor(this: VectorPrimitiveRenderer, color: string | undefined): string {
		const fill = this._colorOverride?.fill ?? color ?? BLACK;
		if (this._pictureDepth > 0) return fill;
		return this._isInLine ? this._lineVariant(fill) : this._surfaceColor(fill);
	},

	_lineColor(this: VectorPrimitiveRenderer, color: string | undefined): string {
		return this._lineVariant(this._colorOverride?.stroke ?? color ?? BLACK);
	},

	_lineVariant(this: VectorPrimitiveRenderer, line: string): string {
		const turnsLight = this._pictureDepth === 0 && this._followsDarkView() && isDark(line);
		return turnsLight ? getLightVariant(line) : line;
	},

	_surfaceOver(this: VectorPrimitiveRenderer, fill: string, behind: string, transparency = 0): string {
		return transparency ? blend(fill, behind, transparency) : fill;
	},

	/** What lies behind the objects of the page. */
	_pageSurface(this: VectorPrimitiveRenderer): string {
		const { _pageBackdrop: backdrop, _documentBackground: background } = this;
		if (!backdrop) return background;
		return this._surfaceOver(this._surfaceColor(backdrop), background, this._pageBackdropTransparency);
	},

	/** What lies behind a run of text. A highlight is painted in just the colour that it has. */
	_textSurface(this: VectorPrimitiveRenderer, run: Pick<RunPrimitive, 'fillcolor'> & Backdrop): string {
		const { fillcolor, backdrop, backdropTransparency } = run;
		if (fillcolor && parse(fillcolor)) return this._colorOverride?.fill ?? fillcolor;
		const page = this._pageSurface();
		if (!backdrop || !parse(backdrop)) return page;
		return this._surfaceOver(this._fillColor(backdrop), page, backdropTransparency);
	},

	_readableColor(this: VectorPrimitiveRenderer, color: string, surface: string): string {
		const turnsLight = this._pictureDepth === 0 && this._documentBackgroundIsDark && isDark(surface);
		return turnsLight ? getLightVariant(color) : color;
	},

	/** The colour in which a run is drawn, where nothing is set in its place. */
	ownTextColor(this: VectorPrimitiveRenderer, run: RunPrimitive): string {
		const surface = this._textSurface(run);
		const { fontcolor = AUTOMATIC } = run;
		if (fontcolor === AUTOMATIC) return isDark(surface) ? WHITE : BLACK;
		return this._readableColor(fontcolor, surface);
	},

	_textColor(this: VectorPrimitiveRenderer, run: RunPrimitive): string {
		return this._colorOverride?.text ?? this.ownTextColor(run);
	},
};
