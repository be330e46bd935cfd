/**
 * Videos on slides and behind them. Each is drawn right above the layer that has a picture of it. What only has videos behind
 * it that move is split at them into still pictures: who draws it then needs only these, and not all layers for each frame.
 */

import type { MediaInfo, SlideInfo, SlideLayerInfo } from '../../protocol/slides/show';
import type { VideoPlayer } from '../players/makeVideoRenderer';
import type { LayerDrawing } from './LayerDrawing';

export type SlidePart = { image: ImageBitmap } | { video: VideoPlayer };

export const videos = {
	/** The videos of a master page play from the start of the transition on. */
	startMasterVideos(this: LayerDrawing, slideHash: string): void {
		const context = this.getLayerRendererContext();
		const info = this.infoOf(slideHash);
		if (!context || !info || this.isDisposed()) return;
		if (this.masterVideos.start(info, context)) this.noteLayer(info, 'MasterPage');
	},

	enterVideos(this: LayerDrawing, slideHash: string): void {
		const context = this.getLayerRendererContext();
		if (!context || this.isDisposed()) return;
		const info = this.infoOf(slideHash);
		this.startMasterVideos(slideHash);
		this.masterVideos.keepOnly(info?.masterPage ?? '');
		this.videos.enterSlide(slideHash, info, context);
	},

	deleteVideos(this: LayerDrawing): void {
		this.videos.deleteResources();
		this.masterVideos.deleteResources();
	},

	getVideoRenderer(this: LayerDrawing, slideHash: string, video: MediaInfo): VideoPlayer | undefined {
		return this.videos.get(slideHash, video);
	},

	pauseVideos(this: LayerDrawing, slideHash: string): void {
		this.videos.pause(slideHash);
	},

	// --- Behind slides

	hasMasterVideos(this: LayerDrawing, slideIndex: number): boolean {
		const { masterPage = '', masterVideos = [] } = this.infoAt(slideIndex) ?? {};
		return masterVideos.length > 0 && this.masterVideos.has(masterPage);
	},

	getMasterVideoFrames(this: LayerDrawing, slideIndex: number): number {
		return this.masterVideos.presentedFrames(this.infoAt(slideIndex)?.masterPage ?? '');
	},

	isMasterVideo(this: LayerDrawing, id: string): boolean {
		return this.masterVideos.isPlayer(id);
	},

	drawMasterVideo(this: LayerDrawing, { masterPage }: SlideInfo, id: MediaInfo['id']): void {
		for (const video of this.masterVideos.get(masterPage)) {
			if (video.infoId !== id) continue;
			if (this.slideParts) this.slideParts.push(...this.takeImagePart(), { video });
			else video.render();
		}
	},

	/** From back to front. */
	getSlideParts(this: LayerDrawing, slideIndex: number): SlidePart[] {
		const parts: SlidePart[] = [];
		this.slideParts = parts;
		this.composeLayers(this.compositor.getSlideHash(slideIndex) ?? '');
		this.slideParts = undefined;
		return [...parts, ...this.takeImagePart()];
	},

	/** What is drawn from here on lies on a clear canvas. */
	takeImagePart(this: LayerDrawing): SlidePart[] {
		return this.offscreenCanvas && !this.isDisposed()
			? [{ image: this.offscreenCanvas.transferToImageBitmap() }]
			: [];
	},

	// --- Whether still pictures are out of date

	noteLayer(this: LayerDrawing, { hash, masterPage }: SlideInfo, group: SlideLayerInfo['group']): void {
		const page = group === 'MasterPage' || group === 'Background' ? masterPage : hash;
		this.layersVersions.set(page, (this.layersVersions.get(page) ?? 0) + 1);
	},

	/** Grows with each change of the slide's own layers, and of those of its master page. */
	getLayersVersion(this: LayerDrawing, slideHash: string): number {
		const { layersVersions, allLayersVersion } = this;
		const masterPage = this.infoOf(slideHash)?.masterPage ?? '';
		return allLayersVersion + (layersVersions.get(slideHash) ?? 0) + (layersVersions.get(masterPage) ?? 0);
	},
};
