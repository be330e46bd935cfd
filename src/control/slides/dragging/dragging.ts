/** Slides are put in order by dragging them in their list: one, several, or a section by its header. */

import { app } from '../../../core/app';
import type { PartsPreview } from '../PartsPreview';
import type { SectionHeader } from '../sections/sections';
import { frameOf } from '../sorter/SlidePicture';
import type { DragState } from './DragState';
import { showDragGhost } from './dragGhost';
import { importedSlides } from './importDrag';
import './dragging.css';

const SLIDE_TYPE = 'application/x-vexa-slide';
const SECTION_TYPE = 'application/x-vexa-slide-section';

/** Since the last "drag" event, in ms. */
const SILENCE = 250;
/** In which closed frames have grown back. */
const GROWTH = 200;

export const dragging = {
	_followDrags(this: PartsPreview): void {
		const { signal, _partsPreviewCont: list, _container: all } = this;
		// Slides may stand in a panel of their own.
		all.addEventListener('pointerdown', (event) => this._allowDragging(event), { signal });
		all.addEventListener('dragstart', (event) => this._handleDragStart(event), { signal });
		all.addEventListener('dragend', () => this._finishDrag(true), { signal });
		// Entering counts, too: what moves away under the pointer leaves it over something else.
		for (const type of ['dragenter', 'dragover'] as const) {
			list.addEventListener(type, (event) => this._handleContainerDragOver(event), { signal });
		}
		list.addEventListener('dragleave', (event) => this._handleContainerDragLeave(event), { signal });
		list.addEventListener('drop', (event) => this._handleContainerDrop(event), { signal });
	},

	/** On phones and tablets, slides follow the finger itself (touchDrag.ts). */
	_allowDragging(this: PartsPreview, { target, pointerType }: PointerEvent): void {
		const dragged = (target as Element).closest<HTMLElement>('.preview-frame, .slide-section-header');
		if (!dragged) return;
		const isForBrowser = window.mode.isDesktop() || pointerType === 'mouse';
		dragged.draggable = isForBrowser && dragged !== this._dropSite && this._maySlidesMove();
	},

	// --- How a drag begins

	_handleDragStart(this: PartsPreview, event: DragEvent): void {
		const header = this._sectionHeaders.find((header) => header === event.target);
		const index = this._findClickedPart(event.target as Element) - 1;
		const hasBegun =
			this._maySlidesMove() &&
			(header ? this._startSectionDrag(event, header) : index >= 0 && this._startSlideDrag(event, index));
		if (!hasBegun) event.preventDefault();
	},

	/** Of those that are selected together, one takes the others along. */
	_startSlideDrag(this: PartsPreview, event: DragEvent, index: number): boolean {
		if (index === 0 && app.slidra.hasOverviewPage) return false;
		if (!app.slidra.isSlideSelected(index)) this._selectOnlyPart(index);
		const parts = this._travellingParts();
		carry(event, SLIDE_TYPE, index);
		const picture = this._previewTiles[index];
		// Their pixels: addresses would have to be loaded first.
		const sources = [index, ...parts.filter((part) => part !== index)].map((i) => this._previewTiles[i]);
		showDragGhost(event, picture, sources, parts.length);
		this._beginDrag(parts);
		return true;
	},

	_startSectionDrag(this: PartsPreview, event: DragEvent, header: SectionHeader): boolean {
		const { startIndex, slideCount } = header._section;
		const first = startIndex === 0 && app.slidra.hasOverviewPage ? 1 : startIndex;
		const count = startIndex + slideCount - first;
		if (count < 1 || this._sectionHeaders.length < 2 || header.classList.contains('in-presentation'))
			return false;
		carry(event, SECTION_TYPE, this._sectionHeaders.indexOf(header));
		this._beginDrag(
			Array.from({ length: count }, (_, i) => first + i),
			header,
		);
		return true;
	},

	_beginDrag(this: PartsPreview, parts: readonly number[], header?: SectionHeader, isImport = false): void {
		this._finishDrag(false);
		// The pointer doesn't leave anything until the drag is over.
		app.map.tooltip?.dismiss();
		const { _partsPreviewCont: list, _gridMode } = this;
		const travelling = new Set(parts);
		const isRow = getComputedStyle(list).display === 'flex';
		const layout = _gridMode ? 'grid' : isRow ? 'row' : 'column';
		const sizeOf = (element: Element) =>
			element.getBoundingClientRect()[isRow && !_gridMode ? 'width' : 'height'];
		const places = this._previewTiles.flatMap((picture, index) => {
			const frame = frameOf(picture);
			const isPlace = !travelling.has(index) && frame.parentElement === list && !this._isFrameHidden(frame);
			return isPlace && !(index === 0 && app.slidra.hasOverviewPage) ? { frame, index } : [];
		});
		const frames = parts.map((index) => frameOf(this._previewTiles[index]));
		const sizes = frames.map(sizeOf);
		const models = isImport ? places.slice(0, 1).map(({ frame }) => sizeOf(frame)) : sizes;
		const gapSize = models.find((size) => size > 0) ?? (header ? sizeOf(header) : 0);
		const state: DragState = {
			...{ parts, frames, sizes, header, isImport, layout, gapSize, places },
			life: new AbortController(),
		};
		this._dragState = state;
		this._watchForDragEndWithoutEvent(state);
		list.classList.add('dragging-slide');
		// The browser takes its picture of them first.
		app.timerRegistry.setTimeout('slideDrag', () => state === this._dragState && this._closeFrames(state));
	},

	/** The list stays as long as it was, but for the gap. */
	_closeFrames(this: PartsPreview, state: DragState): void {
		const { frames, sizes, header, layout, gapSize } = state;
		const { _partsPreviewCont: list } = this;
		if (header) header.style.display = 'none';
		this._changeDragLayout(state, () => {
			setSizes(state, frames);
			// They shrink from there.
			list.getBoundingClientRect();
			setSizes(state, frames, 0);
			for (const frame of frames) frame.classList.add('travelling');
		});
		const space = sizes.reduce((sum, size) => sum + size, 0) - gapSize;
		if (layout !== 'grid' && space > 0) list.style.setProperty(endPadding(state), `${space}px`);
		this._schedulePreviewRefresh();
	},

	// --- On its way

	_handleContainerDragOver(this: PartsPreview, event: DragEvent): void {
		const { dataTransfer, clientX: x, clientY: y } = event;
		event.preventDefault();
		const isImport = importedSlides(event) !== undefined;
		if (isImport && !this._dragState?.isImport && this._maySlidesMove()) this._beginDrag([], undefined, true);
		const state = this._dragState;
		// Also a file: the browser would open it in place of the editor.
		if (dataTransfer) dataTransfer.dropEffect = !state ? 'none' : isImport ? 'copy' : 'move';
		if (!state || (state.pointer?.x === x && state.pointer.y === y)) return;
		state.pointer = { x, y };
		this._updateDropGap();
		this._ensureAutoScroll();
	},

	_handleContainerDragLeave(this: PartsPreview, { relatedTarget, clientX: x, clientY: y }: DragEvent): void {
		const state = this._dragState;
		const { _partsPreviewCont: list } = this;
		const { left, right, top, bottom } = list.getBoundingClientRect();
		const isInside = x >= left && x < right && y >= top && y < bottom;
		if (!state || isInside || list.contains(relatedTarget as Node | null)) return;
		if (state.isImport) {
			// The list doesn't hear how it ends elsewhere.
			this._finishDrag(false);
			return;
		}
		this._closeDropGap(state);
		state.drop = state.pointer = undefined;
	},

	// --- How it ends

	_handleContainerDrop(this: PartsPreview, event: DragEvent): void {
		event.preventDefault();
		const state = this._dragState;
		if (!state) return;
		event.stopPropagation();
		const { header, drop, parts } = state;
		if (state.isImport) {
			const slides = importedSlides(event);
			this._finishDrag(false);
			if (!drop || !slides || !this._maySlidesMove()) return;
			app.events.fire('slideimport:dropinsert', { pos: drop.index - 1, slides });
			return;
		}
		if (!drop || (header && drop.sectionIndex === this._sectionHeaders.indexOf(header))) {
			this._finishDrag(true);
			return;
		}
		// The slides change their places now, and take the rest of the drag along.
		this._dragState = undefined;
		if (header) this._moveSection(header, parts, drop.index, drop.sectionIndex!);
		else this._moveSlides(parts, drop.index, drop.into);
		this._settleDrag(state, 'dropped');
	},

	_finishDrag(this: PartsPreview, animate: boolean): void {
		const state = this._dragState;
		this._dragState = undefined;
		if (state) this._settleDrag(state, animate ? 'given up' : 'broken off');
	},

	/** Gives the slides their sizes back. Those that were dropped have the first one in place of the gap. */
	_settleDrag(this: PartsPreview, state: DragState, ending: 'dropped' | 'given up' | 'broken off'): void {
		const { frames, sizes, header, layout } = state;
		const { _partsPreviewCont: list } = this;
		state.life.abort();
		app.timerRegistry.cancelAnimationFrame(state.scrollFrame);
		if (header) header.style.display = '';
		const isAtOnce = layout === 'grid' || ending === 'broken off';
		const first = ending === 'dropped' ? sizes.findIndex((size) => size > 0) : -1;
		const growing = isAtOnce ? [] : frames.filter((_, index) => index !== first);
		this._changeDragLayout(state, () => {
			list.classList.toggle('drag-no-transition', ending !== 'given up');
			state.gap?.close();
			for (const frame of frames) if (!growing.includes(frame)) restore(frame);
			if (isAtOnce) list.style.removeProperty(endPadding(state));
			list.getBoundingClientRect();
			list.classList.remove('drag-no-transition');
		});
		list.style.removeProperty(endPadding(state));
		setSizes(state, growing);
		for (const frame of growing) frame.classList.remove('travelling');
		const end = () => {
			// Another drag may have begun.
			for (const frame of growing) if (!this._dragState?.frames.includes(frame)) restore(frame);
			if (!this._dragState) list.classList.remove('dragging-slide');
			this._ensureVisiblePreviews();
		};
		if (isAtOnce) end();
		else app.timerRegistry.setTimeout('slideDrag', end, GROWTH);
	},

	/** Browsers don't always say when a drag is over. But while one runs, the pointer says nothing else. */
	_watchForDragEndWithoutEvent(this: PartsPreview, { life }: DragState): void {
		const options = { capture: true, signal: life.signal };
		let lastDrag = Number.POSITIVE_INFINITY;
		window.addEventListener(
			'drag',
			({ timeStamp }) => {
				lastDrag = timeStamp;
			},
			options,
		);
		for (const type of ['pointerdown', 'pointerup'] as const) {
			window.addEventListener(type, () => this._finishDrag(true), options);
		}
		window.addEventListener(
			'pointermove',
			({ buttons, timeStamp }) => {
				if (!buttons && timeStamp - lastDrag > SILENCE) this._finishDrag(true);
			},
			options,
		);
	},

	/** Once what has moved stands still. */
	_schedulePreviewRefresh(this: PartsPreview): void {
		app.timerRegistry.clearTimeout(this._layoutPreviewTimer);
		this._layoutPreviewTimer = app.timerRegistry.setTimeout(
			'slideDragPictures',
			() => this._ensureVisiblePreviews(),
			GROWTH,
		);
	},
};

/** Nothing else goes along: dropped elsewhere, it inserts nothing. */
function carry({ dataTransfer }: DragEvent, type: string, index: number): void {
	if (!dataTransfer) return;
	dataTransfer.effectAllowed = 'move';
	dataTransfer.clearData();
	dataTransfer.setData(type, String(index));
}

function endPadding({ layout }: DragState): string {
	return layout === 'row' ? 'padding-inline-end' : 'padding-bottom';
}

/** Along the list: their own ones, or another. */
function setSizes({ layout, frames, sizes }: DragState, some: readonly HTMLElement[], size?: number): void {
	if (layout === 'grid') return;
	for (const frame of some) {
		frame.style[layout === 'row' ? 'width' : 'height'] = `${size ?? sizes[frames.indexOf(frame)]}px`;
	}
}

function restore(frame: HTMLElement): void {
	frame.classList.remove('travelling');
	frame.style.width = frame.style.height = '';
}
