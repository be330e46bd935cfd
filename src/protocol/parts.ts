/** The parts of a document: the sheets of a spreadsheet, the slides of a presentation, the pages of a drawing. */

import { sentAs } from './delivery';
import { jsonForm, number, optional, textForm, tokenForm, type Whole, word } from './forms';
import type { SlidePart } from './session';

/** → This view shows another part. Sheets go by their index, slides and pages by their own id. */
export const setClientPart = sentAs('view', tokenForm('setclientpart', { part: word }));

/** ← The part that this view shows, after its own request or because the engine has moved it. */
export const setPart = tokenForm('setpart:', { part: word });

/**
 * → The parts that this view has selected together, joined by commas, and no others: deleting and moving slides concerns
 * them. Without any it concerns the one that is shown. ← A status follows, whose parts say which are selected.
 */
export const selectParts = sentAs('view', tokenForm('selectparts', { parts: word }));

/** The ids of the slides that are selected together, as the server takes them. */
export function selectionIn(slides: readonly SlidePart[]): string {
	return slides.flatMap(({ part, selected }) => (selected ? part : [])).join();
}

/**
 * → Puts the selected slides, or else the one that is shown, behind the slide at this index; -1 is the front. Where a section
 * begins behind that, they can be taken into it, by its index.
 */
export const moveSelectedParts = tokenForm('moveselectedclientparts', {
	position: number,
	intoSection: optional(number),
});

/** ← The part that another view shows. */
export const viewPart = jsonForm<{ viewId: Whole; part: string }>('viewpart:');

/** ← The id of the view that has edited last. */
export const editor = textForm('editor:');

/** → Asks for the sections that slides are sorted into; ← and they come. */
export const getSlideSections = sentAs('request', 'getslidesections');
export const slideSections = jsonForm<readonly SlideSection[]>('slidesections:');

/** Slides that belong together. The state of ".vyx:SlideSections" lists them, too, after each change. */
export interface SlideSection {
	id: string;
	name: string;
	startIndex: number;
	slideCount: number;
}

/** How a presentation can be looked at. */
export const slideViewModes = {
	/** One after the other, as a show has them. */
	normal: { context: 'DrawPage', mode: 0, command: '.vyx:NormalMultiPaneGUI' },
	/** What all slides have in common: another list of parts. */
	master: { context: 'MasterPage', mode: 1, command: '.vyx:SlideMasterPage' },
	/** Each slide with what its speaker wants to say. */
	notes: { context: 'NotesPage', mode: 2, command: '.vyx:NotesMode' },
} as const;

export type SlideViewMode = keyof typeof slideViewModes;

/** → How this view looks at the document: one of these, or "multipage" in texts. Kept for the next time. */
export const viewMode = sentAs('view', tokenForm('updateviewmode', { mode: word }));
