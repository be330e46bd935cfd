/**
 * Finds the pictures that move on the slides in sight, plays them, and gives each a section that shows it. Where slides are drawn
 * from their objects, those tell; for slides that come as tiles the server is asked.
 */

import { GifFrameSource } from '../../../app/gifs/GifFrameSource';
import { RenderManager } from '../../../app/tiles/RenderManager';
import { VectorResourceWalker } from '../../../app/vector/VectorResourceWalker';
import type { Pane } from '../../../app/view/panes';
import { app } from '../../../core/app';
import type { DocumentView } from '../../../map/DocumentView';
import { getPresentationInfo, type MediaInfo, type PresentationInfo } from '../../../protocol/slides/show';
import { ObjectKind, VectorMode } from '../../../protocol/vectors/pages';
import type { Bitmap } from '../../../vector/VectorPrimitiveRenderer';
import { AnimatedGifSection, TiledGifSection } from './AnimatedGifSection';
import { DrawnGifSection } from './DrawnGifSection';

/** Milliseconds without a change before the server is asked again. */
const PAUSE = 1000;

/** Under its name, and how its section is made. */
type FoundGif = [name: string, make: () => AnimatedGifSection];

export class AnimatedGifManager {
	private readonly sections = new Map<string, AnimatedGifSection>();
	/** By the addresses of what they play. */
	private readonly sources = new Map<string, GifFrameSource>();
	/** Of slides that come as tiles, by their parts. */
	private gifs = new Map<string, readonly MediaInfo[]>();
	private question?: number;
	private isUpdating = false;

	constructor(map: DocumentView) {
		const { signal } = map._docLayer;
		signal.addEventListener('abort', () => {
			app.timerRegistry.clearTimeout(this.question);
			for (const url of [...this.sources.keys()]) this.end(url);
		});
		const onSlides = () => {
			for (const section of this.sections.values()) section.outdate();
			this.updateSoon();
		};
		map.on('slidesdrawn', onSlides, signal);
		map.on('updateparts', onSlides, signal);
		const onInfo = ({ slides }: PresentationInfo) => {
			this.gifs = new Map(slides.map(({ part, gifs = [] }) => [part, gifs]));
			this.updateSoon();
		};
		map.on('presentationinfo', onInfo, signal);
		this.updateSoon();
		if (!RenderManager.drawsSlidesFromVectors()) app.socket.sendMessage(getPresentationInfo);
	}

	/** A picture may have come, or lie elsewhere. */
	onGraphicSelectionMessage(): void {
		if (RenderManager.drawsSlidesFromVectors()) return;
		app.timerRegistry.clearTimeout(this.question);
		const ask = () => app.socket.sendMessage(getPresentationInfo);
		this.question = app.timerRegistry.setTimeout('gifsonslides', ask, PAUSE);
	}

	/** What moves on a slide may have changed with it. */
	onTilesChanged(parts: readonly string[]): void {
		if (parts.some((part) => this.gifs.get(part)?.length)) this.onGraphicSelectionMessage();
	}

	/** Not while the canvas is painted. */
	private updateSoon(): void {
		if (this.isUpdating) return;
		this.isUpdating = true;
		queueMicrotask(() => {
			this.isUpdating = false;
			if (app.map._docLayer) this.update();
		});
	}

	private update(): void {
		const find = RenderManager.drawsSlidesFromVectors() ? this.drawnGifs : this.tiledGifs;
		const found = new Map(app.activeDocument.activeLayout.getPanes().flatMap(find));
		for (const [name, section] of this.sections) {
			if (found.has(name)) continue;
			this.sections.delete(name);
			app.sectionContainer.removeSection(section.name);
		}
		for (const [name, make] of found) {
			if (this.sections.has(name)) continue;
			const section = make();
			this.sections.set(name, section);
			app.sectionContainer.addSection(section);
			this.play(section);
		}
		const urls = new Set([...this.sections.values()].map(({ gif }) => gif.url));
		for (const url of [...this.sources.keys()]) if (!urls.has(url)) this.end(url);
	}

	/** The same picture is played once, however often it is in sight. */
	private play(section: AnimatedGifSection): void {
		const { url } = section.gif;
		const known = this.sources.get(url);
		const frame = known?.getCurrentFrame();
		if (frame) section.setFrame(frame);
		if (known) return;
		const source: GifFrameSource = new GifFrameSource(url, () => this.onFrame(url, source));
		this.sources.set(url, source);
		void source.load();
	}

	private end(url: string): void {
		this.sources.get(url)?.dispose();
		this.sources.delete(url);
	}

	private onFrame(url: string, source: GifFrameSource): void {
		const frame = source.getCurrentFrame();
		// Many a GIF has only one, which shows already.
		if (source._frameCount === 1 || !frame) {
			source.dispose();
			return;
		}
		const sections = [...this.sections.values()];
		const moved = sections.filter(({ gif }) => gif.url === url);
		for (const section of moved) section.setFrame(frame);
		for (const section of sections) {
			if (moved.some((other) => other !== section && section.touches(other))) section.outdate();
		}
		app.sectionContainer.requestReDraw();
	}

	private readonly tiledGifs = ({ part, mode }: Pane): FoundGif[] => {
		const gifs = mode === VectorMode.Slides ? (this.gifs.get(part) ?? []) : [];
		return gifs.map((gif) => {
			const shown = { ...gif, part, mode };
			return [AnimatedGifSection.nameOf(shown), () => new TiledGifSection(shown)];
		});
	};

	private readonly drawnGifs = ({ part, mode }: Pane): FoundGif[] => {
		const objects = [...(RenderManager.requestPartById(part, mode)?.objects.values() ?? [])];
		const pictures = objects.filter(({ objectKind }) => objectKind === ObjectKind.picture);
		return pictures.flatMap(({ id, primitives }) => {
			const checksums = new Set<number>();
			new VectorResourceWalker(checksums, new Set()).walkPrimitives(primitives);
			for (const checksum of checksums) {
				const url = RenderManager.gifAddressOf(checksum);
				if (!url) continue;
				const gif = { part, mode, id, url, checksum };
				return [[AnimatedGifSection.nameOf(gif), () => new DrawnGifSection(gif, this.images)]];
			}
			return [];
		});
	};

	/** What drawn slides show now in the place of the first frames. */
	private readonly images = (): ReadonlyMap<number, Bitmap> => {
		const images = new Map<number, Bitmap>();
		for (const section of this.sections.values()) {
			if (section instanceof DrawnGifSection && section.image)
				images.set(section.gif.checksum, section.image);
		}
		return images;
	};
}
