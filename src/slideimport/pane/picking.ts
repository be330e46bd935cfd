/** How people pick slides of a source: by clicks, keys, and the boxes of sections. Whatever they pick makes its source the active one. */

import type { SlideImportSource } from '../sources/SlideImportSource';
import type { SlideImportPane } from './SlideImportPane';

export const picking = {
	// In another source a click, with Shift or without, starts anew: that slide alone is picked
	// and becomes the anchor. Within the active source Shift picks from the anchor, which stays,
	// and a plain click adds or drops one slide.
	onSlideClick(this: SlideImportPane, event: MouseEvent, source: SlideImportSource, index: number): void {
		if (!this.isActive(source)) {
			this.activate(source);
			this.anchorIndex = index;
			this.session.selectOnly(index);
		} else if (event.shiftKey) {
			this.selectVisibleRange(source, this.anchorIndex, index);
		} else {
			this.toggleSlide(index);
		}
		this.setFocusIndex(index, true);
	},

	onListKeyDown(this: SlideImportPane, event: KeyboardEvent, source: SlideImportSource): void {
		const visible = [...source.slides.keys()].filter((index) => !this.isSlideCollapsed(source, index));
		if (!visible.length) return;
		const { key, shiftKey, altKey } = event;
		const command = event.ctrlKey || event.metaKey;
		const isPick = key === ' ' || key === 'Enter';
		const isAll = command && key.toLowerCase() === 'a';
		const move = moves.get(key);
		// Other keys leave before `preventDefault`, so the browser still gets them.
		if (altKey || !(isPick || isAll || move)) return;
		event.preventDefault();
		// The session holds the picks of the active source, so this has to come before they are
		// changed.
		this.activate(source);
		if (isAll) {
			this.session.setSelection(visible);
		} else if (move) {
			// `move` counts places among the slides in sight, not slide indices. With 3 and 4
			// folded, ArrowDown on slide 2 goes from place 2 to 3, which is slide 5. A focused
			// slide that is folded is at -1, from where ArrowDown and ArrowUp both come to place
			// 0.
			const target = visible[move(visible.indexOf(this.focusIndex), visible.length - 1)];
			if (shiftKey) {
				this.selectVisibleRange(source, this.anchorIndex, target);
			} else if (!command) {
				this.anchorIndex = target;
				this.session.selectOnly(target);
			}
			this.setFocusIndex(target, true);
		} else {
			this.toggleSlide(this.focusIndex);
		}
	},

	/** Of the active source. */
	toggleSlide(this: SlideImportPane, index: number): void {
		this.anchorIndex = index;
		this.session.toggleSelection(index);
	},

	/** Nobody picks what they can't see. */
	selectVisibleRange(this: SlideImportPane, source: SlideImportSource, anchor: number, target: number): void {
		// The anchor may lie behind the target: 6 and 2 give 2 to 6 as well. The range replaces
		// the earlier picks.
		const [first, last] = [Math.min(anchor, target), Math.max(anchor, target)];
		const range = Array.from({ length: last - first + 1 }, (_slide, i) => first + i);
		this.session.setSelection(range.filter((index) => !this.isSlideCollapsed(source, index)));
	},

	setFocusIndex(this: SlideImportPane, index: number, focus: boolean): void {
		this.focusIndex = index;
		const source = this.activeSource();
		const list = source && this.screen?.rowOf(source)?.slides;
		list?.updateTabStop();
		if (focus) list?.focusSlide(index);
	},

	// --- Sections

	sectionSlideIndices(this: SlideImportPane, source: SlideImportSource, sectionIndex: number): number[] {
		const { startIndex = 0, slideCount = 0 } = source.sections[sectionIndex] ?? {};
		return Array.from({ length: Math.max(0, slideCount) }, (_slide, i) => startIndex + i);
	},

	/** All of its slides are picked, some, or none. */
	sectionPick(
		this: SlideImportPane,
		source: SlideImportSource,
		sectionIndex: number,
	): 'all' | 'some' | 'none' {
		const slides = this.sectionSlideIndices(source, sectionIndex);
		const { selection } = this.session;
		// The selection knows indices only, so it says nothing about a source that isn't active.
		const picked = this.isActive(source) ? slides.filter((index) => selection.has(index)).length : 0;
		// Has to precede the comparison: an empty section has 0 of 0 picked and would count as
		// 'all'.
		if (!picked) return 'none';
		return picked === slides.length ? 'all' : 'some';
	},

	/** The other picks stay: what goes in may be of several sections. */
	toggleSectionPick(this: SlideImportPane, source: SlideImportSource, sectionIndex: number): void {
		const slides = this.sectionSlideIndices(source, sectionIndex);
		if (!slides.length) return;
		// Comes before `sectionPick`, which answers 'none' for an inactive source. The picks that
		// come back with it may already hold the whole section, and then this click drops them.
		this.activate(source);
		const take = this.sectionPick(source, sectionIndex) !== 'all';
		this.session.setSelected(slides, take);
		if (!take) return;
		[this.anchorIndex] = slides;
		if (!this.isSlideCollapsed(source, slides[0])) this.setFocusIndex(slides[0], false);
	},

	toggleSectionCollapse(this: SlideImportPane, source: SlideImportSource, sectionIndex: number): void {
		const { collapsedSections: folded, sections, slides } = source;
		const { name } = sections[sectionIndex];
		// `delete` is false when the section wasn't folded, and then it gets folded.
		if (!folded.delete(name)) folded.add(name);
		// Keeps the focused slide in sight. Folding slides 0 to 2 with the focus on 1 moves it to
		// 3, if that one is shown; when nothing is in sight it stays.
		if (this.isActive(source) && this.isSlideCollapsed(source, this.focusIndex)) {
			const shown = slides.findIndex((_slide, index) => !this.isSlideCollapsed(source, index));
			if (shown >= 0) this.focusIndex = shown;
		}
		this.redraw();
	},

	isSlideCollapsed(this: SlideImportPane, source: SlideImportSource, index: number): boolean {
		const section = this.sectionOf(source, index);
		return section !== undefined && source.collapsedSections.has(section.name);
	},
};

/** From one place among the slides in sight to another; `at` is negative for a slide that is folded away. */
const moves = new Map<string, (at: number, last: number) => number>([
	['ArrowDown', (at, last) => Math.min(at + 1, last)],
	['ArrowUp', (at) => Math.max(at - 1, 0)],
	['Home', () => 0],
	['End', (_at, last) => last],
]);
