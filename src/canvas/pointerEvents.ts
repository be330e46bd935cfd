/**
 * From the canvas's DOM events to the hooks of the sections. A press, its drag and its release belong to the
 * section that was pressed, wherever the pointer goes meanwhile. Window sections hear of everything first and
 * may keep it for themselves.
 */

import { app } from '../core/app';
import { type Pair, SimplePoint } from '../geometry/SimplePoint';
import type { CanvasSectionContainer, Press } from './CanvasSectionContainer';
import type { CanvasSectionObject, DragDistance, PressEvent } from './CanvasSectionObject';

/** CSS pixels per line of a wheel that counts in lines. */
const scrollLineHeight = 16;

/** So many CSS pixels a press may tremble and still be a click. */
const clickTolerance = 2;

/** For so many milliseconds after a touch, mouse events are the browser's copies of it. */
const touchEchoTime = 700;

type Hook = (section: CanvasSectionObject, point: SimplePoint) => void;

export const pointerEvents = {
	/**
	 * The canvas's own handler properties are used, so that whoever must see an event before the sections do
	 * can add a capturing listener.
	 */
	_listenToPointer(this: CanvasSectionContainer): void {
		const { canvas } = this;
		// Fingers move the document, not the page.
		canvas.style.touchAction = 'none';
		canvas.onpointerdown = (event) => {
			this._pointerId = event.pointerId;
		};

		const unlessFromTouch = (handler: (event: MouseEvent) => void) => (event: MouseEvent) => {
			if (event.timeStamp - this._lastTouchTime > touchEchoTime) handler(event);
		};
		// Other buttons have no drag: a right press may never be released here, as a menu opens over it.
		canvas.onmousedown = unlessFromTouch((event) => {
			if (event.button === 0) this._onPress(event);
		});
		canvas.onmouseup = unlessFromTouch((event) => {
			if (event.button === 0) this._onRelease(event);
		});
		canvas.onmousemove = unlessFromTouch((event) => {
			// The button was released where the page can't see it.
			if (this._press?.held && !(event.buttons & 1)) this._onRelease(event);
			this._onMove(event);
		});
		// Or will be, in the program that has the keyboard now. The drag ends where it has come to.
		const releaseDrag = () => {
			const lastMove = this._press?.held ? this._press.lastMove : undefined;
			if (lastMove) this._onRelease(lastMove);
		};
		window.addEventListener('blur', releaseDrag, { signal: this._lifetime.signal });
		canvas.onmouseleave = (event) => this._onLeave(event);
		canvas.onclick = (event) => this._onClick(event, (section, point) => section.onClick(point, event));
		canvas.ondblclick = (event) =>
			this._onClick(event, (section, point) => section.onDoubleClick(point, event));
		canvas.onauxclick = (event) => {
			if (event.button !== 1) return;
			this._deliver(this._pointOf(event), (section, point) => section.onMiddleClick(point, event));
		};
		canvas.oncontextmenu = (event) => {
			this._deliver(this._pointOf(event), (section, point) => section.onContextMenu(point, event));
		};
		canvas.onwheel = (event) => this.onMouseWheel(event);

		// Browsers without a touchscreen lack the properties for these.
		for (const type of ['touchstart', 'touchmove', 'touchend'] as const) {
			canvas.addEventListener(type, (event) => this._onTouch(event), { passive: true });
		}
		canvas.addEventListener('touchcancel', (event) => {
			this.cancelDragging();
			this._onTouch(event);
		});

		// Otherwise the browser opens what is dropped here.
		canvas.ondragover = (event) => event.preventDefault();
		canvas.ondrop = (event) => {
			event.preventDefault();
			this._deliver(this._pointOf(event), (section, point) => section.onDrop(point, event));
		};
	},

	/** The topmost section at a point of the canvas. */
	findSectionContainingPoint(
		this: CanvasSectionContainer,
		point: Pair,
		interactableOnly = true,
	): CanvasSectionObject | null {
		for (let at = this.sections.length - 1; at >= 0; at--) {
			const section = this.sections[at];
			if (section.windowSection || !section.isInSight()) continue;
			if (interactableOnly && !section.interactable) continue;
			const frame = this._uncoveredFrame(section);
			if (frame && !contains(frame.myTopLeft, frame.size, point)) continue;
			if (!contains(section.myTopLeft, section.size, point)) continue;
			const [left, top] = section.myTopLeft;
			if (!interactableOnly || section.takesPointerAt([point[0] - left, point[1] - top])) return section;
		}
		return null;
	},

	isDraggingSomething(this: CanvasSectionContainer): boolean {
		return !!this._press?.held && this._press.dragged;
	},

	/** From the press, while something is dragged. */
	getDragDistance(this: CanvasSectionContainer): DragDistance | null {
		return this._press && this.isDraggingSomething() ? this._press.distance : null;
	},

	/** Calls the running press or drag off. The button may stay down; its moves are no drag any more. */
	cancelDragging(this: CanvasSectionContainer): void {
		if (!this._press?.held) return;
		const target = this._pressedSection();
		this._press.held = false;
		this._press.dragged = true;
		this.targetSection = undefined;
		this.releasePointerForDrag();
		target?.onDragCancel();
	},

	/** Where the pointer was last on the canvas; nothing while it is elsewhere. */
	getMousePosition(this: CanvasSectionContainer): Pair | null {
		return this._mousePosition;
	},

	/** Whether the pointer is over the section, and no section in front of it. */
	isHovered(this: CanvasSectionContainer, section: CanvasSectionObject): boolean {
		return this._hoveredSection === section;
	},

	isMouseInside(this: CanvasSectionContainer): boolean {
		return this._mousePosition !== null;
	},

	/** Brings the pointer's events here wherever it goes, until its release. Every press does this. */
	capturePointerForDrag(this: CanvasSectionContainer): void {
		if (this._pointerId !== undefined) this.canvas.setPointerCapture(this._pointerId);
	},

	releasePointerForDrag(this: CanvasSectionContainer): void {
		if (this._pointerId !== undefined && this.canvas.hasPointerCapture(this._pointerId)) {
			this.canvas.releasePointerCapture(this._pointerId);
		}
	},

	/** CSS pixels per line of a wheel. */
	getScrollLineHeight(this: CanvasSectionContainer): number {
		return scrollLineHeight;
	},

	/** Called in a hook: the event or notice goes to no further section. */
	stopPropagating(this: CanvasSectionContainer): void {
		this._propagationStopped = true;
	},

	onMouseWheel(this: CanvasSectionContainer, event: WheelEvent): void {
		const point = this._pointOf(event);
		let unit = 1;
		if (event.deltaMode === WheelEvent.DOM_DELTA_LINE) unit = scrollLineHeight;
		if (event.deltaMode === WheelEvent.DOM_DELTA_PAGE) unit = this.height / app.dpiScale;
		if (this.findSectionContainingPoint(point)) {
			const delta: Pair = [event.deltaX * unit, event.deltaY * unit];
			this._deliver(point, (section, local) => section.onMouseWheel(local, delta, event));
		}
		app.idleHandler.notifyActive();
	},

	_onPress(this: CanvasSectionContainer, event: PressEvent): void {
		const position = this._pointOf(event);
		const press: Press = { position, distance: [0, 0], held: true, dragged: false, kept: false };
		this._press = press;
		this.targetSection = this.findSectionContainingPoint(position)?.name;
		this.capturePointerForDrag();
		press.kept = !this._deliver(position, (section, point) => section.onMouseDown(point, event));
	},

	_onMove(this: CanvasSectionContainer, event: PressEvent): void {
		const position = this._pointOf(event);
		this._mousePosition = contains([0, 0], [this.width, this.height], position) ? position : null;
		const press = this._press;
		if (press?.held) {
			const distance: DragDistance = [position[0] - press.position[0], position[1] - press.position[1]];
			press.distance = distance;
			press.dragged ||= Math.hypot(...distance) > clickTolerance * app.dpiScale;
			if (!press.dragged) return;
			if (!('touches' in event)) press.lastMove = event;
			this._deliver(
				position,
				(section, point) => section.onMouseMove(point, distance, event),
				this._pressedSection(),
			);
			return;
		}
		const under = this.findSectionContainingPoint(position);
		if (under !== this._hoveredSection) {
			const left = this._hoveredSection;
			this._hoveredSection = under;
			left?.onMouseLeave(localPoint(left, position), event);
			under?.onMouseEnter(localPoint(under, position), event);
		}
		this._deliver(position, (section, point) => section.onMouseMove(point, null, event), under);
	},

	/** Also when nothing was pressed here: a drag that was called off ends with a release too. */
	_onRelease(this: CanvasSectionContainer, event: PressEvent): void {
		const position = this._pointOf(event);
		const press = this._press;
		const target = press?.held ? this._pressedSection() : this.findSectionContainingPoint(position);
		try {
			const reached = this._deliver(position, (section, point) => section.onMouseUp(point, event), target);
			if (press && !reached) press.kept = true;
		} finally {
			if (press) press.held = false;
			this.targetSection = undefined;
			this._pointerId = undefined;
		}
	},

	/** Browsers report a click after a drag too, and after a press that a scroll bar kept. Those are none. */
	_onClick(this: CanvasSectionContainer, event: MouseEvent, hook: Hook): void {
		if (this._press?.dragged || this._press?.kept) return;
		this._deliver(this._pointOf(event), hook);
	},

	_onLeave(this: CanvasSectionContainer, event: MouseEvent): void {
		this._mousePosition = null;
		const left = this._hoveredSection;
		this._hoveredSection = null;
		for (const section of this.sections) {
			if (section.windowSection || section === left) section.onMouseLeave(null, event);
		}
	},

	/** One finger does what the mouse does; from the second one on it is a gesture. */
	_onTouch(this: CanvasSectionContainer, event: TouchEvent): void {
		const fingers = event.targetTouches.length;
		const before = this._fingersDown;
		this._fingersDown = fingers;
		this._lastTouchTime = event.timeStamp;

		if (fingers > 1 && fingers !== before) {
			this.cancelDragging();
			this._deliver(this._pointOf(event), (section) => section.onMultiTouchStart(event));
		} else if (before > 1) {
			this._deliver(this._pointOf(event), (section) => {
				if (fingers > 1) section.onMultiTouchMove(event);
				else section.onMultiTouchEnd(event);
			});
		} else if (event.type === 'touchstart') {
			this._onPress(event);
		} else if (this._press?.held) {
			// Not for a finger that is left over from a gesture.
			if (event.type === 'touchmove') this._onMove(event);
			else this._onRelease(event);
		}
	},

	/** The section that the running press belongs to; none when a window section kept the press. */
	_pressedSection(this: CanvasSectionContainer): CanvasSectionObject | null {
		if (this._press?.kept || this.targetSection === undefined) return null;
		return this._sectionsByName.get(this.targetSection) ?? null;
	},

	/** False when a window section kept the event from the target: by default, the section at the position. */
	_deliver(
		this: CanvasSectionContainer,
		position: Pair,
		hook: Hook,
		target: CanvasSectionObject | null = this.findSectionContainingPoint(position),
	): boolean {
		this._propagationStopped = false;
		for (const section of this.sections) {
			if (section.windowSection && section.showSection) hook(section, localPoint(section, position));
		}
		if (this._propagationStopped) return false;
		if (target) hook(target, localPoint(target, position));
		return true;
	},

	/** Where on the canvas the event is. */
	_pointOf(this: CanvasSectionContainer, event: PressEvent): Pair {
		const { clientX, clientY } =
			'touches' in event ? (event.targetTouches[0] ?? event.changedTouches[0]) : event;
		const { left, top } = this.getCanvasBoundingClientRect();
		return [(clientX - left) * app.dpiScale, (clientY - top) * app.dpiScale];
	},
};

function localPoint(section: CanvasSectionObject, position: Pair): SimplePoint {
	return SimplePoint.fromCorePixels([position[0] - section.myTopLeft[0], position[1] - section.myTopLeft[1]]);
}

/** The right and bottom edges belong to what lies beyond them. */
function contains(topLeft: Pair, size: Pair, point: Pair): boolean {
	return (
		point[0] >= topLeft[0] &&
		point[1] >= topLeft[1] &&
		point[0] < topLeft[0] + size[0] &&
		point[1] < topLeft[1] + size[1]
	);
}
