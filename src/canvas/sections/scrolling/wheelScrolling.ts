/**
 * The wheel and the touchpad. A tick of a wheel adds a fixed distance, which the view travels frame by frame,
 * getting faster and then slower. A touchpad is smooth by itself: the view follows its own amounts, gathered
 * to one scroll a frame. Browsers don't say which of the two an event comes from, so its shape has to.
 */

import { app } from '../../../core/app';
import { Browser } from '../../../dom/Browser';
import type { Pair } from '../../../geometry/SimplePoint';
import type { ScrollSection } from './ScrollSection';

/** The change of speed per frame of 1/60 s, in line heights. */
const scrollAnimationAcceleration = 0.1;
/** The line heights that a tick adds. */
const scrollWheelDelta = 3;
/** For so long after a direct scroll, in ms, every event scrolls directly. */
const scrollDirectTimeoutMs = 100;
/** The time of a frame, in ms, for which speeds are given. */
const FRAME_TIME = 1000 / 60;
/** An animation lasts at least so long, in ms, once it has moved. */
const MINIMUM_TIME = 200;

/** What browsers report besides the standard distances; a notch of a wheel is 120. */
interface LegacyWheelEvent extends WheelEvent {
	readonly wheelDelta?: number;
	readonly wheelDeltaX?: number;
	readonly wheelDeltaY?: number;
}

const AXES = [0, 1] as const;

export const wheelScrolling = {
	_watchReducedMotion(this: ScrollSection): void {
		const query = matchMedia('(prefers-reduced-motion: reduce)');
		const update = () => {
			this.sectionProperties.animateWheelScroll =
				window.mode.isDesktop() &&
				!query.matches &&
				// There the system does it.
				!Browser.mac &&
				window.prefs.getBoolean('smoothScroll', true);
		};
		query.addEventListener('change', update, { signal: this.signal });
		update();
	},

	scrollByWheel(this: ScrollSection, [dx, dy]: Pair, event: WheelEvent): void {
		if (event.ctrlKey) {
			// A zoom, which the zoom section makes; the browser's own must not come on top.
			event.preventDefault();
			event.stopImmediatePropagation();
			this.stopPropagating();
			return;
		}
		this.map.fire('closepopups');
		// Browsers take a swipe to the side for a step through the page's history.
		if (event.deltaX) event.preventDefault();

		const vertical = Math.abs(dy) > Math.abs(dx);
		const amount = (vertical ? dy : dx) * app.dpiScale;
		const distance: Pair = vertical && !event.shiftKey ? [0, amount] : [amount, 0];
		if (this._isWheelTick(event)) this.animateScroll(distance);
		else this._scrollDirectly(distance);
	},

	_scrollDirectly(this: ScrollSection, distance: Pair): void {
		const properties = this.sectionProperties;
		properties.animatingScroll = false;
		app.timerRegistry.clearTimeout(properties.scrollAnimationDisableTimeout);
		properties.scrollAnimationDisableTimeout = app.timerRegistry.setTimeout(
			'directscroll',
			() => {
				properties.scrollAnimationDisableTimeout = undefined;
			},
			scrollDirectTimeoutMs,
		);
		for (const axis of AXES) properties.scrollWheelDelta[axis] += distance[axis];
		if (!this.isAnimating) this.startAnimating({ defer: true });
	},

	_isWheelTick(this: ScrollSection, event: LegacyWheelEvent): boolean {
		const properties = this.sectionProperties;
		if (!properties.animateWheelScroll || properties.scrollAnimationDisableTimeout !== undefined)
			return false;

		const { deltaX, deltaY, wheelDelta = 0, wheelDeltaX = 0, wheelDeltaY = 0 } = event;
		if (event.deltaMode !== WheelEvent.DOM_DELTA_PIXEL) {
			// Where wheels count in lines, what counts in pixels is a touchpad.
			properties.scrollQuirks = false;
			// A touchpad that counts in lines reports small amounts besides.
			if (Math.abs(wheelDeltaX) <= 32 && Math.abs(wheelDeltaY) <= 32) return false;
		} else if (!properties.scrollQuirks) {
			return false;
		}
		if (deltaX && deltaY) return false;
		if (!properties.scrollQuirks) return true;

		properties.clockIsFine ||= performance.now() % 1 !== 0;
		const notched = wheelDelta % 60 === 0;
		const fractional = deltaX % 1 !== 0 || deltaY % 1 !== 0;
		if (fractional && !(properties.clockIsFine && notched)) return false;
		return notched || !properties.clockIsFine;
	},

	/** Adds a tick of the wheel to the smooth scroll. Only the signs count: every tick goes equally far. */
	animateScroll(this: ScrollSection, distance: Pair): void {
		const properties = this.sectionProperties;
		for (const axis of AXES) {
			const direction = Math.sign(distance[axis]);
			if (!direction) continue;
			if (direction !== properties.scrollAnimationDirection[axis]) {
				properties.scrollAnimationVelocity[axis] = 0;
				properties.scrollAnimationAcc[axis] = 0;
				properties.scrollAnimationDirection[axis] = direction;
			}
			properties.scrollAnimationDelta[axis] = this._lineHeight() * scrollWheelDelta * direction;
		}
		if (properties.animatingScroll) return;
		properties.animatingScroll = true;
		properties.lastElapsedTime = 0;
		if (this.startAnimating({ defer: true })) return;
		if (this.isAnimating) this.resetAnimation();
		// Another section animates, such as a zoom: the tick is lost.
		else properties.animatingScroll = false;
	},

	animateWheel(this: ScrollSection, elapsedTime: number): void {
		const properties = this.sectionProperties;
		const frames = (elapsedTime - properties.lastElapsedTime) / FRAME_TIME;
		properties.lastElapsedTime = elapsedTime;

		const [horizontal, vertical] = properties.animatingScroll
			? [this._smoothStep(0, frames), this._smoothStep(1, frames)]
			: properties.scrollWheelDelta;
		if (!properties.animatingScroll) properties.scrollWheelDelta = [0, 0];
		if (horizontal) this.scrollHorizontalWithOffset(horizontal);
		if (vertical) this.scrollVerticalWithOffset(vertical);

		const moves = properties.scrollAnimationVelocity.some((velocity) => velocity !== 0);
		const goesOn = properties.animatingScroll && (frames <= 0 || moves);
		if (!goesOn && !(elapsedTime > 0 && elapsedTime < MINIMUM_TIME)) this.containerObject?.stopAnimating();
	},

	/**
	 * The way along an axis in the time of so many frames of 1/60 s. It is walked frame by frame, so that a
	 * tick goes equally far on slow and fast screens, and when the page stumbles.
	 */
	_smoothStep(this: ScrollSection, axis: 0 | 1, frames: number): number {
		const properties = this.sectionProperties;
		const acceleration = this._lineHeight() * scrollAnimationAcceleration;
		let velocity = properties.scrollAnimationVelocity[axis];
		let rest = Math.abs(properties.scrollAnimationAcc[axis] + properties.scrollAnimationDelta[axis]);
		let way = 0;
		for (let left = frames; left > 0 && (rest || velocity); left--) {
			const part = Math.min(1, left);
			velocity = Math.max(0, velocity + (rest ? acceleration : -acceleration) * part);
			way += velocity * part;
			rest = Math.max(0, rest - velocity * part);
		}
		const direction = properties.scrollAnimationDirection[axis];
		properties.scrollAnimationDelta[axis] = 0;
		properties.scrollAnimationAcc[axis] = rest * direction;
		properties.scrollAnimationVelocity[axis] = velocity;
		return way * direction;
	},

	endWheelAnimation(this: ScrollSection): void {
		const properties = this.sectionProperties;
		properties.animatingScroll = false;
		properties.scrollAnimationAcc = [0, 0];
		properties.scrollAnimationVelocity = [0, 0];
		properties.scrollAnimationDirection = [0, 0];
	},

	/** In core pixels. */
	_lineHeight(this: ScrollSection): number {
		return (this.containerObject?.getScrollLineHeight() ?? 0) * app.dpiScale;
	},
};
