/** Clicks on the slide: some objects wait for one, a video plays or stops, and any other leads on. */

import type { MapEvents } from '../../map/events';
import type { FollowedVideo } from '../../protocol/slides/following';
import type { MediaInfo } from '../../protocol/slides/show';
import type { VideoPlayer } from '../players/makeVideoRenderer';
import type { SlideShowPresenter } from './SlideShowPresenter';

export const clicks = {
	_onCanvasClick(this: SlideShowPresenter, event: MouseEvent): void {
		const canvas = this._slideShowCanvas!;
		const { left, top, width, height } = canvas.getBoundingClientRect();
		// The slide is as large as fits in, in the middle.
		const scale = Math.min(width / canvas.width, height / canvas.height);
		const partOf = (place: number, size: number, pixels: number) =>
			(place - size / 2) / (pixels * scale) + 0.5;
		const x = partOf(event.clientX - left, width, canvas.width);
		const y = partOf(event.clientY - top, height, canvas.height);
		const isTaken = this._slideShowNavigator.takesInput() && this._clickObjectAt(x, y, event);
		if (!isTaken) this._slideShowNavigator.onClick();
	},

	/** On the speaker's picture of the slide, which leads nowhere else. */
	_handlePresenterCanvasClick(
		this: SlideShowPresenter,
		{ relativeX, relativeY }: MapEvents['presentercanvasclick'],
	): void {
		if (relativeX !== undefined && relativeY !== undefined) this._clickObjectAt(relativeX, relativeY);
	},

	/** The place is given in parts of the slide. False when nothing there wants a click. */
	_clickObjectAt(this: SlideShowPresenter, x: number, y: number, event?: Event): boolean {
		const { docWidth = 0, docHeight = 0 } = this._presentationInfo ?? {};
		const isTaken = this._slideShowNavigator.tryExecuteInteractionAt(x * docWidth, y * docHeight);
		return isTaken || this._clickVideoAt(x, y, event);
	},

	_clickVideoAt(this: SlideShowPresenter, x: number, y: number, event?: Event): boolean {
		const { _slideShowNavigator: navigator, _metaPresentation: slides } = this;
		const { isBehindSlides, currentSlideIndex = -1 } = navigator;
		const info = slides?.getSlideInfoByIndex(currentSlideIndex);
		if (!slides || !info || isBehindSlides || this._slideShowHandler.isTransitionPlaying()) return false;
		const [across, down] = [x * slides.getDocWidth(), y * slides.getDocHeight()];
		const video = info.videos?.find((video) => isPointInVideoArea(video, across, down));
		const player = video && this._slideCompositor?.getVideoRenderer(info.hash, video);
		if (player?.handleUserClick(event)) this._tellOfVideo(info.hash, video!, player);
		return player !== undefined;
	},

	/** Who follows this view has it in the same place. */
	_tellOfVideo(
		this: SlideShowPresenter,
		slideHash: string,
		{ id: videoId }: MediaInfo,
		player: VideoPlayer,
	): void {
		const element = player.info?.videoElement;
		if (!element) return;
		const step: FollowedVideo = { slideHash, videoId, playing: !element.paused, time: element.currentTime };
		this.sendSlideShowFollowMessage('followvideo', step);
	},
};

function isPointInVideoArea({ x, y, width, height }: MediaInfo, across: number, down: number): boolean {
	return across >= x && across <= x + width && down >= y && down <= y + height;
}
