/** What the import pane shows. It has no place on the page yet. */

import type { SlideImportSource } from '../sources/SlideImportSource';

export const screen = {
	render(): void {},

	/** A picture has come for the slide in that place. */
	updateThumbnail(_source: SlideImportSource, _index: number): void {},
};
