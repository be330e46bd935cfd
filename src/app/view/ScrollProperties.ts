/** Where a view is scrolled to, and the geometry of its two scroll bars. All values are core pixels. */

import { app } from '../../core/app';

export class ScrollProperties {
	/** Where the frame's top left corner lies in the scrollable extent; never negative. */
	viewX = 0;
	viewY = 0;

	// The thumbs: where they begin, how long they are, and at least are.
	startX = 0;
	startY = 0;
	horizontalScrollSize = 0;
	verticalScrollSize = 0;
	minimumHorizontalScrollSize = 40 * app.roundedDpiScale;
	minimumVerticalScrollSize = 40 * app.roundedDpiScale;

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
	/** How far the view goes for a press on a track. */
	horizontalScrollStep = 0;
	verticalScrollStep = 0;

	// Where the pointer is on a bar: a strip of this depth along the canvas edge, from here on.
	usableThickness = 16 * app.roundedDpiScale;
	xOffset = 0;
	yOffset = 0;
	/** The corner belongs to the vertical bar. */
	horizontalScrollRightOffset = this.usableThickness;
	/** The gap between a bar and the canvas edge. */
	edgeOffset = 3 * app.roundedDpiScale;
}
