/** How controls are described that the engine paints, such as previews and the frame of a page of borders. */

import type { WidgetJSON } from './widgets';

export interface DrawingAreaJSON extends WidgetJSON {
	/** The size of `image`, in its pixels. */
	imagewidth?: number;
	imageheight?: number;
	/** What the picture of a frame shows. */
	borders?: DrawnBorder[];
}

export interface DrawnBorder {
	/** Which one it is: "left", "horizontal". */
	type: string;
	/** What people call it. */
	name?: string;
	show?: boolean;
	/** Only some of what is selected has it. */
	dontcare?: boolean;
	/** The keys are for it. */
	selected?: boolean;
}
