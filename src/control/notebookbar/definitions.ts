/** The ribbon of each type of document. */

import type { DocumentView } from '../../map/DocumentView';
import type { DocumentType } from '../../protocol/session';
import { NotebookbarBase } from './NotebookbarBase';
import { NotebookbarTavlo } from './sheet/NotebookbarTavlo';
import { NotebookbarSlidra } from './slides/NotebookbarSlidra';
import { NotebookbarPennar } from './text/NotebookbarPennar';

/**
 * Each document type needs an entry, as `createNotebookbar` calls the result as a constructor
 * without a check. Drawings share the ribbon of presentations.
 */
const definitions = {
	text: NotebookbarPennar,
	spreadsheet: NotebookbarTavlo,
	presentation: NotebookbarSlidra,
	drawing: NotebookbarSlidra,
};

/**
 * The definition is created first, since the base class reads its model while being constructed.
 */
export function createNotebookbar(map: DocumentView, docType: DocumentType): NotebookbarBase {
	return new NotebookbarBase(map, new definitions[docType](map));
}
