/** The videos behind slides. They play on as long as a show stays on slides of the same master page. */

import type { SlideInfo } from '../../protocol/slides/show';
import type { RenderContext } from '../context/RenderContext';
import { loadVideo, type Stage, type VideoPlayer } from './makeVideoRenderer';

export class MasterVideos {
	/** By the hashes of the master pages. */
	readonly renderers = new Map<string, VideoPlayer[]>();

	constructor(private readonly stage: Stage) {}

	/** Those that the slide shows, from their beginning. False when all of them play already. */
	start(slideInfo: SlideInfo | undefined, context: RenderContext): boolean {
		const { masterPage = '', masterVideos = [] } = slideInfo ?? {};
		const players = this.get(masterPage);
		const missing = masterVideos.filter(({ id }) => !players.some(({ infoId }) => infoId === id));
		if (!missing.length) return false;
		for (const video of missing) {
			const player = loadVideo(`${masterPage}${players.length}`, video, context, this.stage);
			player.play();
			players.push(player);
		}
		this.renderers.set(masterPage, players);
		return true;
	}

	keepOnly(masterHash: string): void {
		for (const [hash, players] of this.renderers) {
			if (hash === masterHash) continue;
			for (const player of players) player.deleteResources();
			this.renderers.delete(hash);
		}
	}

	has(masterHash: string): boolean {
		return this.renderers.has(masterHash);
	}

	get(masterHash: string): VideoPlayer[] {
		return this.renderers.get(masterHash) ?? [];
	}

	presentedFrames(masterHash: string): number {
		return this.get(masterHash).reduce((sum, player) => sum + player.getPresentedFrames(), 0);
	}

	isPlayer(sId: string): boolean {
		return [...this.renderers.values()].flat().some((player) => player.sId === sId);
	}

	deleteResources(): void {
		for (const player of [...this.renderers.values()].flat()) player.deleteResources();
		this.renderers.clear();
	}
}
