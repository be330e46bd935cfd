/** Where slides and sections stand after a move, as the server will have them too. */

import type { SlideSection } from '../../../protocol/parts';

/** The old indexes in their new order. The moved slides, in theirs, stand before the one at `before`, or at the end. */
export function orderAfterMove(count: number, moved: readonly number[], before: number): number[] {
	const others = Array.from({ length: count }, (_, index) => index).filter((index) => !moved.includes(index));
	const at = others.findIndex((index) => index >= before);
	return others.toSpliced(at < 0 ? others.length : at, 0, ...moved);
}

/** Moved slides join the section that is given, or else that of the slide before them. */
export function sectionsAfterMove(
	sections: readonly SlideSection[],
	order: readonly number[],
	moved: readonly number[],
	into?: SlideSection,
): SlideSection[] {
	const sectionAt = (index: number) => sections.findLast(({ startIndex }) => startIndex <= index);
	const before = order[order.indexOf(moved[0]) - 1];
	const joined = into ?? (before === undefined ? undefined : sectionAt(before));
	const isMoved = new Set(moved);
	const result = new Map<string, SlideSection>();
	let last: SlideSection | undefined;
	for (const [startIndex, index] of order.entries()) {
		const section = isMoved.has(index) ? joined : sectionAt(index);
		if (section && !result.has(section.id)) {
			last = { ...section, startIndex, slideCount: 0 };
			result.set(section.id, last);
		}
		if (last) last.slideCount++;
	}
	return [...result.values()];
}
