/** Slides can be carried from the import pane into the list of slides, which takes them only from the pane of its own page. */

import { SLIDE_DRAG_GHOST_MAX_LAYERS, showDragGhost } from '../../control/slides/dragging/dragGhost';
import { SLIDE_IMPORT_DND_TYPE } from '../../control/slides/dragging/importDrag';
import type { SlideImportSource } from '../sources/SlideImportSource';
import type { SlideImportPane } from './SlideImportPane';

export const dragging = {
	/** What is picked travels together. */
	onSlideDragStart(this: SlideImportPane, event: DragEvent, source: SlideImportSource, index: number): void {
		const { session } = this;
		const { dataTransfer, target } = event;
		if (!this.isActive(source)) {
			this.activate(source);
			this.anchorIndex = index;
			session.selectOnly(index);
			this.setFocusIndex(index, false);
		}
		if (!dataTransfer) return;
		const slides = session.selection.has(index) ? [...session.selection].sort((a, b) => a - b) : [index];
		dataTransfer.clearData();
		dataTransfer.setData(SLIDE_IMPORT_DND_TYPE, JSON.stringify({ slides }));
		dataTransfer.effectAllowed = 'copy';
		this.draggedSlides = slides;
		const end = () => {
			this.draggedSlides = undefined;
		};
		// Browsers don't always say when a drag is over.
		const options = { capture: true, once: true };
		for (const type of ['dragend', 'pointerdown', 'pointerup']) document.addEventListener(type, end, options);

		const picture = (target as Element).querySelector('.preview-img');
		const pictures = [index, ...slides.filter((slide) => slide !== index)]
			.slice(0, SLIDE_DRAG_GHOST_MAX_LAYERS)
			.map((slide) => source.thumbnails.get(slide)?.picture ?? this.blankPicture(source));
		if (picture) showDragGhost(event, picture, pictures, slides.length);
	},

	blankPicture(this: SlideImportPane, source: SlideImportSource): HTMLCanvasElement {
		return Object.assign(document.createElement('canvas'), this.blankThumbnailSize(source));
	},
};
