/** The paper that a text stands on, and the room for letters there. All lengths are twips. */

import type { Area } from './changedArea';

export interface Page {
	width: number;
	height: number;
	/** Where the text may stand, from the page's top left corner. */
	text: Area;
	/** What stands above and below the text. */
	hasHeader?: boolean;
	hasFooter?: boolean;
}

export const PAGE_WIDTH = 12240;
export const PAGE_HEIGHT = 15840;
export const MARGIN = 1440;

/** What a text begins with. */
export const letterPage: Page = {
	width: PAGE_WIDTH,
	height: PAGE_HEIGHT,
	text: { left: MARGIN, right: PAGE_WIDTH - MARGIN, top: MARGIN, bottom: PAGE_HEIGHT - MARGIN },
};
