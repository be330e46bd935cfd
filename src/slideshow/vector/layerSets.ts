/** Which slides have their layers on the graphics card, and when these are painted. */

import { RenderManager } from '../../app/tiles/RenderManager';
import type { VectorPartData } from '../../app/vector/VectorPartData';
import { app } from '../../core/app';
import { VectorMode } from '../../protocol/vectors/pages';
import { RenderContextGl } from '../context/RenderContextGl';
import type { PieceMode } from './textPieces';
import type { VectorCompositor } from './VectorCompositor';
import { VectorSlideLayers } from './VectorSlideLayers';

/** For each canvas: the slide that is left, and the one that comes. Each layer may be as large as the display. */
const SETS_PER_CONTEXT = 2;

/** Milliseconds in which a layer is painted at the latest, also when a video keeps the page busy. */
const PATIENCE = 1000;
const WITHOUT_IDLE_TIME = 50;

export const layerSets = {
	/** Not painted yet, if they are new. */
	_slideLayers(
		this: VectorCompositor,
		context: RenderContextGl,
		slideHash: string,
		data: VectorPartData,
		pieceMode: PieceMode | undefined = this._defaultPieceMode(slideHash),
	): VectorSlideLayers | undefined {
		const { width, height } = context.canvas;
		if (!(width > 0 && height > 0) || this.refusedContexts.has(context)) return undefined;
		const master = this._masterOf(data);
		const targets = this._animatedTargets(slideHash, data);
		const pieces = pieceMode && this._slidePieces(data, pieceMode, targets).layerPieces;
		const sets = this.layers.get(context) ?? [];
		this.layers.set(context, sets);
		let layers = sets.find((set) => set.holds(slideHash, data, master, width, height, pieces));
		if (!layers) {
			const isFull = sets.length >= SETS_PER_CONTEXT;
			layers = sets.find((set) => !set.data) ?? (isFull ? sets.at(-1) : this._makeLayers(context));
			this._refreshElements(slideHash);
			const masterVideoIds = this._masterVideoIds(slideHash);
			layers?.build(slideHash, data, targets, width, height, master, masterVideoIds, pieces);
		}
		if (!layers) return undefined;
		this.layers.set(context, [layers, ...sets.filter((set) => set !== layers)]);
		return layers;
	},

	/** A graphics card that refuses the programs isn't asked again: the slides are put together on a plain canvas. */
	_makeLayers(this: VectorCompositor, context: RenderContextGl): VectorSlideLayers | undefined {
		try {
			return new VectorSlideLayers(context);
		} catch (error) {
			app.console.error(`VectorCompositor: ${(error as Error).message}`);
			this.refusedContexts.add(context);
			return undefined;
		}
	},

	_isOutdated(this: VectorCompositor, layers: VectorSlideLayers): boolean {
		const { data } = layers;
		return layers.isOutdated() || data !== RenderManager.requestPartById(data!.partId, VectorMode.Slides);
	},

	_invalidateLayers(
		this: VectorCompositor,
		isMeant: (layers: VectorSlideLayers) => boolean = () => true,
	): void {
		for (const set of [...this.layers.values()].flat()) if (set.data && isMeant(set)) set.invalidate();
	},

	/** The canvas of another window may be gone. */
	_dropDisposedLayers(this: VectorCompositor): void {
		for (const [context, sets] of this.layers) {
			if (!context.isDisposed()) continue;
			for (const set of sets) set.dispose();
			this.layers.delete(context);
		}
	},

	/** So that the step to the next slide doesn't wait: one layer at a time, when the page has nothing else to do. */
	_paintNextSlideAhead(this: VectorCompositor, slideHash: string): void {
		this._stopPaintingAhead();
		const next = this._metaPresentation?.getSlideInfo(slideHash)?.next;
		if (next === undefined) return;
		const paint = () => {
			this.cancelPaintingAhead = undefined;
			const data = this.disposed ? undefined : this._drawableData(next);
			if (!data) return;
			this._dropDisposedLayers();
			// The show may not have drawn its first frame yet.
			const own = this._slideShowPresenter._slideRenderer?._context;
			const contexts = new Set(this.layers.keys());
			if (own instanceof RenderContextGl && !own.isDisposed()) contexts.add(own);
			const isLeft = [...contexts].map(
				(context) => this._slideLayers(context, next, data)?.paintNext() ?? false,
			);
			if (isLeft.includes(true)) this._whenIdle(paint);
		};
		this._whenIdle(paint);
	},

	_whenIdle(this: VectorCompositor, callback: () => void): void {
		if (window.requestIdleCallback) {
			const handle = window.requestIdleCallback(callback, { timeout: PATIENCE });
			this.cancelPaintingAhead = () => cancelIdleCallback(handle);
		} else {
			const timer = setTimeout(callback, WITHOUT_IDLE_TIME);
			this.cancelPaintingAhead = () => clearTimeout(timer);
		}
	},

	_stopPaintingAhead(this: VectorCompositor): void {
		this.cancelPaintingAhead?.();
		this.cancelPaintingAhead = undefined;
	},
};
