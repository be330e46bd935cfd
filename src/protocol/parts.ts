/** The parts of a document: the sheets of a spreadsheet, the slides of a presentation, the pages of a drawing. */

import { sentAs } from './delivery';
import { jsonForm, textForm, tokenForm, type Whole, word } from './forms';

/** → This view shows another part. Sheets go by their index, slides and pages by their own id. */
export const setClientPart = sentAs('view', tokenForm('setclientpart', { part: word }));

/** ← The part that this view shows, after its own request or because the engine has moved it. */
export const setPart = tokenForm('setpart:', { part: word });

/**
 * → Takes a part into this view's selection of several, which is what deleting and moving slides concerns, or out
 * of it: "add" or "remove". ← A status follows, whose parts say which are selected.
 */
export const selectPart = sentAs('view', tokenForm('selectpart', { part: word, how: word }));

/** ← The part that another view shows. */
export const viewPart = jsonForm<{ viewId: Whole; part: string }>('viewpart:');

/** ← The id of the view that has edited last. */
export const editor = textForm('editor:');

/** → Asks for the sections that slides are sorted into; ← and they come. */
export const getSlideSections = sentAs('request', 'getslidesections');
export const slideSections =
	jsonForm<{ name: string; startIndex: number; slideCount: number }[]>('slidesections:');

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
