/** What is dragged over the list of slides, and where it would land. */

import type { SlideSection } from '../../../protocol/parts';
import type { SectionHeader } from '../sections/sections';

export interface DragState {
	/** The indexes of the slides that travel, in their order; none of another presentation. */
	parts: readonly number[];
	frames: readonly HTMLElement[];
	/** Along the list, in CSS pixels, before they closed up. Those of folded sections have none. */
	sizes: readonly number[];
	/** A whole section is dragged by it. */
	header?: SectionHeader;
	/** The dragged slides come from the import pane. */
	isImport: boolean;
	layout: 'column' | 'row' | 'grid';
	/** The gap is as long as one slide, however many travel. */
	gapSize: number;
	/** The slides that stay and can be seen. The overview isn't one of them, as nothing goes before it. */
	places: readonly { frame: HTMLElement; index: number }[];
	drop?: DropPlace;
	/** An element of its own in the grid, elsewhere a margin. */
	gap?: { beside: HTMLElement; side: GapSide; close(): void };
	/** Where the pointer was last, in the window. */
	pointer?: { x: number; y: number };
	scrollFrame?: number;
	/** Ends with the drag. */
	life: AbortController;
}

export type GapSide = 'before' | 'after';

export interface DropPlace {
	/** Before the slide that has this index now. The number of slides is the end. */
	index: number;
	/** As the first slides of that section, rather than above its header. */
	into?: SlideSection;
	/** The place among the sections that a dragged one would take. */
	sectionIndex?: number;
	/** The gap opens beside it. */
	beside?: HTMLElement;
	side: GapSide;
}
