/** Puts a slide together from what has come of it. What is missing is told in the log, and left out. */

import { app } from '../../core/app';
import type { FieldPlaceholder, SlideInfo } from '../../protocol/slides/show';
import { type AnimatedLayerInfo, type LayerEntry, pageOfBackground } from './arrivals';
import type { LayerDrawing } from './LayerDrawing';
import type { LayerImageInfo } from './LayerRenderer';

const missing = (what: string) => app.console.log(`LayerDrawing: ${what}`);

export const composing = {
	/** As it looks now. Who gets the picture closes it. */
	getAnimatedSlide(this: LayerDrawing, slideIndex: number): ImageBitmap | undefined {
		return this.takePicture(this.compositor.getSlideHash(slideIndex) ?? '');
	},

	takePicture(this: LayerDrawing, slideHash: string): ImageBitmap | undefined {
		// The canvas is read only after composing, which may have replaced a lost one. The
		// transfer takes the picture off the canvas, so nothing is copied and the next slide
		// starts on a blank one.
		this.composeLayers(slideHash);
		if (this.isDisposed()) return undefined;
		return this.offscreenCanvas?.transferToImageBitmap();
	},

	composeLayers(this: LayerDrawing, slideHash: string): void {
		const info = this.infoOf(slideHash);
		if (this.isDisposed() || !info) return;
		// Has to come before any drawing, since what is drawn on a lost context is gone.
		this.renewLostCanvas();
		this.drawBackground(info);
		// Master page, fields and draw page cover each other in this order. The fields already
		// drawn are handed on, or they would be drawn a second time above the master page.
		const drawnFields = this.drawMasterPage(info);
		this.drawTextFields(info, drawnFields);
		this.drawDrawPage(info);
	},

	/** The browser may take the graphics card away, as when the machine wakes up. */
	renewLostCanvas(this: LayerDrawing): void {
		const gl = this.getLayerRendererContext()?.getGl();
		// A context that lacks this method counts as not lost.
		if (!gl || !('isContextLost' in gl) || !gl.isContextLost()) return;
		this.makeCanvas();
		this.enterShownSlide();
	},

	// --- Whether the server has to draw it
	hasBackground(this: LayerDrawing, info: SlideInfo): boolean {
		// A background that is a plain fill needs no picture from the server. Otherwise one must
		// be in the cache.
		return this.layerRenderer?.fillColor(info) || this.backgroundOf(info) !== undefined;
	},

	hasMasterPage(this: LayerDrawing, { masterPage, masterPageObjectsVisibility }: SlideInfo): boolean {
		// A slide that hides the objects of its master page has nothing to wait for.
		return !masterPageObjectsVisibility || this.cachedMasterPages.has(masterPage);
	},

	hasDrawPage(this: LayerDrawing, { hash, empty }: SlideInfo): boolean {
		return empty || this.cachedDrawPages.has(hash);
	},

	backgroundOf(this: LayerDrawing, info: SlideInfo): LayerImageInfo | undefined {
		return this.cachedBackgrounds.get(this.backgroundChecksums.get(pageOfBackground(info)) ?? '');
	},

	// --- Drawing, from back to front
	drawBackground(this: LayerDrawing, info: SlideInfo): void {
		const renderer = this.layerRenderer;
		// Clears even when the background turns out to be missing, so nothing of another slide
		// shines through.
		renderer?.clearCanvas();
		if (!renderer || renderer.fillColor(info)) return;
		const picture = this.backgroundOf(info);
		if (picture) renderer.drawBitmap(picture);
		else missing(`no cached background for slide: ${info.hash}`);
	},

	/** Gives the fields that it had a place for. */
	drawMasterPage(this: LayerDrawing, info: SlideInfo): ReadonlySet<string> {
		const drawnFields = new Set<string>();
		// With the empty set, `drawTextFields` draws each field the slide has.
		if (!info.masterPageObjectsVisibility) return drawnFields;
		const entries = this.cachedMasterPages.get(info.masterPage);
		if (!entries) missing(`No layer cached for master page: ${info.masterPage}`);
		for (const entry of entries ?? []) {
			if (entry.type === 'bitmap') {
				if (!isShownBy(info, entry)) continue;
				this.layerRenderer?.drawBitmap(entry.content as LayerImageInfo);
				// Right after its still picture, so that later layers of the master page lie above
				// the video.
				if (entry.videoId !== undefined) this.drawMasterVideo(info, entry.videoId);
			} else if (entry.type === 'placeholder') {
				const { hash, type } = entry.content as FieldPlaceholder;
				// Counts as drawn only if the slide has brought its text.
				if (this.drawTextField(info, hash)) drawnFields.add(hash);
				else missing(`No content found for text field placeholder, type: ${type}`);
			}
		}
		return drawnFields;
	},

	/** Those that stand nowhere on the master page. */
	drawTextFields(this: LayerDrawing, info: SlideInfo, drawn: ReadonlySet<string>): void {
		if (info.empty) return;
		for (const placeholder of this.slideTextFieldsMap.get(info.hash)?.keys() ?? []) {
			if (!drawn.has(placeholder)) this.drawTextField(info, placeholder);
		}
	},

	drawTextField(this: LayerDrawing, { hash }: SlideInfo, placeholder: string): boolean {
		const checksum = this.slideTextFieldsMap.get(hash)?.get(placeholder);
		const field = this.cachedTextFields.get(checksum ?? '');
		if (field) this.layerRenderer?.drawBitmap(field.content);
		// Tells whether there is a text, not whether it was painted: it is true without a renderer
		// too.
		return field !== undefined;
	},

	drawDrawPage(this: LayerDrawing, { hash, empty }: SlideInfo): void {
		if (empty) return;
		const entries = this.cachedDrawPages.get(hash);
		if (!entries) missing(`No layer cached for draw page: ${hash}`);
		const drawnGifs = new Set<number | string>();
		const drawnVideos = new Set<number | string>();
		const lookOf = (id: number | string) => this.shapeLook(hash, id);
		for (const entry of entries ?? []) {
			if (entry.type === 'bitmap') {
				// Frames with clear places would let the still first frame show through. It stays
				// as long as the player has nothing to draw, or when the layer holds more than the
				// gif.
				const isPlayed = entry.hasOnlyGif && this.playsGif(hash, entry.gifId);
				if (!isPlayed) this.layerRenderer?.drawBitmap(entry.content as LayerImageInfo);
				const { videoId } = entry;
				// Only a video that was really drawn is noted. Another gets its chance in the last
				// pass below.
				if (videoId !== undefined && this.videos.renderVideo(hash, videoId, lookOf(videoId))) {
					drawnVideos.add(videoId);
				}
				if (entry.gifId === undefined) continue;
				// Drawn before the next entry, so objects that lie above the gif still cover it.
				this.drawGifs(hash, (id) => id === entry.gifId);
				drawnGifs.add(entry.gifId);
			} else if (entry.type === 'animated') this.drawTarget(hash, entry.content as AnimatedLayerInfo);
		}
		// What no layer stood for comes on top. With gifs 5 and 7 and a layer only for 7, gif 7 is
		// drawn above that layer and gif 5 after the last one.
		this.videos.render(hash, lookOf, drawnVideos);
		this.drawGifs(hash, (id) => !drawnGifs.has(id));
	},

	/** An effect may have moved it. */
	drawTarget(this: LayerDrawing, slideHash: string, target: AnimatedLayerInfo): void {
		if (!this.layerRenderer || target.type !== 'bitmap') return;
		// An element that isn't valid yet, or none at all, leaves the still picture in its place.
		const element = this.compositor.getAnimatedElement(slideHash, target.hash);
		if (element?.isValid()) element.renderLayer(this.layerRenderer);
		else this.layerRenderer.drawBitmap(target.content);
	},
};

/** A slide with a background of its own covers the video of its master page. */
function isShownBy({ masterVideos = [] }: SlideInfo, { videoId }: LayerEntry): boolean {
	// A layer without a video shows on each slide. One with video 9 is left out where
	// `masterVideos` doesn't list 9, still picture included.
	return videoId === undefined || masterVideos.some(({ id }) => id === videoId);
}
