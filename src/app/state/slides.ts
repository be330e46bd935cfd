/** What is known of the slides, by their index; the functions of `app.slidra`. */

import { app } from '../../core/app';
import { console } from '../../core/console';
import type { SlidePart } from '../../protocol/session';

/**
 * Each reader copes with a part list that isn't there yet, and the fallbacks differ: nothing is
 * hidden or selected, and a lookup by part gives 0.
 */
export const slides = {
	isSlideHidden(index: number): boolean {
		const list = app.slidra.partList;
		if (!list) return false;
		// Negative indexes land here too. Such a slide counts as hidden.
		if (!list[index]) {
			console.warn(`Index is bigger than the part count (isSlideHidden): ${index}`);
			return true;
		}
		return !list[index].visible;
	},
	// An empty list gives true, since `every` holds for it; a missing list gives false.
	areAllSlidesHidden(): boolean {
		return app.slidra.partList?.every(({ visible }) => visible !== 1) ?? false;
	},
	isSlideSelected(index: number): boolean {
		return app.slidra.partList?.[index]?.selected === 1;
	},
	getSelectedSlidesCount(): number {
		return app.slidra.partList?.filter(isSelected).length ?? 0;
	},
	getFirstSelectedSlideIndex(): number {
		return app.slidra.partList?.findIndex(isSelected) ?? -1;
	},
	getIndexFromPart(part: string): number {
		const list = app.slidra.partList;
		if (!list) return 0;
		const index = list.findIndex((slide) => slide.part === part);
		if (index < 0) console.warn(`No part with identifier (getIndexFromPart): ${part}`);
		return Math.max(0, index);
	},

	/** The section that has just the selected slides, when there are two or more. */
	getSelectedSectionName(): string | undefined {
		const list = app.slidra.partList ?? [];
		const chosen = list.flatMap((slide, index) => (isSelected(slide) ? [index] : []));
		if (chosen.length < 2) return undefined;
		const [first, last] = [chosen[0], chosen.at(-1)];
		// The indexes rise, so count, first and last together prove that the selection has no gap.
		// Slides 2, 3 and 4 match a section with startIndex 2 and slideCount 3, as 2 + 3 - 1 = 4;
		// slides 2, 3 and 5 don't.
		return app.slidra.sections?.find(
			({ startIndex, slideCount }) =>
				slideCount === chosen.length && startIndex === first && startIndex + slideCount - 1 === last,
		)?.name;
	},

	/** Slides can be taken from documents that the host links. */
	isSlideImportSupported(): boolean {
		return window.remoteLinksEnabled && app.map.wopi.SupportsLinkAccess === true;
	},
};

export type SlideFunctions = typeof slides;

function isSelected({ selected }: SlidePart): boolean {
	return selected === 1;
}
