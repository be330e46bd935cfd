/**
 * Zooming: Ctrl with the wheel, a pinch of two fingers, and whoever asks for a zoom level. It draws nothing
 * and covers the whole canvas; the active layout does the work.
 *
 * The view glides to its new scale and always ends on a whole level. Whatever interrupts it, a new size or a
 * click, finds it at that level.
 */

import type { ViewLayoutBase } from '../../../app/view/ViewLayoutBase';
import { app } from '../../../core/app';
import { type Pair, SimplePoint } from '../../../geometry/SimplePoint';
import { CanvasSectionObject } from '../../CanvasSectionObject';
import { CSections } from '../../CSections';

/**
 * A pinch on a touchpad arrives as wheel turns with Ctrl, of 100 times the logarithm of its scale; so much of
 * it is one level. A tick of a wheel is more, and counts as one level too.
 */
const TURN_PER_LEVEL = 100 * Math.log(1.2);
/** A pinch on a touchpad is over when no turn has come for so long, in ms. */
const TURNS_END_TIME = 120;

/** In so many ms the view goes two thirds of the way that is left, and it has arrived when so little is left. */
const GLIDE_TIME = 40;
const ARRIVED = 0.02;
const FRAME_TIME = 1000 / 60;

const reducedMotion = matchMedia('(prefers-reduced-motion: reduce)');

/** Levels of a zoom that runs. */
interface Glide {
	/** In sight. */
	shown: number;
	/** Where it goes. Between two levels only as long as a gesture may go on. */
	goal: number;
}

interface Pinch {
	/** Where the fingers began, or one joined them: the level, and how far they were apart. */
	level: number;
	distance: number;
	/** The canvas's corner on the page. */
	corner: Pair;
}

export class ZoomControl extends CanvasSectionObject {
	override windowSection = true;

	private glide?: Glide;
	private pinch?: Pinch;
	/** The place of the wheel's last turn, and when it was. */
	private turn?: { place: Pair; time: number };
	/** Of the animation, at its last frame. */
	private lastElapsedTime = 0;

	constructor() {
		super(CSections.ZoomControl.name, CSections.ZoomControl);
	}

	override onInitialize(): void {
		app.zoomControl = this;
		// There may be no frames any more.
		window.addEventListener('blur', () => this.finish(), { signal: this.signal });
		document.addEventListener('visibilitychange', () => this.finish(), { signal: this.signal });
	}

	/** The zoom level that the view has, or is on its way to. */
	get level(): number {
		return Math.round(this.glide?.goal ?? app.map.getZoom());
	}

	/**
	 * `anchor` stays where it is on the screen. Without one the caret does, if it is in sight, else the top of
	 * the view.
	 */
	zoomTo(level: number, anchor?: SimplePoint | null, animate = false): void {
		const goal = app.map._limitZoom(Math.round(level));
		if (goal === this.level) return;
		const { visible, rectangle } = app.file.textCursor;
		if (visible && app.isOwnCursorInView()) anchor ??= new SimplePoint(rectangle.x1, rectangle.y1);
		if (!this.glide) this.begin(anchor);
		if (animate) {
			this.glideTo(goal);
		} else {
			this.glide!.goal = goal;
			this.finish();
		}
	}

	/** Ends a zoom at once, at the level it was going to. */
	finish(): void {
		if (!this.glide) return;
		const { level } = this;
		this.glide = this.pinch = this.turn = undefined;
		this.layout.endZoom(level);
		if (this.isAnimating) this.containerObject?.stopAnimating();
	}

	// The wheel

	/** Ctrl and the wheel zoom around the place under the pointer. */
	override onMouseWheel(point: SimplePoint, [, dy]: Pair, event: WheelEvent): void {
		if (!event.ctrlKey || this.pinch) return;
		const turned = Math.max(-1, Math.min(1, dy / TURN_PER_LEVEL));
		const before = this.glide?.goal ?? app.map.getZoom();
		// Up is nearer.
		const goal = app.map._limitZoom(before - turned);
		if (goal === before) return;

		const place = point.pToArray();
		if (!this.glide || place.join() !== this.turn?.place.join()) this.beginAt(place);
		this.turn = { place, time: performance.now() };
		this.glideTo(goal);
	}

	// Fingers

	override onMultiTouchStart(event: TouchEvent): void {
		const { left, top } = this.context.canvas.getBoundingClientRect();
		const corner: Pair = [left, top];
		const { middle, distance } = readFingers(event, corner);
		this.beginAt(middle);
		this.pinch = { level: this.glide!.shown, distance, corner };
		this.containerObject?.stopAnimating();
	}

	/** The document goes with the fingers, to the side too. */
	override onMultiTouchMove(event: TouchEvent): void {
		if (!this.glide || !this.pinch) return;
		const { level, distance: before, corner } = this.pinch;
		const { middle, distance } = readFingers(event, corner);
		const wanted = app.activeDocument.getScaleZoom(distance / before, level);
		this.glide.shown = this.glide.goal = app.map._limitZoom(wanted);
		this.showFrame(middle);
		this.containerObject?.requestReDraw();
	}

	override onMultiTouchEnd(): void {
		if (!this.pinch) return;
		this.pinch = undefined;
		this.glideTo(this.level);
	}

	// What ends it early

	/** The place that is clicked should be the one that is seen. */
	override onMouseDown(): void {
		this.finish();
	}

	override onResize(): void {
		this.finish();
	}

	// The frames

	override onAnimate(_frameCount: number, elapsedTime: number): void {
		const { glide } = this;
		if (!glide) return;
		const time = elapsedTime - this.lastElapsedTime || FRAME_TIME;
		this.lastElapsedTime = elapsedTime;
		glide.shown += (glide.goal - glide.shown) * (1 - Math.exp(-time / GLIDE_TIME));
		if (Math.abs(glide.goal - glide.shown) < ARRIVED || reducedMotion.matches) glide.shown = glide.goal;
		this.showFrame();

		if (glide.shown !== glide.goal) return;
		if (Number.isInteger(glide.goal)) this.containerObject?.stopAnimating();
		else if (!this.turn || performance.now() - this.turn.time > TURNS_END_TIME) glide.goal = this.level;
	}

	override onAnimationEnded(): void {
		if (!this.pinch) this.finish();
	}

	private get layout(): ViewLayoutBase {
		return app.activeDocument.activeLayout;
	}

	private begin(anchor?: SimplePoint | null, place?: Pair): void {
		this.layout.beginZoom(anchor, place);
		const level = app.map.getZoom();
		this.glide ??= { shown: level, goal: level };
	}

	/** Zooms around what is seen at a point of the canvas. */
	private beginAt(point: Pair): void {
		const place = this.inView(point);
		this.begin(this.layout.pointInSight(place), place);
	}

	private glideTo(goal: number): void {
		this.glide!.goal = goal;
		if (this.isAnimating) return;
		// A scroll that still runs would hold it up.
		this.containerObject?.stopAnimating();
		this.lastElapsedTime = 0;
		if (!this.startAnimating({ defer: true })) this.finish();
	}

	private showFrame(point?: Pair): void {
		const scale = app.activeDocument.getZoomScale(this.glide!.shown);
		this.layout.stepZoom(scale, point && this.inView(point));
	}

	/** Sheets that run from right to left are laid out like others, and turned over on the canvas. */
	private inView([x, y]: Pair): Pair {
		return [app.sectionContainer.mirrorOnRTLSheet(x), y];
	}
}

/** Where the middle between two fingers is on the canvas, in core pixels, and their distance, which is never 0. */
function readFingers({ targetTouches: [one, other] }: TouchEvent, [left, top]: Pair) {
	const middle: Pair = [
		((one.clientX + other.clientX) / 2 - left) * app.dpiScale,
		((one.clientY + other.clientY) / 2 - top) * app.dpiScale,
	];
	const distance = Math.max(1, Math.hypot(one.clientX - other.clientX, one.clientY - other.clientY));
	return { middle, distance };
}
