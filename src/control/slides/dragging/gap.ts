/** Where what is dragged would land, a gap opens, and the list scrolls while the pointer is near one of its ends. */

import { app } from '../../../core/app';
import type { PartsPreview } from '../PartsPreview';
import type { DragState, DropPlace, GapSide } from './DragState';
import { slideInGrid } from './gridSlide';

/** In CSS pixels, and CSS pixels a frame. */
const SCROLL_ZONE = 48;
const FASTEST_SCROLL = 14;

export const gap = {
	_updateDropGap(this: PartsPreview): void {
		const state = this._dragState;
		if (!state?.pointer) return;
		state.drop = state.header ? this._sectionDropPlace(state, state.header) : this._slideDropPlace(state);
		this._openDropGap(state, state.drop);
	},

	_openDropGap(
		this: PartsPreview,
		state: DragState,
		{ beside, side }: Pick<DropPlace, 'beside' | 'side'>,
	): void {
		if (beside === state.gap?.beside && (!beside || side === state.gap?.side)) return;
		this._changeDragLayout(state, () => {
			state.gap?.close();
			state.gap = beside && { beside, side, close: openGap(state, beside, side) };
		});
		this._schedulePreviewRefresh();
	},

	_closeDropGap(this: PartsPreview, state: DragState): void {
		this._openDropGap(state, { side: 'before' });
	},

	/** In the grid, whatever has another place then slides there. */
	_changeDragLayout(this: PartsPreview, { layout }: DragState, change: () => void): void {
		if (layout === 'grid') slideInGrid(this._partsPreviewCont, change);
		else change();
	},

	_ensureAutoScroll(this: PartsPreview): void {
		const state = this._dragState;
		if (!state || state.scrollFrame !== undefined) return;
		state.scrollFrame = app.timerRegistry.requestAnimationFrame('slideDragScroll', () => {
			state.scrollFrame = undefined;
			if (state === this._dragState) this._autoScrollStep(state);
		});
	},

	_autoScrollStep(this: PartsPreview, { pointer, layout }: DragState): void {
		if (!pointer || !scrollNearEnd(this._partsPreviewCont, pointer, layout === 'row')) return;
		this._updateDropGap();
		this._ensureAutoScroll();
	},
};

/** A step of a frame, the longer the nearer the pointer is to the end. Tells whether it is near one. */
export function scrollNearEnd(
	list: HTMLElement,
	{ x, y }: { x: number; y: number },
	isRow: boolean,
): boolean {
	const { left, right, top, bottom } = list.getBoundingClientRect();
	const [place, start, end] = isRow ? [x, left, right] : [y, top, bottom];
	const depth = Math.max(0, place - (end - SCROLL_ZONE)) - Math.max(0, start + SCROLL_ZONE - place);
	const step = FASTEST_SCROLL * Math.max(-1, Math.min(depth / SCROLL_ZONE, 1));
	if (depth) list.scrollBy({ [isRow ? 'left' : 'top']: step, behavior: 'instant' });
	return depth !== 0;
}

/** Answers how to close it. */
function openGap({ layout, gapSize }: DragState, beside: HTMLElement, side: GapSide): () => void {
	if (layout === 'grid') {
		// A margin there would move none of its neighbours.
		const cell = document.createElement('div');
		cell.className = 'drop-gap-cell';
		cell.style.height = `${gapSize}px`;
		beside[side](cell);
		return () => cell.remove();
	}
	const name = `margin-${layout === 'row' ? 'inline' : 'block'}-${side === 'before' ? 'start' : 'end'}`;
	beside.style.setProperty(name, `${gapSize}px`);
	return () => beside.style.removeProperty(name);
}
