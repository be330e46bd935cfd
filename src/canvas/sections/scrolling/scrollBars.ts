/** How the scroll bars look, when they show, and whether the pointer is on one. */

import { app } from '../../../core/app';
import { themeColor } from '../../../dom/themeColor';
import type { SimplePoint } from '../../../geometry/SimplePoint';
import type { ScrollSection } from './ScrollSection';

/** A pointer that rests on a bar for so long, in ms, makes the bars thicker. */
const THICKEN_DELAY = 100;

const IDLE_ALPHA = 0.5;
const HELD_ALPHA = 0.8;

/** The slider of phones lies over the cells. People can read these once it has rested for so long, in ms. */
const SLIDER_REST = 2000;
const RESTING_ALPHA = 0.2;

/** The thickness of a bar, in whole device pixels. */
export const thinBar = () => 6 * app.roundedDpiScale;
const thickBar = () => 8 * app.roundedDpiScale;
const sliderRadius = () => 24 * app.roundedDpiScale;

/**
 * Methods that run with a ScrollSection as `this`. Pointer handling sets flags in
 * `sectionProperties` and requests a redraw; drawing combines these flags with the geometry in the
 * layout's `scrollProperties`. Hit tests read the same geometry, so a change to where something is
 * drawn has to be made there too.
 */
export const scrollBars = {
	// The colours are read once and kept, so a change of theme shows only after another call. A
	// variable that yields nothing falls back to a fixed colour.
	refreshScrollBarColors(this: ScrollSection): void {
		const properties = this.sectionProperties;
		properties.scrollBarThumbColor = themeColor('--color-scrollbar-thumb') || '#7E8182';
		properties.scrollBarRailwayColor = themeColor('--color-scrollbar-railway') || '#EFEFEF';
		properties.sliderColor = themeColor('--color-scroll-slider') || 'white';
		properties.sliderArrowColor = themeColor('--color-scroll-slider-arrow') || '#7E8182';
		this.containerObject?.requestReDraw();
	},

	drawScrollBars(this: ScrollSection): void {
		// Comes first, because the thumb positions and sizes read below are taken from these
		// properties.
		this._layout.refreshScrollProperties();
		const properties = this.sectionProperties;
		const scrolls = properties.drawVerticalScrollBar && this._canScrollVertical();
		// The second flag draws the vertical bar even where there is nothing to scroll; the
		// horizontal one has no such exception.
		if (scrolls || properties.alwaysDrawVerticalScrollBar) {
			if (window.mode.isSmallScreenDevice()) this._drawSlider();
			else this._drawVerticalBar();
		}
		if (properties.drawHorizontalScrollBar && this._canScrollHorizontal()) this._drawHorizontalBar();
		// The fills leave their own alpha on the context, and whatever is drawn next would come
		// out translucent.
		this.context.globalAlpha = 1;
	},

	_drawVerticalBar(this: ScrollSection): void {
		const { scrollBarThickness: thickness, clickScrollVertical } = this.sectionProperties;
		const {
			edgeOffset,
			xOffset,
			startY,
			verticalScrollSize,
			verticalScrollRailwayOffset,
			verticalScrollRailwayLength,
		} = this._layout.scrollProperties;
		// On a sheet that runs from right to left the vertical bar is at the left edge, after
		// `xOffset`.
		const x = this.isRTL() ? xOffset + edgeOffset : this.size[0] - thickness - edgeOffset;
		this._fillTrack(x, verticalScrollRailwayOffset, thickness, verticalScrollRailwayLength);
		this._fillThumb(clickScrollVertical, x, startY, thickness, verticalScrollSize - thickness);
	},

	_drawHorizontalBar(this: ScrollSection): void {
		const { scrollBarThickness: thickness, clickScrollHorizontal } = this.sectionProperties;
		const { edgeOffset, horizontalScrollSize, horizontalScrollRailwayOffset, horizontalScrollRailwayLength } =
			this._layout.scrollProperties;
		const y = this.size[1] - thickness - edgeOffset;
		this._fillTrack(horizontalScrollRailwayOffset, y, horizontalScrollRailwayLength, thickness);
		this._fillThumb(
			clickScrollHorizontal,
			this._horizontalThumbStart(),
			y,
			horizontalScrollSize - thickness,
			thickness,
		);
	},

	/** Where the thumb is drawn: mirrored on a sheet that runs from right to left. */
	_horizontalThumbStart(this: ScrollSection): number {
		const { startX, xOffset, horizontalScrollLength, horizontalScrollSize } = this._layout.scrollProperties;
		if (!this.isRTL()) return startX;
		const length = horizontalScrollSize - this.sectionProperties.scrollBarThickness;
		// Reflects the thumb within its track. With `xOffset` 50, a track of 800, `startX` 150 and
		// a drawn length of 100, it starts at 100 + 800 - 150 - 100 = 650: it ends 100 before the
		// track's right end, as it began 100 after the left one.
		return 2 * xOffset + horizontalScrollLength - startX - length;
	},

	/** There is none beside dark paper. */
	_fillTrack(this: ScrollSection, x: number, y: number, width: number, height: number): void {
		const isPaper = ['text', 'drawing'].includes(app.map._docLayer._docType);
		// Only the track is left out; the thumb is filled by the caller in either case.
		if (isPaper && app.map.uiManager.isBackgroundDark()) return;
		this.context.globalAlpha = this.sectionProperties.scrollBarRailwayAlpha;
		this.context.fillStyle = this.sectionProperties.scrollBarRailwayColor;
		this.context.fillRect(x, y, width, height);
	},

	_fillThumb(this: ScrollSection, held: boolean, x: number, y: number, width: number, height: number): void {
		this.context.globalAlpha = held ? HELD_ALPHA : IDLE_ALPHA;
		this.context.fillStyle = this.sectionProperties.scrollBarThumbColor;
		this.context.fillRect(x, y, width, height);
	},

	/** Phones have no bar but a round slider with two arrows, half a radius of it beyond the edge. */
	_drawSlider(this: ScrollSection): void {
		const { context } = this;
		const scale = app.roundedDpiScale;
		const radius = sliderRadius();
		const { xOffset, startY } = this._layout.scrollProperties;
		const x = this.isRTL() ? xOffset + radius / 2 : this.size[0] - radius / 2;
		// `startY` is the top of the circle. `_isOnVerticalStrip` tests against this same centre,
		// so the two must change together.
		const y = startY + radius;
		const { clickScrollVertical: isHeld, sliderColor, sliderArrowColor } = this.sectionProperties;
		// Drawing is what notices a scroll: a thumb at another place than last time makes the
		// slider more opaque again and restarts its rest.
		if (startY !== this._sliderAt) this._wakeSlider(startY);
		// A pending timer means that it moved lately; no timer means rest. Being held goes before
		// both.
		const isResting = this._sliderTimer === undefined;
		context.globalAlpha = isHeld ? HELD_ALPHA : isResting ? RESTING_ALPHA : IDLE_ALPHA;
		context.fillStyle = sliderColor;
		context.strokeStyle = sliderArrowColor;
		context.beginPath();
		context.arc(x, y, radius, 0, 2 * Math.PI);
		context.fill();
		context.stroke();

		const side = 10 * scale;
		context.fillStyle = sliderArrowColor;
		// Two equilateral triangles, -1 pointing up and 1 down. At scale 1 each base is 5 from the
		// centre and 10 wide, and the tip is 10 · sin 60°, about 8.66, further out.
		for (const up of [-1, 1]) {
			const base = y + up * 5 * scale;
			context.beginPath();
			context.moveTo(x - side / 2, base);
			context.lineTo(x + side / 2, base);
			context.lineTo(x, base + up * side * Math.sin(Math.PI / 3));
			context.fill();
		}
	},

	// Clearing the earlier timer makes the rest count from the last movement. The place is
	// remembered, so the redraw at the end of the rest finds it unchanged and doesn't wake the
	// slider again.
	_wakeSlider(this: ScrollSection, at: number): void {
		this._sliderAt = at;
		app.timerRegistry.clearTimeout(this._sliderTimer);
		const rest = () => {
			this._sliderTimer = undefined;
			this.containerObject?.requestReDraw();
		};
		this._sliderTimer = app.timerRegistry.setTimeout('sliderrests', rest, SLIDER_REST);
	},

	/** True when the thickness has changed. */
	setScrollBarThickness(this: ScrollSection, thickness: number): boolean {
		if (this.sectionProperties.scrollBarThickness === thickness) return false;
		this.sectionProperties.scrollBarThickness = thickness;
		return true;
	},

	increaseScrollBarThickness(this: ScrollSection): void {
		if (this.setScrollBarThickness(thickBar())) this.containerObject?.requestReDraw();
	},

	showVerticalScrollBar(this: ScrollSection): void {
		this._show('drawVerticalScrollBar');
	},

	showHorizontalScrollBar(this: ScrollSection): void {
		this._show('drawHorizontalScrollBar');
	},

	_show(this: ScrollSection, bar: 'drawVerticalScrollBar' | 'drawHorizontalScrollBar'): void {
		const properties = this.sectionProperties;
		if (!properties[bar]) {
			properties[bar] = true;
			this.containerObject?.requestReDraw();
		}
		// A function, because it is asked twice: now, and again after the delay, when the pointer
		// may have left.
		const mouseIsOnBar = () =>
			properties.mouseIsOnVerticalScrollBar || properties.mouseIsOnHorizontalScrollBar;
		// Both bars share one timer, and later moves don't restart it, so a pointer that keeps
		// moving along a bar thickens it as well.
		if (!mouseIsOnBar() || this._thickenTimer !== undefined) return;
		this._thickenTimer = app.timerRegistry.setTimeout(
			'thickenscrollbars',
			() => {
				this._thickenTimer = undefined;
				if (mouseIsOnBar()) this.increaseScrollBarThickness();
			},
			THICKEN_DELAY,
		);
	},

	hideVerticalScrollBar(this: ScrollSection): void {
		this.sectionProperties.mouseIsOnVerticalScrollBar = false;
		// Such a bar stays drawn when the pointer leaves; `_hide` then only makes it thin again.
		const alwaysThere = window.mode.isDesktop() && app.map._docLayer.isTavlo();
		this._hide('drawVerticalScrollBar', alwaysThere);
	},

	hideHorizontalScrollBar(this: ScrollSection): void {
		this.sectionProperties.mouseIsOnHorizontalScrollBar = false;
		this._hide('drawHorizontalScrollBar');
	},

	_hide(
		this: ScrollSection,
		bar: 'drawVerticalScrollBar' | 'drawHorizontalScrollBar',
		alwaysThere = false,
	): void {
		const hides = this.sectionProperties[bar] && !alwaysThere;
		if (hides) this.sectionProperties[bar] = false;
		// The thickness has to be set first: with `hides` in front, the `||` would skip the call
		// and the bar would come back thick. Both bars share this one thickness.
		if (this.setScrollBarThickness(thinBar()) || hides) this.containerObject?.requestReDraw();
	},

	/**
	 * Whether the point is on a bar that can scroll. A bar that can is shown: always on a desktop, elsewhere
	 * while it is touched.
	 */
	isMouseOnScrollBar(this: ScrollSection, point: SimplePoint): boolean {
		const properties = this.sectionProperties;
		const desktop = window.mode.isDesktop();

		// Set before the bar is shown, since `_show` reads these flags to decide whether to start
		// the thickening.
		properties.mouseIsOnHorizontalScrollBar = this._isOnHorizontalStrip(point);
		if (this._canScrollHorizontal() && (desktop || properties.mouseIsOnHorizontalScrollBar)) {
			this.showHorizontalScrollBar();
		} else if (properties.drawHorizontalScrollBar) {
			this.hideHorizontalScrollBar();
		} else {
			properties.mouseIsOnHorizontalScrollBar = false;
		}

		properties.mouseIsOnVerticalScrollBar = this._isOnVerticalStrip(point);
		if (this._canScrollVertical() && (desktop || properties.mouseIsOnVerticalScrollBar)) {
			this.showVerticalScrollBar();
		} else {
			this.hideVerticalScrollBar();
		}

		// The branches above have cleared the flag of a bar that can't scroll, so its strip counts
		// as document here.
		const onBar = properties.mouseIsOnVerticalScrollBar || properties.mouseIsOnHorizontalScrollBar;
		if (onBar) this.setCursorForScrollBar();
		return onBar;
	},

	_isOnVerticalStrip(this: ScrollSection, { pX, pY }: SimplePoint): boolean {
		const { usableThickness, startY, xOffset, yOffset } = this._layout.scrollProperties;
		if (pX < xOffset || pY < yOffset) return false;
		// The distance from the edge that has the bar, so that the checks below hold for both
		// directions.
		const fromEdge = this.isRTL() ? pX - xOffset : this.size[0] - pX;
		if (fromEdge <= usableThickness) return true;
		// The slider of phones is wider than the strip.
		if (!window.mode.isSmallScreenDevice() || !this.sectionProperties.alwaysDrawVerticalScrollBar)
			return false;
		const radius = sliderRadius();
		// The circle of `_drawSlider`, centred half a radius inside the edge. With a radius of 24
		// and `startY` 100 the centre is 12 from the edge at 124, and at that height the slider
		// can be hit up to 36 from the edge.
		return Math.hypot(fromEdge - radius / 2, pY - startY - radius) <= radius;
	},

	_isOnHorizontalStrip(this: ScrollSection, point: SimplePoint): boolean {
		const { usableThickness, xOffset, horizontalScrollRightOffset, horizontalScrollLength } =
			this._layout.scrollProperties;
		if (point.pY < this.size[1] - usableThickness || point.pX < xOffset) return false;
		// The stretch of `horizontalScrollRightOffset` is left out at the side of the vertical
		// bar, which is the left one when the sheet runs from right to left.
		return this.isRTL()
			? point.pX >= xOffset + horizontalScrollRightOffset && point.pX <= xOffset + horizontalScrollLength
			: point.pX <= this.size[0] - horizontalScrollRightOffset;
	},

	setCursorForScrollBar(this: ScrollSection): void {
		this.context.canvas.style.cursor = 'pointer';
		this.context.canvas.classList.remove('spreadsheet-cursor');
	},

	/** A pointer on a bar isn't on the document below, unless it drags something there. */
	_hover(this: ScrollSection, point: SimplePoint): void {
		// Asked during a drag too, because the call also shows and hides the bars; only stopping
		// the event depends on the drag.
		const onBar = this.isMouseOnScrollBar(point);
		if (onBar && !this.containerObject?.isDraggingSomething()) this.stopPropagating();
	},
};
