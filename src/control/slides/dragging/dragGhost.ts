/** What the pointer carries while slides are dragged: their pictures in a stack, the grabbed one on top, and how many they are. */

import { DomUtil } from '../../../dom/DomUtil';
import './dragGhost.css';

export const SLIDE_DRAG_GHOST_MAX_LAYERS = 3;
/** In CSS pixels. */
export const SLIDE_DRAG_GHOST_STACK_OFFSET = 6;
/** What the frame of a picture adds to its width, and to its height. */
export const SLIDE_DRAG_GHOST_BORDER = 2;

/** The address of a picture, or its pixels; nothing for one that hasn't come yet. */
export type GhostPicture = string | HTMLImageElement | HTMLCanvasElement | ImageBitmap | null | undefined;

/** `sources` has the grabbed slide first, `width` and `height` are those of its picture on the screen. */
export function buildSlideDragGhost(
	sources: readonly GhostPicture[],
	width: number,
	height: number,
	count: number,
): HTMLElement {
	const layers = sources.filter((source) => !!source).slice(0, SLIDE_DRAG_GHOST_MAX_LAYERS);
	const spread = Math.max(0, layers.length - 1) * SLIDE_DRAG_GHOST_STACK_OFFSET;
	const ghost = DomUtil.create('div', 'slide-drag-ghost');
	ghost.ariaHidden = 'true';
	ghost.style.width = `${width + SLIDE_DRAG_GHOST_BORDER + spread}px`;
	ghost.style.height = `${height + SLIDE_DRAG_GHOST_BORDER + spread}px`;
	for (const [depth, source] of [...layers.entries()].reverse()) {
		const layer = layerOf(source!);
		const offset = `${depth * SLIDE_DRAG_GHOST_STACK_OFFSET}px`;
		Object.assign(layer.style, { left: offset, top: offset, width: `${width}px`, height: `${height}px` });
		ghost.append(layer);
	}
	if (count > 1) {
		const badge = DomUtil.create('span', 'slide-drag-ghost-count', ghost);
		badge.textContent = String(count);
		badge.style.top = '4px';
		badge.style.right = `${spread + 4}px`;
	}
	return ghost;
}

function layerOf(source: NonNullable<GhostPicture>): HTMLElement {
	if (typeof source === 'string') {
		const picture = document.createElement('img');
		picture.src = source;
		picture.alt = '';
		return picture;
	}
	const canvas = document.createElement('canvas');
	const isLoaded = source instanceof HTMLImageElement;
	canvas.width = isLoaded ? source.naturalWidth : source.width;
	canvas.height = isLoaded ? source.naturalHeight : source.height;
	if (canvas.width && canvas.height) canvas.getContext('2d')?.drawImage(source, 0, 0);
	return canvas;
}

/** For a "dragstart" at that picture, which stays where it is under the pointer. */
export function showDragGhost(
	{ dataTransfer, clientX, clientY }: DragEvent,
	picture: Element,
	sources: readonly GhostPicture[],
	count: number,
): void {
	if (!dataTransfer?.setDragImage) return;
	const { left, top, width, height } = picture.getBoundingClientRect();
	const ghost = buildSlideDragGhost(sources, width, height, count);
	document.body.append(ghost);
	dataTransfer.setDragImage(ghost, clientX - left, clientY - top);
	// The browser takes its picture once the event is over.
	setTimeout(() => ghost.remove());
}
