/**
 * Which slide the server is asked for. Whoever steps on quickly passes slides by: only the last one is fetched. The one
 * behind the slide that is shown comes ahead. Nobody waits in vain: what has failed is asked for once more, and then the
 * show goes on without it.
 */

import { app } from '../../core/app';
import { getSlide, type SlideInfo } from '../../protocol/slides/show';
import type { LayerDrawing } from './LayerDrawing';

/** Milliseconds. */
const WAIT = 500;
/** Each takes some 8 MB at full size; they are put together again from what has come. */
const MOST_PICTURES = 16;

export const requests = {
	/** Calls back once the slide has its picture, or can't get one. */
	requestSlide(this: LayerDrawing, slideNumber: number, callback: () => void): void {
		const hash = this.compositor.getSlideHash(slideNumber) ?? '';
		if (this.infoOf(hash) && !this.isDisposed()) {
			this.callers.set(hash, [...(this.callers.get(hash) ?? []), callback]);
		}
		this.requestSlideImpl(hash);
	},

	requestSlideImpl(this: LayerDrawing, slideHash: string, prefetch = false): void {
		if (this.isDisposed()) return;
		const info = this.infoOf(slideHash);
		if (!info) {
			const reason = `No info for requested slide: hash: ${slideHash}`;
			app.console.log(`LayerDrawing.requestSlideImpl: ${reason}`);
			return;
		}
		if (this.slideCache.has(slideHash)) {
			if (!prefetch) this.finish(info);
			return;
		}
		if (!prefetch && slideHash === this.prefetchedSlideHash) {
			this.prefetchedSlideHash = undefined;
			this.requestedSlideHash = slideHash;
		}
		const { nextRequestedSlideHash, nextPrefetchedSlideHash } = this;
		const pending = [this.pendingSlideHash, nextRequestedSlideHash, nextPrefetchedSlideHash];
		if (pending.includes(slideHash)) return;
		if (this.pendingSlideHash !== undefined || this.slideRequestTimeout !== undefined) {
			if (!prefetch || this.slideRequestTimeout === undefined) this.requestLater(slideHash, prefetch);
			return;
		}
		if (prefetch) this.prefetchedSlideHash = slideHash;
		else this.requestedSlideHash = slideHash;
		this.isSecondTry = this.isAnswerOutdated = false;
		this.requestSlideFromServer(info);
	},

	/** In the place of the one that has waited so far. */
	requestLater(this: LayerDrawing, slideHash: string, prefetch: boolean): void {
		clearTimeout(this.slideRequestTimeout);
		this.nextRequestedSlideHash = prefetch ? undefined : slideHash;
		this.nextPrefetchedSlideHash = prefetch ? slideHash : undefined;
		this.slideRequestTimeout = setTimeout(() => {
			this.slideRequestTimeout = undefined;
			this.nextRequestedSlideHash = this.nextPrefetchedSlideHash = undefined;
			const isOnlyAhead = prefetch && !this.callers.has(slideHash);
			if (this.compositor.isSlideShowPlaying()) this.requestSlideImpl(slideHash, isOnlyAhead);
		}, WAIT);
	},

	/** The server leaves out what other slides have brought already. */
	requestSlideFromServer(this: LayerDrawing, info: SlideInfo): void {
		this.makeRoomFor(info);
		const hasBackground = this.hasBackground(info);
		const hasMasterPage = this.hasMasterPage(info);
		if (hasBackground && hasMasterPage && this.hasDrawPage(info)) {
			this.complete(info.hash, true);
			return;
		}
		if (this.requestedSlideHash) this.map.fire('handleslideshowprogressbar', { isVisible: true });
		app.socket.sendMessage(
			getSlide.write({
				hash: info.hash,
				part: info.part,
				width: this.canvasWidth,
				height: this.canvasHeight,
				renderBackground: hasBackground ? 0 : 1,
				renderMasterPage: hasMasterPage ? 0 : 1,
				devicePixelRatio: window.devicePixelRatio || 1,
				compressedLayers: 0,
			}),
		);
	},

	/** A slide may be larger than the presentation says. What was drawn for the smaller canvas won't fit. */
	makeRoomFor(this: LayerDrawing, { slideWidth, slideHeight }: SlideInfo): void {
		const { compositor } = this;
		if (slideWidth <= compositor.getDocWidth() && slideHeight <= compositor.getDocHeight()) return;
		compositor.setDocWidth(slideWidth);
		compositor.setDocHeight(slideHeight);
		const size = this.getCanvasSize().join();
		this.onUpdatePresentationInfo();
		if (this.getCanvasSize().join() === size) return;
		this.invalidateAll();
		this.isAnswerOutdated = false;
	},

	/** All pictures of a slide have come, or the server can't draw it. */
	onSlideRenderingComplete(
		this: LayerDrawing,
		event: { success: boolean; message?: { slideHash?: string } },
	): void {
		if (this.isDisposed()) return;
		if (this.isTransitionActive) {
			this.queuedLayers.push(() => this.onSlideRenderingComplete(event));
			return;
		}
		const { success, message } = event;
		const hash = this.pendingSlideHash;
		// An answer that came late is for a slide that nobody waits for any more.
		if (hash === undefined || (message?.slideHash && message.slideHash !== hash)) return;
		this.complete(hash, success);
	},

	complete(this: LayerDrawing, hash: string, success: boolean): void {
		const isWanted = hash === this.requestedSlideHash || this.callers.has(hash);
		if (this.isAnswerOutdated || (!success && isWanted && !this.isSecondTry)) {
			this.isSecondTry ||= !success;
			this.askAgain();
			return;
		}
		const info = this.infoOf(hash);
		if (!success || !info) {
			this.giveUp(hash);
			return;
		}
		this.requestedSlideHash = this.prefetchedSlideHash = undefined;
		if (isWanted) this.finish(info);
		else this.map.fire('handleslideshowprogressbar', { isVisible: false });
	},

	/** The answer is out of date, or was lost with the connection. */
	askAgain(this: LayerDrawing): void {
		const hash = this.pendingSlideHash;
		if (hash === undefined || this.isDisposed()) return;
		this.isAnswerOutdated = false;
		const info = this.infoOf(hash);
		if (info) {
			this.forgetLayersOf(info);
			this.requestSlideFromServer(info);
		} else {
			// It was deleted.
			this.giveUp(hash);
		}
	},

	/** The show goes on without the slide. */
	giveUp(this: LayerDrawing, slideHash: string): void {
		const info = this.infoOf(slideHash);
		const reason = `rendering failed for slide: ${info?.index}`;
		app.console.debug(`LayerDrawing.onSlideRenderingComplete: ${reason}`);
		if (info) this.forgetLayersOf(info);
		this.requestedSlideHash = this.prefetchedSlideHash = undefined;
		this.map.fire('handleslideshowprogressbar', { isVisible: false });
		this.callBack(slideHash);
	},

	/** Of an answer that has broken off, only some have come: nobody may take them for all. */
	forgetLayersOf(this: LayerDrawing, { hash, masterPage }: SlideInfo): void {
		this.cachedDrawPages.delete(hash);
		this.cachedMasterPages.delete(masterPage);
	},

	finish(this: LayerDrawing, { hash, next }: SlideInfo): void {
		this.map.fire('handleslideshowprogressbar', { isVisible: false });
		if (!this.offscreenCanvas) {
			app.console.log('LayerDrawing.onSlideRenderingComplete: no offscreen canvas available.');
			return;
		}
		const { slideCache } = this;
		const picture = slideCache.get(hash) ?? this.takePicture(hash);
		// The one that is used last comes last.
		slideCache.invalidate(hash);
		if (picture) slideCache.set(hash, picture);
		if (slideCache.renderedSlides.size > MOST_PICTURES) {
			const [[oldest, unused]] = slideCache.renderedSlides;
			slideCache.invalidate(oldest);
			unused.close();
		}
		this.callBack(hash);
		if (next !== undefined && !slideCache.has(next)) this.requestSlideImpl(next, true);
	},

	callBack(this: LayerDrawing, slideHash: string): void {
		const callers = this.callers.get(slideHash) ?? [];
		this.callers.delete(slideHash);
		for (const callback of callers) callback();
	},

	forgetRequests(this: LayerDrawing): void {
		clearTimeout(this.slideRequestTimeout);
		this.slideRequestTimeout = undefined;
		this.requestedSlideHash = this.prefetchedSlideHash = undefined;
		this.nextRequestedSlideHash = this.nextPrefetchedSlideHash = undefined;
		this.callers.clear();
	},
};
