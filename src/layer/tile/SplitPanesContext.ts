/** The panes of a sheet whose first rows or columns stay in place. No sheet has any yet. */

import type { Bounds } from '../../geometry/Bounds';
import type { SimpleRectangle } from '../../geometry/SimpleRectangle';

export interface SplitPanesContext {
	/** CSS pixels from the sheet's corner; 0 where nothing is split. */
	getSplitPos(): { x: number; y: number };
	/** What each pane shows, in twips. */
	getViewRectangles(): SimpleRectangle[];
	/** The same in core pixels, for a view that shows this area. */
	getPxBoundList(viewBounds: Bounds): Bounds[];
	/** Along which axes each pane stays in place. */
	getPanesProperties(): { xFixed: boolean; yFixed: boolean }[];
}
