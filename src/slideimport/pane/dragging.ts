/** Slides can be carried from the import pane into the list of slides, which takes them only from the pane of its own page. */

import type { SlideImportSource } from '../sources/SlideImportSource';
import type { SlideImportPane } from './SlideImportPane';

export const SLIDE_IMPORT_DND_TYPE = 'application/x-vexa-slide-import';

export const dragging = {
	/** What is picked travels together. */
	onSlideDragStart(
		this: SlideImportPane,
		{ dataTransfer }: DragEvent,
		source: SlideImportSource,
		index: number,
	): void {
		const { session } = this;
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
		// The pointer says nothing until the drag has ended, however it ends.
		const end = () => {
			this.draggedSlides = undefined;
		};
		document.addEventListener('pointermove', end, { capture: true, once: true });
	},
};
