/** Slides from other presentations. It comes with the first slide here that follows one, or when somebody wants some. */

import type { ActionRow } from '../app/actionTable';
import { on } from '../app/connection/messageTable';
import { app } from '../core/app';
import { slidesInserted } from '../protocol/slides/inserts';
import { slideLinks, slideLinksUpdated } from '../protocol/slides/links';
import { SlideLinks } from './links/SlideLinks';
import { SlideImportPane } from './pane/SlideImportPane';
import { SourceExports } from './sources/SourceExports';

/**
 * The handlers look up their targets when a message arrives. Until `startSlideImport` has run, or
 * where there is no pane, the message is dropped.
 */
export const messages = [
	on(slideLinks, (_layer, entries) => app.map.slideLinks?.take(entries)),
	on(slideLinksUpdated, (_layer, message) => app.map.slideLinks?.onUpdated({ message })),
	on(slidesInserted, (_layer, message) => app.map.slideImportPane?.session.onImportMessage({ message })),
];

export const actions: ActionRow[] = [
	['importslides', () => app.map.slideImportPane?.open()],
	['closeimportslides', () => app.map.slideImportPane?.close()],
];

/**
 * Links are set up before the check for small screens and previews, so linked slides are tracked
 * there too, though without a pane to import from. Both share one `SourceExports`.
 */
export function startSlideImport(): void {
	const { map } = app;
	const exports = new SourceExports(map);
	map.slideLinks = new SlideLinks(map, exports);
	const { mode } = window;
	if (mode.isSmallScreenDevice() || mode.isInteractivePreview()) return;
	map.slideImportPane = new SlideImportPane(map, exports);
}
