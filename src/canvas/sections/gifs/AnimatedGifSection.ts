/**
 * Plays a picture that moves over the slide, whose tiles have its first frame. There is one for each picture in sight;
 * `AnimatedGifManager` knows which.
 */

import { type GifFrame, GifFrameSource } from '../../../app/gifs/GifFrameSource';
import type { Pane } from '../../../app/view/panes';
import { app } from '../../../core/app';
import type { MediaInfo } from '../../../protocol/slides/show';
import { CanvasSectionObject } from '../../CanvasSectionObject';
import { CSections } from '../../CSections';

export interface ShownGif extends Pick<MediaInfo, 'id' | 'url'> {
	/** The slide, and the list that it is in. */
	part: string;
	mode: number;
}

export abstract class AnimatedGifSection<Gif extends ShownGif = ShownGif> extends CanvasSectionObject {
	override boundToSection = CSections.Tiles.name;
	override interactable = false;
	private readonly source: GifFrameSource;

	constructor(protected readonly gif: Gif) {
		super(AnimatedGifSection.nameOf(gif), CSections.AnimatedGif);
		this.source = new GifFrameSource(gif.url, () => this.onFrame());
	}

	/** Whatever is different about the picture: it then begins anew. */
	static nameOf(gif: ShownGif): string {
		return `animated gif ${JSON.stringify(gif)}`;
	}

	/** The slide looks different now. */
	outdate(): void {}

	/** The place of the slide's corner is that in the section. */
	protected abstract drawFrame(frame: GifFrame, pane: Pane, corner: readonly [x: number, y: number]): void;

	protected onFrame(): void {
		// Many a GIF has only one, which shows already.
		if (this.source._frameCount === 1) this.source.dispose();
		else app.sectionContainer.requestReDraw();
	}

	override onInitialize(): void {
		void this.source.load();
	}

	override onRemove(): void {
		this.source.dispose();
	}

	override onDraw(): void {
		const { part, mode } = this.gif;
		const frame = this.source.getCurrentFrame();
		const panes = frame ? app.activeDocument.activeLayout.getPanes() : [];
		const pane = panes.find((pane) => pane.part === part && pane.mode === mode);
		if (!frame || !pane) return;
		const { area, origin } = pane;
		const corner = [origin[0] - this.myTopLeft[0], origin[1] - this.myTopLeft[1]] as const;
		const { pX, pY } = app.activeDocument.activeLayout.getPartSize(part);
		const [x, y, width, height] = area.toRectangle();
		const { context } = this;
		context.save();
		for (const shown of [
			[x, y, width, height],
			[0, 0, pX, pY],
		]) {
			context.beginPath();
			context.rect(corner[0] + shown[0], corner[1] + shown[1], shown[2], shown[3]);
			context.clip();
		}
		this.drawFrame(frame, pane, corner);
		context.restore();
	}
}

/** On a slide that comes as tiles. */
export class TiledGifSection extends AnimatedGifSection<ShownGif & MediaInfo> {
	protected override drawFrame(frame: GifFrame, _pane: Pane, [left, top]: readonly [number, number]): void {
		const { context } = this;
		const { x, y, width, height, mirror = 0 } = this.gif;
		const scale = app.twipsToPixels;
		context.translate(left + (x + width / 2) * scale, top + (y + height / 2) * scale);
		context.scale(mirror & 1 ? -scale : scale, mirror & 2 ? -scale : scale);
		context.drawImage(frame, -width / 2, -height / 2, width, height);
	}
}
