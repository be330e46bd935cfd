/** Clicks on the slide: some objects wait for one, a video plays or stops, and any other leads on. */

import type { XY } from '../../geometry/XY';
import type { MapEvents } from '../../map/events';
import type { FollowedVideo } from '../../protocol/slides/following';
import type { MediaInfo } from '../../protocol/slides/show';
import type { VideoPlayer } from '../players/makeVideoRenderer';
import type { SlideShowPresenter } from './SlideShowPresenter';

export const clicks = {
	_onCanvasClick(this: SlideShowPresenter, event: MouseEvent): void {
		const isTaken = this._slideShowNavigator.takesInput() && this._clickObjectAt(this._partAt(event), event);
		if (!isTaken) this._slideShowNavigator.onClick();
	},

	/** Gives the pointer another shape over what a click does something with. */
	_onCanvasPointerMove(this: SlideShowPresenter, event: MouseEvent): void {
		const point = this._placeOf(this._partAt(event));
		const isClickable = this._slideShowNavigator.interactionAt(point) || this._videoAt(point);
		this._slideShowCanvas!.style.cursor = isClickable ? 'pointer' : '';
	},

	/** The place in parts of the slide, which is as large as fits in, in the middle. */
	_partAt(this: SlideShowPresenter, { clientX, clientY }: MouseEvent): XY {
		const canvas = this._slideShowCanvas!;
		const { left, top, width, height } = canvas.getBoundingClientRect();
		const scale = Math.min(width / canvas.width, height / canvas.height);
		const partOf = (place: number, size: number, pixels: number) =>
			(place - size / 2) / (pixels * scale) + 0.5;
		return {
			x: partOf(clientX - left, width, canvas.width),
			y: partOf(clientY - top, height, canvas.height),
		};
	},

	/** From parts of the slide to twips. */
	_placeOf(this: SlideShowPresenter, { x, y }: XY): XY {
		const { docWidth = 0, docHeight = 0 } = this._metaPresentation ?? {};
		return { x: x * docWidth, y: y * docHeight };
	},

	/** Handles a click on the speaker's picture of the slide, which doesn't lead on to the next one. */
	_handlePresenterCanvasClick(
		this: SlideShowPresenter,
		{ relativeX, relativeY }: MapEvents['presentercanvasclick'],
	): void {
		if (relativeX === undefined || relativeY === undefined) return;
		this._clickObjectAt({ x: relativeX, y: relativeY });
	},

	/** Clicks the object or video at this place. False when nothing there wants a click. */
	_clickObjectAt(this: SlideShowPresenter, part: XY, event?: Event): boolean {
		const point = this._placeOf(part);
		return (
			this._slideShowNavigator.tryExecuteInteractionAt(point.x, point.y) || this._clickVideoAt(point, event)
		);
	},

	_videoAt(this: SlideShowPresenter, point: XY): MediaInfo | undefined {
		const { _slideShowNavigator: navigator } = this;
		if (!navigator.takesClicksOnObjects()) return undefined;
		const { videos } = this.getSlideInfo(navigator.currentSlideIndex!) ?? {};
		return videos?.find((video) => navigator.isObjectAt(String(video.id), video, point));
	},

	_clickVideoAt(this: SlideShowPresenter, point: XY, event?: Event): boolean {
		const video = this._videoAt(point);
		const { hash } = this.getSlideInfo(this._slideShowNavigator.currentSlideIndex ?? -1) ?? {};
		const player = video && hash ? this._slideCompositor?.getVideoRenderer(hash, video) : undefined;
		if (player?.handleUserClick(event)) this._tellOfVideo(hash!, video!, player);
		return player !== undefined;
	},

	/** Tells followers where a video is, so that they have it in the same place. */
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
