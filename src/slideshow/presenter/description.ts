/** What the server says of the presentation, at the beginning of a show and whenever somebody changes the slides meanwhile. */

import { app } from '../../core/app';
import { getPresentationInfo, type PresentationInfo, type SlideInfo } from '../../protocol/slides/show';
import { LayersCompositor } from '../layers/LayersCompositor';
import { MetaPresentation } from '../presentation/MetaPresentation';
import type { SlideShowPresenter } from './SlideShowPresenter';

export const description = {
	onSlideShowInfo(this: SlideShowPresenter, info: PresentationInfo): void {
		app.console.debug('SlideShow: received information about presentation');
		this._presentationInfo = info;
		if (!info.slides.length || !this._slideShowCanvas) return;
		const isRestart = this._presentationInfoChanged;
		this._presentationInfoChanged = false;
		const { _slideShowNavigator: navigator, _slideShowHandler: handler } = this;
		const shown = this._metaPresentation?.getCurrentSlideHash();
		this._slideCompositor ??= new LayersCompositor(this);
		if (this._metaPresentation) {
			this._metaPresentation.update(info);
		} else {
			this._metaPresentation = new MetaPresentation(info, handler, navigator);
			handler.setMetaPresentation(this._metaPresentation);
		}
		this._slideCompositor.setMetaPresentation(this._metaPresentation);
		this._slideCompositor.onUpdatePresentationInfo();
		// The first slide is still on its way, and comes as it is now.
		if (isRestart && this._canvasLoader) return;
		[this._slideShowCanvas.width, this._slideShowCanvas.height] = this._slideCompositor.getCanvasSize();
		if (isRestart)
			this._startSlide = Math.max(
				0,
				info.slides.findIndex(({ hash }) => hash === shown),
			);
		else this.startLoader();
		navigator.enable();
		navigator.startPresentation(this._startSlide, isRestart);
	},

	onUpdateParts(this: SlideShowPresenter): void {
		if (!this._checkAlreadyPresenting() || !this._presentationInfo || this._presentationInfoChanged) return;
		this._presentationInfoChanged = true;
		app.socket.sendMessage(getPresentationInfo);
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

	/** So is one that there isn't. */
	isSlideHidden(this: SlideShowPresenter, index: number): boolean {
		return this.getSlideInfo(index)?.hidden ?? !this.getSlideInfo(index);
	},

	getVisibleSlidesCount(this: SlideShowPresenter): number {
		return this._presentationInfo?.slides.filter(({ hidden }) => !hidden).length ?? 0;
	},

	/** Behind the last one, the number of slides. */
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
