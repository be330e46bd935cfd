/**
 * An element that the pointer can drag, also known to extensions as `K.Draggable`. It moves once a frame, and
 * its owner hears of it and may hold it to one axis.
 */

import { app } from '../core/app';
import { Evented } from '../core/Evented';
import { Point } from '../geometry/Point';
import { DomEvent } from './DomEvent';
import { DomUtil } from './DomUtil';

/** `autoscroll` marks the moves that scrolling makes under a resting pointer. */
type PointerInput = (MouseEvent | TouchEvent) & { autoscroll?: boolean };

interface DragEvents {
	/** The element is pressed. */
	down: object;
	/** The element begins to move. */
	dragstart: { originalEvent: PointerInput };
	/** Before and after each step. */
	predrag: { originalEvent: PointerInput };
	drag: { originalEvent: PointerInput };
	/** The distance is that from where it began, in CSS pixels. */
	dragend: { originalEvent: PointerInput; distance: number };
	/** Released without having moved. */
	up: { originalEvent: PointerInput };
}

/** What a drag over the document asks the document view. */
interface DragArea {
	_docLayer?: { isTavloRTL(): boolean };
	getContainer(): HTMLElement;
	/** In CSS pixels. */
	getDocSize(): { x: number; y: number };
}

/** Fingers tremble: touches that move less, in CSS pixels, don't drag. */
const TOUCH_TOLERANCE = 3;

export class Draggable extends Evented<DragEvents> {
	/** What is listened for: the press, and then the moves and the release that belong to it. */
	static readonly START = ['touchstart', 'mousedown'];
	static readonly MOVE: Record<string, string> = {
		mousedown: 'mousemove',
		touchstart: 'touchmove',
		pointerdown: 'touchmove',
		MSPointerDown: 'touchmove',
	};
	static readonly END: Record<string, string> = {
		mousedown: 'mouseup',
		touchstart: 'touchend',
		pointerdown: 'touchend',
		MSPointerDown: 'touchend',
	};

	/** The document view, set by the owner of what is dragged over the document. */
	_map?: DragArea;
	_freezeX = false;
	_freezeY = false;
	_enabled = false;

	/** Where the pointer pressed, from the element's top left corner. */
	startOffset = new Point(0, 0);
	/** None while nothing is pressed. */
	_startPoint?: Point;
	_startPos = new Point(0, 0);
	_newPos = new Point(0, 0);
	/** The drag has begun. */
	_moved = false;
	/** The element has been given a place. */
	_moving = false;
	_lastTarget?: Element;
	_lastEvent?: PointerInput;
	_animRequest?: number;

	private readonly _unlessManual = new WeakMap<object, (event: PointerInput) => void>();

	/** Another element than the one that moves may be its handle. */
	constructor(
		readonly _element: HTMLElement,
		readonly _dragStartTarget: HTMLElement = _element,
		readonly _preventOutline = false,
	) {
		super();
	}

	enable(): void {
		if (this._enabled) return;
		DomEvent.on(this._dragStartTarget, Draggable.START.join(' '), this.noManualDrag(this._onDown), this);
		this._enabled = true;
	}

	/** A drag that runs goes on until its release. */
	disable(): void {
		if (!this._enabled) return;
		DomEvent.off(this._dragStartTarget, Draggable.START.join(' '), this.noManualDrag(this._onDown), this);
		this._enabled = false;
		this._moved = false;
	}

	freezeX(frozen: boolean): void {
		this._freezeX = frozen;
	}

	freezeY(frozen: boolean): void {
		this._freezeY = frozen;
	}

	/** Subclasses and owners replace it to take some presses and moves over. */
	_manualDrag(_event: PointerInput): boolean {
		return false;
	}

	/** `fn` for what isn't taken over; always the same one, so that it can be removed as a listener. */
	noManualDrag(fn: (event: PointerInput) => void): (event: PointerInput) => void {
		let filtered = this._unlessManual.get(fn);
		if (!filtered) {
			const draggable = this;
			filtered = function (this: unknown, event) {
				if (!draggable._manualDrag(event)) fn.call(this, event);
			};
			this._unlessManual.set(fn, filtered);
		}
		return filtered;
	}

	_onDown(event: PointerInput): void {
		this._moved = false;
		const isTouch = 'touches' in event;
		if (event.shiftKey || (!isTouch && event.button !== 0)) return;
		// The elements around the map's pane hear of its presses.
		if (!this._element.classList.contains('tarnel-map-pane')) event.stopPropagation();
		if (this._preventOutline) DomUtil.preventOutline(this._element);
		DomUtil.disableImageDrag();
		DomUtil.disableTextSelection();
		if (this._moving) return;

		this.fire('down');
		this._startPoint = pointerOf(event);
		this._startPos = this._newPos = DomUtil.getPosition(this._element);
		const { left, top } = this._element.getBoundingClientRect();
		this.startOffset = this._startPoint.subtract([left, top]);
		DomEvent.on(document, Draggable.MOVE[event.type], this.noManualDrag(this._onMove), this);
		DomEvent.on(document, Draggable.END[event.type], this.noManualDrag(this._onUp), this);
	}

	_onMove(event: PointerInput): void {
		if (!this._startPoint) return;
		if ('touches' in event && event.touches.length > 1) {
			// A pinch
			this._moved = true;
			return;
		}
		const offset = this._map
			? this._offsetOverDocument(this._map, event, this._startPoint)
			: pointerOf(event).subtract(this._startPoint);
		const distance = Math.abs(offset.x) + Math.abs(offset.y);
		if (!distance) return;
		if (window.touch.isTouchEvent(event) && distance < TOUCH_TOLERANCE && !event.autoscroll) return;
		event.preventDefault();
		if (this._freezeX) offset.x = 0;
		if (this._freezeY) offset.y = 0;

		if (!this._moved) {
			this.fire('dragstart', { originalEvent: event });
			this._moved = true;
			// The first move only begins the drag: the element doesn't jump after it.
			this._startPos = DomUtil.getPosition(this._element).subtract(offset);
			document.body.classList.add('tarnel-dragging');
			this._lastTarget = event.target instanceof Element ? event.target : undefined;
			this._lastTarget?.classList.add('tarnel-drag-target');
		}
		this._newPos = this._startPos.add(offset);
		this._moving = true;
		this._lastEvent = event;
		app.timerRegistry.cancelAnimationFrame(this._animRequest);
		this._animRequest = app.timerRegistry.requestAnimationFrame('drag', () => this._updatePosition());
	}

	/** The document view moves mirrored in sheets that run from right to left, and not where it has no need to. */
	_offsetOverDocument(map: DragArea, event: PointerInput, start: Point): Point {
		const offset = pointerOf(event).subtract(start);
		if (map._docLayer?.isTavloRTL()) offset.x = -offset.x;
		if (event.view?.frameElement?.classList.contains('resize-detector')) {
			// The frame lies over the map and counts from its own corner.
			const { left, top } = map.getContainer().getBoundingClientRect();
			offset.x += left;
			offset.y += top;
		}
		const size = map.getDocSize();
		const { cX: width, cY: height } = app.activeDocument.activeLayout.frameSize;
		if (size.x < width) offset.x = 0;
		if (size.y < height) offset.y = 0;
		return offset;
	}

	_updatePosition(): void {
		const step = { originalEvent: this._lastEvent! };
		this.fire('predrag', step);
		DomUtil.setPosition(this._element, this._newPos);
		this.fire('drag', step);
	}

	_onUp(event: PointerInput): void {
		document.body.classList.remove('tarnel-dragging');
		this._lastTarget?.classList.remove('tarnel-drag-target');
		this._lastTarget = undefined;
		for (const press of Draggable.START) {
			DomEvent.off(document, Draggable.MOVE[press], this.noManualDrag(this._onMove), this);
			DomEvent.off(document, Draggable.END[press], this.noManualDrag(this._onUp), this);
		}
		DomUtil.enableImageDrag();
		DomUtil.enableTextSelection();

		if (this._moved && this._moving) {
			app.timerRegistry.cancelAnimationFrame(this._animRequest);
			const { x, y } = this._newPos.subtract(this._startPos);
			this.fire('dragend', { originalEvent: event, distance: Math.hypot(x, y) });
		} else {
			this.fire('up', { originalEvent: event });
		}
		this._moving = false;
		this._startPoint = undefined;
	}
}

function pointerOf(event: PointerInput): Point {
	const { clientX, clientY } = 'touches' in event ? event.touches[0] : event;
	return new Point(clientX, clientY);
}
