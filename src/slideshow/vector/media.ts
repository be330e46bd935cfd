/** What plays on slides: videos on them and behind them, and pictures that move. Each shows in the place of its object. */

import { type DrawState, type DrawStates, stateOf } from '../../app/vector/slides/drawStates';
import type { VectorPartData } from '../../app/vector/VectorPartData';
import type { MediaInfo } from '../../protocol/slides/show';
import type { Context } from '../../vector/canvases';
import { GifRenderer2d } from '../players/GifRenderer2d';
import type { VideoPlayer } from '../players/makeVideoRenderer';
import type { Look } from '../presentation/DrawState';
import type { VectorCompositor } from './VectorCompositor';
import type { MediaFrame } from './VectorSlideLayers';

export const media = {
	// --- Who plays

	/** From the start of the transition on. */
	_startMasterVideos(this: VectorCompositor, slideHash: string): void {
		const info = this._metaPresentation?.getSlideInfo(slideHash);
		if (this.renderContext) this.masterVideos.start(info, this.renderContext);
	},

	_enterMedia(this: VectorCompositor, slideHash: string): void {
		const info = this._metaPresentation?.getSlideInfo(slideHash);
		const { renderContext } = this;
		if (!renderContext) return;
		this._startMasterVideos(slideHash);
		this.masterVideos.keepOnly(info?.masterPage ?? '');
		this.videos.enterSlide(slideHash, info, renderContext);
		this._deleteGifs();
		this.gifs = (info?.gifs ?? []).map((gif, i) => {
			const { _slideRenderer } = this._slideShowPresenter;
			const player = new GifRenderer2d(`${slideHash}gif${i}`, renderContext, _slideRenderer);
			player.prepare(gif, this.getDocWidth(), this.getDocHeight());
			player.load();
			return player;
		});
		this.gifsSlideHash = slideHash;
	},

	_deleteGifs(this: VectorCompositor): void {
		for (const player of this.gifs) player.deleteResources();
		this.gifs = [];
	},

	_deleteMedia(this: VectorCompositor): void {
		this.videos.deleteResources();
		this.masterVideos.deleteResources();
		this._deleteGifs();
	},

	/** Those of the slide that is shown, as soon as they have a picture. */
	_playingGifs(this: VectorCompositor, slideHash: string): readonly GifRenderer2d[] {
		return this.gifsSlideHash === slideHash ? this.gifs.filter((player) => player.getDrawable()) : [];
	},

	/** Others of the same master page play on unseen. */
	_masterVideoRenderers(this: VectorCompositor, slideHash: string): VideoPlayer[] {
		const { masterPage = '' } = this._metaPresentation?.getSlideInfo(slideHash) ?? {};
		const shown = this._masterVideoIds(slideHash);
		return this.masterVideos.get(masterPage).filter(({ infoId }) => shown.has(Number(infoId)));
	},

	// --- On the graphics card

	/** By object. One that has no picture yet shows its still one. */
	_mediaFrames(this: VectorCompositor, slideHash: string, data: VectorPartData): Map<number, MediaFrame> {
		const frames = new Map<number, MediaFrame>();
		const add = (id: MediaInfo['id'] | undefined, frame: MediaFrame | null | undefined) => {
			if (frame) frames.set(Number(id), frame);
		};
		for (const video of this._metaPresentation?.getSlideInfo(slideHash)?.videos ?? []) {
			if (data.objects.has(Number(video.id)))
				add(video.id, this.videos.get(slideHash, video)?.currentFrame());
		}
		for (const player of this._masterVideoRenderers(slideHash)) add(player.infoId, player.currentFrame());
		for (const player of this._playingGifs(slideHash)) {
			const { infoId, info } = player;
			const source = player.getDrawable();
			if (source && info?.pos2d) {
				add(infoId, { source, edges: info.pos2d, mirror: info.mirror, isWhole: true });
			}
		}
		return frames;
	},

	// --- On the plain canvas

	/** Drawn right after their objects, by whose ids they go. */
	_mediaOverShapes(
		this: VectorCompositor,
		slideHash: string,
		data: VectorPartData,
		states: DrawStates | undefined,
	): Map<number, (context: Context) => void> {
		const steps = new Map<number, (context: Context) => void>();
		const add = (id: MediaInfo['id'] | undefined, draw: (look: Look | undefined) => void) => {
			steps.set(Number(id), (context) => {
				context.save();
				// Players count in pixels, and know the state of the object themselves.
				context.resetTransform();
				context.globalAlpha = 1;
				draw(mediaLook(data, Number(id), states));
				context.restore();
			});
		};
		for (const id of this.videos.shapeIds(slideHash)) {
			add(id, (look) => this.videos.renderVideo(slideHash, id, look));
		}
		for (const player of this._masterVideoRenderers(slideHash)) add(player.infoId, () => player.render());
		for (const player of this._playingGifs(slideHash)) add(player.infoId, (look) => player.render(look));
		return steps;
	},

	/** Pictures that move may be clear where their still ones aren't. */
	_statesBelowMedia(
		this: VectorCompositor,
		slideHash: string,
		data: VectorPartData,
		states: DrawStates | undefined,
	): DrawStates | undefined {
		const gifs = this._playingGifs(slideHash);
		if (!gifs.length) return states;
		const below = new Map<number, DrawState>(states);
		for (const { infoId } of gifs) {
			const id = Number(infoId);
			below.set(id, { ...(states && stateOf(data, id, states)), alpha: 0 });
		}
		return below;
	},
};

function mediaLook(data: VectorPartData, id: number, states: DrawStates | undefined): Look | undefined {
	const state = states && stateOf(data, id, states);
	if (!state) return undefined;
	const { slideWidth, slideHeight } = data;
	return { state: { ...state, transform: state.transform?.toArray() }, slideWidth, slideHeight };
}
