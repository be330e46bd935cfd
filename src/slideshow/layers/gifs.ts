/** Pictures that move on the slide that is shown. Each is drawn right above the layer that has its first frame. */

import { makeGifRenderer } from '../players/makeGifRenderer';
import type { Look } from '../presentation/DrawState';
import type { LayerDrawing } from './LayerDrawing';

export const gifs = {
	/** Those of slides that were left stop: a show draws anew for each frame of them. */
	enterGifs(this: LayerDrawing, slideHash: string): void {
		this.deleteGifs();
		const context = this.getLayerRendererContext();
		const { compositor } = this;
		if (!context || this.isDisposed()) return;
		const { _slideRenderer } = compositor._slideShowPresenter;
		const players = (this.infoOf(slideHash)?.gifs ?? []).map((gif, i) => {
			const player = makeGifRenderer(`${slideHash}gif${i}`, context, _slideRenderer);
			player.prepare(gif, compositor.getDocWidth(), compositor.getDocHeight());
			player.load();
			return player;
		});
		if (players.length) this.gifRenderers.set(slideHash, players);
	},

	deleteGifs(this: LayerDrawing): void {
		for (const player of [...this.gifRenderers.values()].flat()) player.deleteResources();
		this.gifRenderers.clear();
	},

	drawGifs(this: LayerDrawing, slideHash: string, isMeant: (id: number | string) => boolean): void {
		for (const player of this.gifRenderers.get(slideHash) ?? []) {
			const { infoId = '' } = player;
			if (isMeant(infoId)) player.render(this.shapeLook(slideHash, infoId));
		}
	},

	/** Its frames may be clear where the first one isn't. */
	playsGif(this: LayerDrawing, slideHash: string, id: number | string | undefined): boolean {
		const players = this.gifRenderers.get(slideHash) ?? [];
		return players.some((player) => player.infoId === id && player.getDrawable() !== null);
	},

	/** As an effect has the object now, if there is one. */
	shapeLook(this: LayerDrawing, slideHash: string, shapeId: number | string): Look | undefined {
		const { compositor } = this;
		const element = compositor.getAnimatedElement(slideHash, String(shapeId));
		if (!element?.isValid()) return undefined;
		const [slideWidth, slideHeight] = [compositor.getDocWidth(), compositor.getDocHeight()];
		return { state: element.getDrawState(), slideWidth, slideHeight };
	},
};
