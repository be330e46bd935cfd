/** Slides from the import pane, on their way to the list. */

import { app } from '../../../core/app';

export const SLIDE_IMPORT_DND_TYPE = 'application/x-vexa-slide-import';

/** Their indexes in the presentation that the pane shows. Other pages have panes, too, and mean other slides. */
export function importedSlides({ dataTransfer }: DragEvent): readonly number[] | undefined {
	const isImport = dataTransfer?.types.includes(SLIDE_IMPORT_DND_TYPE);
	return isImport ? app.map.slideImportPane?.draggedSlides : undefined;
}
