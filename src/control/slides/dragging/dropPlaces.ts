/** Where what is dragged would land, by where the pointer is. */

import { app } from '../../../core/app';
import type { PartsPreview } from '../PartsPreview';
import type { SectionHeader } from '../sections/sections';
import { frameOf } from '../sorter/SlidePicture';
import type { DragState, DropPlace } from './DragState';

export const dropPlaces = {
	// Needs `state.pointer`, which _updateDropGap checks before it calls this or
	// _sectionDropPlace.
	_slideDropPlace(this: PartsPreview, state: DragState): DropPlace {
		const next = firstOf(state.places, ({ frame }) => isPointerBefore(state, frame));
		if (!next) return this._lastPlace(state);
		const { index, frame } = next;
		const header = this._sectionHeaderAt(index);
		const linked = header && presentationHeaderBefore(header);
		// In a collapsed presentation, the heading of the presentation is measured in place of the
		// section's own header.
		const boundary = header?.classList.contains('presentation-collapsed') ? linked : header;
		// What comes from elsewhere always becomes part of the section.
		if (!boundary || state.isImport) return { index, beside: frame, side: 'before' };
		const { left, width, top, height } = boundary.getBoundingClientRect();
		const { x, y } = state.pointer!;
		const isAbove = state.layout === 'row' ? x < left + width / 2 : y < top + height / 2;
		// The index is the same on both halves of the header; only `into` tells whether the slides
		// end the section before or begin this one. Above, the gap opens before the presentation's
		// heading, if there is one.
		if (isAbove) return { index, beside: linked ?? header, side: 'before' };
		return { index, into: header!._section, beside: frame, side: 'before' };
	},

	_sectionDropPlace(this: PartsPreview, state: DragState, dragged: SectionHeader): DropPlace {
		const headers = this._sectionHeaders;
		const from = headers.indexOf(dragged);
		for (const [index, header] of headers.entries()) {
			const linked = presentationHeaderBefore(header);
			// The sections of a linked presentation stay together.
			const isInside = !linked && header.classList.contains('in-presentation');
			const isOverview = index === 0 && app.slidra.hasOverviewPage && header._section.slideCount === 1;
			const boundary = linked ?? header;
			if (header === dragged || isInside || isOverview || !isPointerBefore(state, boundary)) continue;
			// Counted without the dragged section: the first of four, dropped before the last,
			// gets 3 - 1 = 2. Dropped before its next neighbour it gets its own index back, which
			// the drop handler takes as no move.
			const sectionIndex = index < from ? index : index - 1;
			return { index: header._section.startIndex, sectionIndex, beside: boundary, side: 'before' };
		}
		// Past all the headers, it becomes the last of them.
		return { ...this._lastPlace(state), sectionIndex: headers.length - 1 };
	},

	_lastPlace(this: PartsPreview, { places }: DragState): DropPlace {
		const [overview] = app.slidra.hasOverviewPage ? this._previewTiles : [];
		// When every other slide travels, the gap opens after the overview. Without one, `beside`
		// stays undefined and no gap opens.
		const beside = places.at(-1)?.frame ?? (overview && frameOf(overview));
		return { index: this._previewTiles.length, beside, side: 'after' };
	},

	_sectionHeaderAt(this: PartsPreview, slideIndex: number): SectionHeader | undefined {
		return this._sectionHeaders.find(({ _section }) => _section.startIndex === slideIndex);
	},
};

function presentationHeaderBefore({
	previousElementSibling: before,
}: SectionHeader): HTMLElement | undefined {
	return before?.classList.contains('slide-presentation-header') ? (before as HTMLElement) : undefined;
}

function isPointerBefore({ layout, pointer }: DragState, element: Element): boolean {
	const { left, width, top, bottom, height } = element.getBoundingClientRect();
	const { x, y } = pointer!;
	if (layout === 'column') return y < top + height / 2;
	if (layout === 'row') return x < left + width / 2;
	// The half where reading begins: the left one, or the right one when the page runs from right
	// to left.
	const isNearSide = x < left + width / 2 !== (document.documentElement.dir === 'rtl');
	// Above the row always counts as before and below it never does; only within the row does the
	// half decide.
	return y < top || (y < bottom && isNearSide);
}

/** Of a list in which none fits up to some place, and all do from there on. */
function firstOf<T>(list: readonly T[], fits: (item: T) => boolean): T | undefined {
	// Halves the range until `start` is the first that fits. Of five where the last two fit, it
	// tries 2, 4 and 3, and answers 3. If none fits, `start` ends at the length and the answer is
	// undefined, also for an empty list.
	let [start, end] = [0, list.length];
	while (start < end) {
		const middle = (start + end) >> 1;
		if (fits(list[middle])) end = middle;
		else start = middle + 1;
	}
	return list[start];
}
