/** The zoom at which a whole slide is seen, with some room around it. */

import { app } from '../../../core/app';
import type { SlidraTileLayer } from './SlidraTileLayer';

/** The largest level that a fit chooses: 170 per cent. */
const MAX_FIT_ZOOM = 13;
/** At the default zoom. */
const TWIPS_PER_CSS_PIXEL = 15;

export const slideZoom = {
	/** Runs after every resize. The pages of a drawing keep their zoom. */
	_fitSlide(this: SlidraTileLayer, maxZoom = MAX_FIT_ZOOM, recalcFirstFit = false): void {
		const [width, height] = this._getDocumentContainerSize();
		const { x, y } = this.getPartDimensions(this._selectedPart);
		if (!this.isSlidra() || !x || !y || !width || !height) return;
		const { level, size } = this._slidraFitZoom ?? {};
		if (!recalcFirstFit) {
			if (size?.[0] === width && size[1] === height) return;
			// The on-screen keyboard opens: it doesn't undo the zoom that somebody has chosen.
			if (level !== undefined && level !== this._map.getZoom() && !window.mode.isDesktop()) return;
		}
		const fitting = this._slidraDynamicZoom(width, height, x, y);
		app.activeDocument.activeLayout.applyFit(Math.min(fitting, maxZoom));
		this._slidraFitZoom = { level: this._map.getZoom(), size: [width, height] };
	},

	/** The level at which a slide of so many twips fits into a frame of so many CSS pixels. */
	_slidraDynamicZoom(this: SlidraTileLayer, width: number, height: number, x: number, y: number): number {
		// Large windows have more room to give away.
		const largeness = (Math.hypot(window.innerWidth, window.innerHeight) - 1000) / 1200;
		const share = 1 - (0.04 + 0.05 * Math.max(0, Math.min(largeness, 1)));
		const scale = share * TWIPS_PER_CSS_PIXEL * Math.min(width / x, height / y);
		return app.activeDocument.getScaleZoom(scale, this._map.options.zoom);
	},
};
