/** Slides that come from another presentation. */

import { jsonForm } from '../forms';
import type { SlideSection } from '../parts';

/** → */
export const insertSlides = jsonForm<InsertRequest>('insertslides');

export interface InsertRequest {
	/** As the source has written them. */
	file: string;
	/** The index of the slide in front of them; -1 is the front. */
	after: number;
	source: string;
	/** They follow the source from then on, */
	link: boolean;
	/** and more exactly whatever stands in their places there. */
	byPosition: boolean;
	/** They bring their design along. */
	keepDesign: boolean;
	/** That of the source which they are. */
	section: SlideSection | null;
	/** They are the whole source; what it is called then. */
	whole: string;
}

/** ← Any `status` but "inserted" means that nothing has come in. */
export const slidesInserted = jsonForm<{ status: string; count?: number; file?: string }>('slidesinserted:');
