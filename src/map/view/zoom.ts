/** The zoom level. The active view layout sets it; a level scales the document by 1.2 against its neighbour. */

import { app } from '../../core/app';
import { InternPointUtil } from '../../geometry/SimplePoint';
import type { DocumentView } from '../DocumentView';

export const zoom = {
	getZoom(this: DocumentView): number {
		return this._zoom;
	},

	getMinZoom(this: DocumentView): number {
		return this.options.minZoom ?? 0;
	},

	getMaxZoom(this: DocumentView): number {
		return this.options.maxZoom ?? Number.POSITIVE_INFINITY;
	},

	_limitZoom(this: DocumentView, level: number): number {
		return Math.max(this.getMinZoom(), Math.min(this.getMaxZoom(), level));
	},

	/** CSS pixels. */
	getDocSize(this: DocumentView): { x: number; y: number } {
		const { cX: x, cY: y } = app.activeDocument.fileSize;
		return { x, y };
	},

	/** The scale of a level; 1 is 100 %. */
	zoomToFactor(this: DocumentView, level: number): number {
		return InternPointUtil.SCALE ** (level - this.options.zoom);
	},
};
