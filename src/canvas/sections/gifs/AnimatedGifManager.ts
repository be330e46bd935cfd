/**
 * Finds the pictures that move on the slides in sight, and gives each a section that plays it. Where slides are drawn
 * from their objects, those tell; for slides that come as tiles the server is asked.
 */

import { RenderManager } from '../../../app/tiles/RenderManager';
import { VectorResourceWalker } from '../../../app/vector/VectorResourceWalker';
import type { Pane } from '../../../app/view/panes';
import { app } from '../../../core/app';
import type { DocumentView } from '../../../map/DocumentView';
import { getPresentationInfo, type MediaInfo, type PresentationInfo } from '../../../protocol/slides/show';
import { ObjectKind, VectorMode } from '../../../protocol/vectors/pages';
import { AnimatedGifSection, TiledGifSection } from './AnimatedGifSection';
import { DrawnGifSection } from './DrawnGifSection';

/** Milliseconds without a change before the server is asked again. */
const PAUSE = 1000;

/** Under its name, and how its section is made. */
type FoundGif = [name: string, make: () => AnimatedGifSection];

export class AnimatedGifManager {
	private readonly sections = new Map<string, AnimatedGifSection>();
	/** Of slides that come as tiles, by their parts. */
	private gifs = new Map<string, readonly MediaInfo[]>();
	private question?: number;
	private isUpdating = false;

	constructor(map: DocumentView) {
		const { signal } = map._docLayer;
		signal.addEventListener('abort', () => app.timerRegistry.clearTimeout(this.question));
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
		const find = RenderManager.drawsSlidesFromVectors() ? drawnGifs : this.tiledGifs;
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
		}
	}

	private readonly tiledGifs = ({ part, mode }: Pane): FoundGif[] => {
		const gifs = mode === VectorMode.Slides ? (this.gifs.get(part) ?? []) : [];
		return gifs.map((gif) => {
			const shown = { ...gif, part, mode };
			return [AnimatedGifSection.nameOf(shown), () => new TiledGifSection(shown)];
		});
	};
}

function drawnGifs({ part, mode }: Pane): FoundGif[] {
	const { objects } = RenderManager.requestPartById(part, mode) ?? {};
	const entries = [...(objects?.values() ?? [])].filter(
		({ objectKind }) => objectKind === ObjectKind.picture,
	);
	return entries.flatMap((entry) => {
		const checksums = new Set<number>();
		new VectorResourceWalker(checksums, new Set()).walkPrimitives(entry.primitives);
		for (const checksum of checksums) {
			const url = RenderManager.gifAddressOf(checksum);
			if (!url) continue;
			const gif = { part, mode, id: entry.id, url, checksum };
			return [[AnimatedGifSection.nameOf(gif), () => new DrawnGifSection(gif)]];
		}
		return [];
	});
}
