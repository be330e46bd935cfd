/**
 * Shows a picture that moves over the slide, which has its first frame. There is one for each picture in sight;
 * `AnimatedGifManager` knows which, and plays them.
 */

import type { GifFrame } from '../../../app/gifs/GifFrameSource';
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
	protected frame?: GifFrame;

	constructor(readonly gif: Gif) {
		super(AnimatedGifSection.nameOf(gif), CSections.AnimatedGif);
	}

	/** Whatever is different about the picture: it then has another section. */
	static nameOf(gif: ShownGif): string {
		return `animated gif ${JSON.stringify(gif)}`;
	}

	/** It stays good until the next one. */
	setFrame(frame: GifFrame): void {
		this.frame = frame;
	}

	/** The slide looks different now. */
	outdate(): void {}

	/** Whether the one shows some of the other. */
	touches(_other: AnimatedGifSection): boolean {
		return false;
	}

	/** The place of the slide's corner is that in the section. */
	protected abstract drawFrame(frame: GifFrame, pane: Pane, corner: readonly [x: number, y: number]): void;

	override onDraw(): void {
		const { frame, context } = this;
		const { part, mode } = this.gif;
		const panes = frame ? app.activeDocument.activeLayout.getPanes() : [];
		const pane = panes.find((pane) => pane.part === part && pane.mode === mode);
		if (!frame || !pane) return;
		const { area, origin } = pane;
		const corner = [origin[0] - this.myTopLeft[0], origin[1] - this.myTopLeft[1]] as const;
		const { pX, pY } = app.activeDocument.activeLayout.getPartSize(part);
		context.save();
		for (const [x, y, width, height] of [area.toRectangle(), [0, 0, pX, pY]]) {
			context.beginPath();
			context.rect(corner[0] + x, corner[1] + y, width, height);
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
