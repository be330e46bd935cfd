/** Scrolling on behalf of others: by an amount, to a place, and while something is dragged near the edge. */

import { app } from '../../../core/app';
import type { Pair } from '../../../geometry/SimplePoint';
import type { MapEvents } from '../../../map/events';
import type { ScrollSection } from './ScrollSection';

/** A drag scrolls when the pointer is within this distance of an edge, or beyond it, in CSS pixels. */
const EDGE = 50;
/** The way of one tick, and the time between two, in ms. */
const STEP = 50;
const TICK = 100;

/**
 * Where there is room around the document, a drag often goes past the edge on purpose: the view moves slowly at
 * first, and faster the further out the pointer is. In CSS pixels.
 */
const CALM_STEP = 25;
const CALM_DISTANCE = EDGE + 30;
const DOUBLING_DISTANCE = 75;
const LARGEST_STEP = 150;

export const autoScroll = {
	onScrollBy(this: ScrollSection, { x, y }: MapEvents['scrollby']): void {
		this._layout.scroll(x, y);
	},

	/** Scrolls so that the view begins at this place (core pixels), at once or when drawing is allowed again. */
	onScrollTo(this: ScrollSection, place: MapEvents['scrollby']): void {
		// The hand says where the view goes. Following the caret of a selection that is dragged to the edge would
		// bring other text under the pointer, and so the next caret, and run through the document.
		if (this.containerObject?.isDraggingSomething()) return;
		if (this.containerObject?.drawingAllowed()) this._layout.scrollTo(place.x, place.y);
		else this.pendingScrollEvent = place;
	},

	/**
	 * The section container calls this whenever drawing is allowed again, and the mouse control when it is known
	 * how many clicks there are: until then the view stays.
	 */
	completePendingScroll(this: ScrollSection): void {
		if (app.activeDocument.mouseControl?.clickTimer !== undefined) return;
		const place = this.pendingScrollEvent;
		this.pendingScrollEvent = null;
		if (place) this.onScrollTo(place);
	},

	/** A drag has the pointer at this point of the canvas, in CSS pixels. */
	onHandleAutoScroll(this: ScrollSection, { pos }: MapEvents['handleautoscroll']): void {
		const { cX: width, cY: height } = this._layout.frameSize;
		const hasRoom = this._layout.laysRoomBeforeTheDocument();
		const { viewedRectangle: view, scrollProperties } = this._layout;
		const left = hasRoom ? scrollProperties.viewX / app.dpiScale : view.cX1;
		const top = hasRoom ? scrollProperties.viewY / app.dpiScale : view.cY1;
		const [x, y] = this._placeInFrame([pos.x, pos.y]);
		const [frozenX, frozenY] = this._frozenForDrag();
		this.onScrollVelocity({
			vx: towardsEdge(x, width, left, hasRoom, frozenX),
			vy: towardsEdge(y, height, top, hasRoom, frozenY),
		});
	},

	/** From a point of the canvas, in CSS pixels. On a sheet that runs from right to left, it counts from the right. */
	_placeInFrame(this: ScrollSection, [x, y]: Pair): Pair {
		const { xOffset, yOffset } = this._layout.scrollProperties;
		const fromLeft = x - xOffset / app.dpiScale;
		return [this.isRTL() ? this._layout.frameSize.cX - fromLeft : fromLeft, y - yOffset / app.dpiScale];
	},

	/**
	 * Up to where a drag finds what it looks for without a scroll back: on the cells that stay in place, and anywhere if it
	 * comes from there.
	 */
	_frozenForDrag(this: ScrollSection): Pair {
		const split = app.map._docLayer.getSplitPanesContext()?.getSplitPos();
		const press = this.containerObject?._press?.position;
		if (!split || !press) return [0, 0];
		const [x, y] = this._placeInFrame([press[0] / app.dpiScale, press[1] / app.dpiScale]);
		return [
			x < split.x ? Number.POSITIVE_INFINITY : split.x,
			y < split.y ? Number.POSITIVE_INFINITY : split.y,
		];
	},

	/** Both 0 ends the scrolling. */
	onScrollVelocity(this: ScrollSection, { vx, vy }: MapEvents['scrollvelocity']): void {
		if (!vx && !vy) {
			this.cancelAutoScroll();
			return;
		}
		// A drag reports at every move. Starting the timer anew each time would keep it from ever firing.
		if (this.autoScrollVelocity?.x === vx && this.autoScrollVelocity.y === vy) return;
		this.cancelAutoScroll();
		const velocity = { x: vx, y: vy };
		this.autoScrollVelocity = velocity;
		this.autoScrollTimer = app.timerRegistry.setInterval('autoscroll', () => this.onScrollBy(velocity), TICK);
	},

	cancelAutoScroll(this: ScrollSection): void {
		app.timerRegistry.clearInterval(this.autoScrollTimer);
		this.autoScrollTimer = undefined;
		this.autoScrollVelocity = null;
	},
};

/** The step for a pointer along one axis; `scrolled` is how far the view is from the start. */
function towardsEdge(
	position: number,
	frame: number,
	scrolled: number,
	hasRoom: boolean,
	frozen: number,
): number {
	if (position > frame - EDGE) return stepFor(position - (frame - EDGE), hasRoom);
	if (scrolled <= 0 || (position >= 0 && position < frozen)) return 0;
	return position < frozen + EDGE ? -stepFor(frozen + EDGE - position, hasRoom) : 0;
}

function stepFor(distance: number, hasRoom: boolean): number {
	if (!hasRoom) return STEP;
	const doublings = Math.max(0, distance - CALM_DISTANCE) / DOUBLING_DISTANCE;
	return Math.min(LARGEST_STEP, CALM_STEP * 2 ** doublings);
}
