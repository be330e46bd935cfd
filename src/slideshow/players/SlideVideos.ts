/** The videos that stand on slides. They begin when somebody clicks on them, or an effect says so. */

import type { MediaInfo, SlideInfo } from '../../protocol/slides/show';
import type { RenderContext } from '../context/RenderContext';
import type { Look } from '../presentation/DrawState';
import { loadVideo, type Stage, type VideoPlayer } from './makeVideoRenderer';

interface SlideVideo {
	/** As it was described when its player was made. */
	description: string;
	player: VideoPlayer;
}

export class SlideVideos {
	/** By the hashes of the slides. */
	private readonly videos = new Map<string, SlideVideo[]>();

	constructor(private readonly stage: Stage) {}

	/** The slide shows now, or somebody has changed it meanwhile. A video that is there already goes on. */
	enterSlide(slideHash: string, slideInfo: SlideInfo | undefined, context: RenderContext): void {
		const known = this.videosOf(slideHash);
		const videos = (slideInfo?.videos ?? []).map((video): SlideVideo => {
			const description = JSON.stringify(video);
			const same = known.find((other) => other.description === description);
			if (same) return same;
			return { description, player: loadVideo(`${slideHash}video${video.id}`, video, context, this.stage) };
		});
		this.videos.set(slideHash, videos);
		for (const video of known) if (!videos.includes(video)) video.player.deleteResources();
	}

	private videosOf(slideHash: string): SlideVideo[] {
		return this.videos.get(slideHash) ?? [];
	}

	get(slideHash: string, { id }: Pick<MediaInfo, 'id'>): VideoPlayer | undefined {
		return this.videosOf(slideHash).find(({ player }) => player.infoId === id)?.player;
	}

	shapeIds(slideHash: string): MediaInfo['id'][] {
		return this.videosOf(slideHash).map(({ player }) => player.infoId!);
	}

	/** False when the shape has no video. */
	renderVideo(slideHash: string, shapeId: MediaInfo['id'], look?: Look): boolean {
		const player = this.get(slideHash, { id: shapeId });
		player?.render(look);
		return player !== undefined;
	}

	render(
		slideHash: string,
		lookOf: (shapeId: MediaInfo['id']) => Look | undefined,
		drawnWithLayer: ReadonlySet<MediaInfo['id']>,
	): void {
		for (const id of this.shapeIds(slideHash)) {
			if (!drawnWithLayer.has(id)) this.renderVideo(slideHash, id, lookOf(id));
		}
	}

	pause(slideHash: string): void {
		for (const { player } of this.videosOf(slideHash)) player.pause();
	}

	deleteResources(): void {
		for (const { player } of [...this.videos.values()].flat()) player.deleteResources();
		this.videos.clear();
	}
}
