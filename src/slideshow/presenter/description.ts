/** What the server says of the presentation, at the beginning of a show and whenever somebody changes the slides meanwhile. */

import { RenderManager } from '../../app/tiles/RenderManager';
import { app } from '../../core/app';
import type { MapEvents } from '../../map/events';
import { getPresentationInfo, type PresentationInfo, type SlideInfo } from '../../protocol/slides/show';
import { LayersCompositor } from '../layers/LayersCompositor';
import { MetaPresentation } from '../presentation/MetaPresentation';
import { VectorCompositor } from '../vector/VectorCompositor';
import type { SlideShowPresenter } from './SlideShowPresenter';

export const description = {
	onSlideShowInfo(this: SlideShowPresenter, info: PresentationInfo): void {
		app.console.debug('SlideShow: received information about presentation');
		const { _slideShowNavigator: navigator, _slideShowHandler: handler } = this;
		const isStart = this._startingPresentation;
		if (!isStart && this._presentationInfo && differOnlyInNotes(this._presentationInfo, info)) {
			// Only the presenter's console shows them: what moves goes on.
			this._presentationInfo = info;
			this._presentationInfoChanged = false;
			return;
		}
		// It belongs to the slides as they were.
		if (!isStart) handler.skipTransition();
		const keepsEffects = !isStart && !this._isFollowing && navigator.isOnCurrentSlide;
		const shown = this._metaPresentation?.getSlideHash(navigator.wantedSlideIndex ?? -1);
		this._presentationInfo = info;
		this._presentationInfoChanged = false;
		if (!info.slides.length || !this._slideShowCanvas) return;
		this._describeSlides(info);
		this._fitCanvas();
		if (isStart) this.startLoader();
		else this._startSlide = this._findSlide(shown);
		// Its place counts: for a moment, the two may know of different slides.
		const leaderSlide = this._isFollowing ? navigator.getLeaderSlide() : -1;
		if (this.getSlideInfo(leaderSlide)) this._startSlide = leaderSlide;
		// Somebody may have deleted it since the show was begun.
		const isSame = this.getSlideInfo(this._startSlide)?.hash === shown;
		const played = keepsEffects && isSame ? () => handler.getPlayedEffects() : undefined;
		navigator.enable();
		if (navigator.isBehindSlides) navigator.currentSlideIndex = this._startSlide;
		else navigator.startPresentation(this._startSlide, this._canvasLoader === null, played);
	},

	_describeSlides(this: SlideShowPresenter, info: PresentationInfo): void {
		const { _slideShowNavigator: navigator, _slideShowHandler: handler } = this;
		this._chooseCompositor();
		if (this._metaPresentation) {
			this._metaPresentation.update(info);
		} else {
			this._metaPresentation = new MetaPresentation(
				info,
				(slide) => handler.makeAnimations(slide),
				navigator,
			);
			handler.setMetaPresentation(this._metaPresentation);
		}
		this._slideCompositor!.setMetaPresentation(this._metaPresentation);
		this._slideCompositor!.onUpdatePresentationInfo();
	},

	/** Slides come from where the editor has them: from their objects, or as pictures of the server. */
	_chooseCompositor(this: SlideShowPresenter): void {
		const Compositor = RenderManager.drawsSlidesFromVectors() ? VectorCompositor : LayersCompositor;
		if (this._slideCompositor instanceof Compositor) return;
		this._slideCompositor?.deleteResources();
		this._slideCompositor?.removeHooks();
		this._slideCompositor = new Compositor(this);
		// Its effects change what the other one draws.
		this._metaPresentation = null;
	},

	/** Gives the canvas the size of the slides, but only where it has another one: setting it empties a canvas. */
	_fitCanvas(this: SlideShowPresenter): void {
		const canvas = this._slideShowCanvas!;
		const [width, height] = this._slideCompositor!.getCanvasSize();
		if (canvas.width !== width) canvas.width = width;
		if (canvas.height !== height) canvas.height = height;
	},

	/** The index of the slide, or of the first one that shows if it was deleted. */
	_findSlide(this: SlideShowPresenter, hash: string | undefined): number {
		const index = this._presentationInfo!.slides.findIndex((slide) => slide.hash === hash);
		if (index >= 0) return index;
		const first = this.getNextVisibleSlide(-1);
		return first < this._getSlidesCount() ? first : 0;
	},

	onUpdateParts(this: SlideShowPresenter): void {
		if (this._checkAlreadyPresenting() && !this._startingPresentation) this.onSlideShowInfoChanged();
	},

	/** Asks for the presentation once more. The answer to a request that is on its way tells of this change, too. */
	onSlideShowInfoChanged(this: SlideShowPresenter): void {
		if (this._presentationInfoChanged) return;
		this._presentationInfoChanged = true;
		app.socket.sendMessage(getPresentationInfo);
	},

	/** Asks for the presentation again after a break of the connection, which may have cost an answer. */
	_onStatusIndicator(this: SlideShowPresenter, { statusType }: MapEvents['statusindicator']): void {
		if (statusType !== 'reconnected' || !this._checkAlreadyPresenting()) return;
		this._presentationInfoChanged = false;
		this.onSlideShowInfoChanged();
	},

	// --- The slides, by their place among all of them

	getSlideInfo(this: SlideShowPresenter, index: number): SlideInfo | undefined {
		return this._presentationInfo?.slides[index];
	},

	_getSlidesCount(this: SlideShowPresenter): number {
		return this._presentationInfo?.slides.length ?? 0;
	},

	_getRepeatDuration(this: SlideShowPresenter): number {
		return this._presentationInfo?.loopAndRepeatDuration ?? 0;
	},

	/** A slide that there isn't counts as hidden. */
	isSlideHidden(this: SlideShowPresenter, index: number): boolean {
		return this.getSlideInfo(index)?.hidden ?? !this.getSlideInfo(index);
	},

	getVisibleSlidesCount(this: SlideShowPresenter): number {
		return this._presentationInfo?.slides.filter(({ hidden }) => !hidden).length ?? 0;
	},

	/** The index of the next slide that isn't hidden; behind the last one, the number of slides. */
	getNextVisibleSlide(this: SlideShowPresenter, index: number): number {
		const count = this._getSlidesCount();
		let next = index + 1;
		while (next < count && this.isSlideHidden(next)) next++;
		return next;
	},

	getVisibleIndex(this: SlideShowPresenter, index: number): number {
		const before = this._presentationInfo?.slides.slice(0, index) ?? [];
		return before.filter(({ hidden }) => !hidden).length;
	},

	getNotes(this: SlideShowPresenter, index: number): string | null {
		return this.getSlideInfo(index)?.notes ?? null;
	},

	getNotesHtml(this: SlideShowPresenter, index: number): string | null {
		return this.getSlideInfo(index)?.notesHtml || null;
	},
};

/** False for two equal descriptions: a show that asks once more wants to see its slide anew. */
function differOnlyInNotes(before: PresentationInfo, now: PresentationInfo): boolean {
	const notesOf = ({ slides }: PresentationInfo) =>
		JSON.stringify(slides.map(({ notes, notesHtml }) => [notes, notesHtml]));
	const restOf = ({ slides, docWidth, docHeight, isEndless, loopAndRepeatDuration }: PresentationInfo) => {
		const shown = slides.map((slide) => ({ ...slide, notes: undefined, notesHtml: undefined }));
		return JSON.stringify([shown, docWidth, docHeight, isEndless, loopAndRepeatDuration]);
	};
	return notesOf(before) !== notesOf(now) && restOf(before) === restOf(now);
}
