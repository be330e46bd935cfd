/**
 * The scroll bars, and every way in which the document is scrolled: bar drags, the wheel, drags that reach
 * the edge of the frame, and other parts' requests. It covers the whole canvas and hears of the pointer before
 * the section under it. How far the view is scrolled is the active layout's to say; this section draws it and
 * asks for more.
 */

import type { ViewLayoutBase } from '../../../app/view/ViewLayoutBase';
import { app } from '../../../core/app';
import { addTopics, joinTopics } from '../../../core/joinTopics';
import type { Pair, SimplePoint } from '../../../geometry/SimplePoint';
import type { MapEvents } from '../../../map/events';
import { CanvasSectionObject, type DragDistance, type PressEvent } from '../../CanvasSectionObject';
import { CSections } from '../../CSections';
import { autoScroll } from './autoScroll';
import { scrollBarDrag } from './scrollBarDrag';
import { scrollBars, thinBar } from './scrollBars';
import { wheelScrolling } from './wheelScrolling';

const topics = joinTopics(scrollBars, scrollBarDrag, wheelScrolling, autoScroll);
type Topics = typeof topics;

/** Lengths are core pixels; pairs hold the horizontal value first. */
function initialProperties() {
	const desktop = window.mode.isDesktop();
	const type = app.map._docLayer._docType;
	return {
		// The bars
		/** Of thumbs and tracks. */
		scrollBarThickness: thinBar(),
		scrollBarRailwayAlpha: type === 'spreadsheet' ? 1 : 0.5,
		scrollBarThumbColor: '',
		scrollBarRailwayColor: '',
		sliderColor: '',
		sliderArrowColor: '',
		drawVerticalScrollBar: desktop,
		drawHorizontalScrollBar: desktop,
		alwaysDrawVerticalScrollBar: desktop ? type === 'text' : type === 'spreadsheet',
		mouseIsOnVerticalScrollBar: false,
		mouseIsOnHorizontalScrollBar: false,

		// A drag of a bar
		/** The bar is held. */
		clickScrollVertical: false,
		clickScrollHorizontal: false,
		/** Where the view was scrolled to when the bar was taken hold of. */
		viewAtDragStart: [0, 0] as Pair,
		/** The middle of the view before that, where Escape brings it back while it is listened for. */
		viewBeforeTheBarDrag: undefined as { middle: SimplePoint; listening: AbortController } | undefined,

		// The wheel
		/** A tick of the wheel scrolls smoothly. */
		animateWheelScroll: false,
		animatingScroll: false,
		/** Of the animation, at its last frame. */
		lastElapsedTime: 0,
		/** The distance of a tick that no frame has taken up yet. */
		scrollAnimationDelta: [0, 0] as Pair,
		/** What is left to travel. */
		scrollAnimationAcc: [0, 0] as Pair,
		/** Per frame; never negative. */
		scrollAnimationVelocity: [0, 0] as Pair,
		scrollAnimationDirection: [0, 0] as Pair,
		/** While it runs, everything scrolls directly. */
		scrollAnimationDisableTimeout: undefined as number | undefined,
		/** The direct distance gathered since the last frame. */
		scrollWheelDelta: [0, 0] as Pair,
		/** The shape of pixel distances tells a wheel from a touchpad. */
		scrollQuirks: true,
		/** The browser's clock tells fractions of a millisecond. */
		clockIsFine: false,
	};
}

export interface ScrollSection extends Topics {}

export class ScrollSection extends CanvasSectionObject {
	static {
		addTopics(ScrollSection, topics);
	}

	declare sectionProperties: ReturnType<typeof initialProperties>;

	override windowSection = true;

	readonly map = app.map;
	autoScrollVelocity: { x: number; y: number } | null = null;
	autoScrollTimer?: number;
	/** Where to scroll to once drawing is allowed again. */
	pendingScrollEvent: MapEvents['scrollby'] | null = null;
	/** Until it fires, the pointer may only be crossing a bar. */
	_thickenTimer?: number;
	/** Where the slider of phones was last drawn; the timer runs until it rests there. */
	_sliderAt?: number;
	_sliderTimer?: number;

	/** `isRTL` tells whether the view shows a sheet that runs from right to left. */
	constructor(readonly isRTL: () => boolean = () => false) {
		super(CSections.Scroll.name, CSections.Scroll);
	}

	override onInitialize(): void {
		this.map.on('scrollby', this.onScrollBy, this, this.signal);
		this.map.on('scrollvelocity', this.onScrollVelocity, this, this.signal);
		this.map.on('handleautoscroll', this.onHandleAutoScroll, this, this.signal);
		this.map.on('darkmodechanged', this.refreshScrollBarColors, this, this.signal);
		this.sectionProperties = initialProperties();
		this.refreshScrollBarColors();
		this._watchReducedMotion();
	}

	/** Also when the window has another pixel ratio. */
	override onResize(): void {
		this.setScrollBarThickness(thinBar());
	}

	override onDraw(): void {
		this.drawScrollBars();
	}

	override onMouseDown(point: SimplePoint, event: PressEvent): void {
		this._hover(point);
		this.takeHoldOfBar(point, event);
	}

	override onMouseMove(point: SimplePoint, dragDistance: DragDistance | null): void {
		if (dragDistance && this.dragHeldBar(dragDistance)) return;
		this._hover(point);
	}

	override onMouseUp(point: SimplePoint, event: PressEvent): void {
		this.letGoOfBar(event);
		if (event.type === 'touchend') this.onMouseLeave();
		else this._hover(point);
	}

	override onRemove(): void {
		this.cancelAutoScroll();
		this.stopListeningForEscape();
	}

	override onMouseLeave(): void {
		this.hideVerticalScrollBar();
		this.hideHorizontalScrollBar();
	}

	override onMiddleClick(point: SimplePoint): void {
		this._hover(point);
	}

	override onMouseWheel(_point: SimplePoint, delta: Pair, event: WheelEvent): void {
		this.scrollByWheel(delta, event);
	}

	override onAnimate(_frameCount: number, elapsedTime: number): void {
		this.animateWheel(elapsedTime);
	}

	override onAnimationEnded(): void {
		this.endWheelAnimation();
	}

	get _layout(): ViewLayoutBase {
		return app.activeDocument.activeLayout;
	}

	_canScrollVertical(): boolean {
		const frame = this.containerObject?.getDocumentAnchorSection();
		return !!frame && this._layout.canScrollVertical(frame);
	}

	_canScrollHorizontal(): boolean {
		const frame = this.containerObject?.getDocumentAnchorSection();
		return !!frame && this._layout.canScrollHorizontal(frame);
	}

	/** The user scrolls down, or up by a negative offset. */
	scrollVerticalWithOffset(offset: number): boolean {
		if (!this._canScrollVertical()) return false;
		this._layout.scroll(0, offset, true);
		return true;
	}

	/** To the right on the screen, whichever way the sheet runs. */
	scrollHorizontalWithOffset(offset: number): boolean {
		if (!this._canScrollHorizontal()) return false;
		this._layout.scroll(this.isRTL() ? -offset : offset, 0, true);
		return true;
	}
}
