/** Where a view is scrolled to, and the geometry of its two scroll bars. All values are core pixels. */

import { app } from '../../core/app';

export class ScrollProperties {
	/** Where the frame's top left corner lies in the scrollable extent; never negative. */
	viewX = 0;
	viewY = 0;

	// The thumbs: where they begin, and how long they are.
	startX = 0;
	startY = 0;
	horizontalScrollSize = 0;
	verticalScrollSize = 0;

	// The tracks.
	horizontalScrollLength = 0;
	verticalScrollLength = 0;
	horizontalScrollRailwayOffset = 0;
	horizontalScrollRailwayLength = 0;
	verticalScrollRailwayOffset = 0;
	verticalScrollRailwayLength = 0;

	/** How far the view goes for a pixel that a thumb is dragged. */
	horizontalScrollRatio = 1;
	verticalScrollRatio = 1;

	// Where each bar begins along its edge of the canvas: with the document.
	xOffset = 0;
	yOffset = 0;

	// These follow the window's pixel ratio, which may change.

	/** The shortest thumb that can be taken hold of. */
	get minimumHorizontalScrollSize(): number {
		return 40 * app.roundedDpiScale;
	}
	get minimumVerticalScrollSize(): number {
		return this.minimumHorizontalScrollSize;
	}

	/** The pointer is on a bar within this distance of the canvas edge. */
	get usableThickness(): number {
		return 16 * app.roundedDpiScale;
	}
	/** The corner belongs to the vertical bar. */
	get horizontalScrollRightOffset(): number {
		return this.usableThickness;
	}

	/** The gap between a bar and the canvas edge. */
	get edgeOffset(): number {
		return 3 * app.roundedDpiScale;
	}
}
