/** The slides of a show as the page holds them. They may come late, change while they are shown, and go when memory is short. */

import { RenderManager } from '../../app/tiles/RenderManager';
import type { VectorPartData } from '../../app/vector/VectorPartData';
import { VectorMode } from '../../protocol/vectors/pages';
import type { VectorCompositor } from './VectorCompositor';
import type { VectorSlideLayers } from './VectorSlideLayers';

export const slideTrees = {
	_partIdForSlide(this: VectorCompositor, slideNumber: number): string | undefined {
		return this._partIdForSlideHash(this._metaPresentation?.getSlideHash(slideNumber) ?? '');
	},

	_partIdForSlideHash(this: VectorCompositor, slideHash: string): string | undefined {
		return this._metaPresentation?.getSlideInfo(slideHash)?.part;
	},

	_fetchAllSlides(this: VectorCompositor): void {
		for (const { info } of this._metaPresentation?.getMetaSlides().values() ?? []) {
			RenderManager.requestPartById(info.part, VectorMode.Slides);
		}
	},

	/** Nothing until the slide and its master page are there. What is missing is asked for: nobody else may want it. */
	_drawableData(this: VectorCompositor, slideHash: string): VectorPartData | undefined {
		const partId = this._partIdForSlideHash(slideHash);
		const data = partId ? RenderManager.requestPartById(partId, VectorMode.Slides) : undefined;
		if (!data || !RenderManager.isPartDrawableById(partId!, VectorMode.Slides)) return undefined;
		return data.slideWidth > 0 && data.slideHeight > 0 ? data : undefined;
	},

	_masterOf(this: VectorCompositor, { masterPartId }: VectorPartData): VectorPartData | undefined {
		return masterPartId ? RenderManager.requestPartById(masterPartId, VectorMode.MasterPages) : undefined;
	},

	/** The last one who waits has it their way. */
	_runWhenReady(this: VectorCompositor, slideNumber: number, ready: () => void): void {
		this.pendingSlideNumber = this.pendingReady = undefined;
		if (this._drawableData(this._metaPresentation?.getSlideHash(slideNumber) ?? '')) {
			ready();
			return;
		}
		this.pendingSlideNumber = slideNumber;
		this.pendingReady = ready;
	},

	/** Each canvas has the slide that is shown, and nothing on it has changed. */
	_isShownAsItIs(this: VectorCompositor): boolean {
		const { shownSlideHash, layers } = this;
		const isIn = (sets: readonly VectorSlideLayers[]) => sets.some((set) => set.slideHash === shownSlideHash);
		return shownSlideHash !== undefined && layers.size > 0 && [...layers.values()].every(isIn);
	},

	/** Only what has changed is painted again. A picture or a font that has come may be wanted anywhere. */
	_onDataChanged(this: VectorCompositor, answered?: readonly number[]): void {
		if (this.disposed) return;
		this._invalidateLayers((layers) => answered?.length === 0 || this._isOutdated(layers));
		if (this.shownSlideHash !== undefined) this._paintNextSlideAhead(this.shownSlideHash);
		if (this.shownSlideHash !== undefined) this._refreshElements(this.shownSlideHash);
		if (!this._isShownAsItIs()) this._slideShowPresenter._slideRenderer?.requestRender();
		if (this.pendingReady) this._runWhenReady(this.pendingSlideNumber!, this.pendingReady);
	},
};
