/** The parts of a document: the sheets of a spreadsheet, the slides of a presentation, the pages of a drawing. */

import { jsonForm, textForm, tokenForm, word } from './forms';

/** → This view shows another part. Sheets go by their index, slides and pages by their own id. */
export const setClientPart = tokenForm('setclientpart', { part: word });

/** ← The part that this view shows, after its own request or because the engine has moved it. */
export const setPart = tokenForm('setpart:', { part: word });

/** ← The part that another view shows. */
export const viewPart = jsonForm<{ viewId: number | string; part: string }>('viewpart:');

/** ← The id of the view that has edited last. */
export const editor = textForm('editor:');

/** → Asks for the sections that slides are sorted into; ← and they come. */
export const getSlideSections = 'getslidesections';
export const slideSections =
	jsonForm<{ name: string; startIndex: number; slideCount: number }[]>('slidesections:');
