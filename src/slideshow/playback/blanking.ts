/** An empty screen in the place of the slide, while people are to look at who speaks. What leads on brings the slide back. */

import { _ } from '../../core/translate';
import type { VideoRenderInfo } from '../players/VideoRenderInfo';
import type { SlideShowNavigator } from './SlideShowNavigator';

export const blanking = {
	/** The same colour once more takes it away. */
	toggleBlankScreen(this: SlideShowNavigator, color: 'black' | 'white'): void {
		const { slideShowHandler: handler, blankScreen: before } = this;
		this.endBlankScreen();
		if (before === color) return;
		this.blankScreen = color;
		this.presenter.getCanvas()!.dataset.blank = color;
		this.pausedForBlankScreen = !handler.isAutomaticAdvancePaused;
		if (this.pausedForBlankScreen) handler.toggleAutomaticAdvancePause();
		this.videosBelowBlankScreen = this.playingVideos();
		for (const video of this.videosBelowBlankScreen) video.pause();
		handler.addA11yString(color === 'black' ? _('Black screen') : _('White screen'));
	},

	/** Whether there was one. */
	endBlankScreen(this: SlideShowNavigator): boolean {
		if (!this.blankScreen) return false;
		this.blankScreen = undefined;
		delete this.presenter.getCanvas()?.dataset.blank;
		if (this.pausedForBlankScreen) this.slideShowHandler.toggleAutomaticAdvancePause();
		for (const video of this.videosBelowBlankScreen.splice(0)) video.play(false);
		return true;
	},

	/** On the slide that shows. */
	playingVideos(this: SlideShowNavigator): VideoRenderInfo[] {
		const { _metaPresentation: slides, _slideCompositor: compositor } = this.presenter;
		const hash = slides?.getCurrentSlideHash() ?? '';
		const videos = slides?.getSlideInfo(hash)?.videos ?? [];
		return videos.flatMap((video) => {
			const info = compositor?.getVideoRenderer(hash, video)?.info;
			return info?.playing ? info : [];
		});
	},
};
