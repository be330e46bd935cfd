/**
 * The document canvas and the sections on it. The container lays the sections out, paints them in order,
 * hands them the pointer, and runs at most one animation at a time. The document layer makes the only one
 * and keeps it as `app.sectionContainer`.
 *
 * Lengths are core pixels (canvas pixels) unless a name says otherwise.
 */

import { addTopics, joinTopics } from '../core/joinTopics';
import { themeColor } from '../dom/themeColor';
import type { Pair } from '../geometry/SimplePoint';
import type { CanvasSectionObject } from './CanvasSectionObject';
import { painting } from './painting';
import { pointerEvents } from './pointerEvents';
import { sectionAnimation } from './sectionAnimation';
import { sectionLayout } from './sectionLayout';

const topics = joinTopics(sectionLayout, painting, pointerEvents, sectionAnimation);
type Topics = typeof topics;

/** A press of the mouse or of one finger. It is kept after its release, until the click that may follow. */
export interface Press {
	position: Pair;
	/** How far the pointer has come since. */
	distance: Pair;
	held: boolean;
	/** The pointer has moved far enough for a drag, or the press was called off: it is no click. */
	dragged: boolean;
	/** A window section kept the press. The section below hears nothing of it, of its drag or of its click. */
	kept: boolean;
	/** Of a drag with the mouse. */
	lastMove?: MouseEvent;
}

/** The one animation that runs. */
export interface Animation {
	section: CanvasSectionObject;
	/** Milliseconds; without it the animation runs until it is stopped. */
	duration?: number;
	elapsedTime: number;
	frameCount: number;
	/** When the last frame was; 0 before the first. */
	lastFrameStamp: number;
	continueAnimating: boolean;
	/** The frame that is asked for; none while a frame runs. */
	nextFrame?: number;
}

export interface CanvasSectionContainer extends Topics {}

export class CanvasSectionContainer {
	static {
		addTopics(CanvasSectionContainer, topics);
	}

	readonly canvas: HTMLCanvasElement;
	readonly context: CanvasRenderingContext2D;
	width: number;
	height: number;

	// Both lists are replaced when they change, so that a loop over one isn't disturbed.
	/** In layout order. A later section gets the pointer first. */
	sections: readonly CanvasSectionObject[] = [];
	/** In paint order. */
	_paintOrder: readonly CanvasSectionObject[] = [];
	readonly _sectionsByName = new Map<string, CanvasSectionObject>();
	_documentAnchorName?: string;

	// Painting
	drawingEnabled: boolean;
	/** How many pauses are open. */
	drawingPaused = 0;
	_deferredDrawing?: () => void;
	/** The frame in which the next paint comes. */
	_paintFrame?: number;
	/** The frame time of the last paint. */
	_paintedAt: CSSNumberish | null = null;
	/** A paint is about to come, after the layout tasks that run now. */
	_preparesPaint = false;
	// The theme's, until the server gives others.
	_clearColor?: string;
	_documentBackgroundColor?: string;
	_inZoomAnimation = false;

	// The pointer
	/** The name of the section that the press landed on; none while nothing is pressed. */
	targetSection?: string;
	/** The running press, or the last one: its click comes after the release. */
	_press?: Press;
	_mousePosition: Pair | null = null;
	_hoveredSection: CanvasSectionObject | null = null;
	_propagationStopped = false;
	/** The pointer that the last press came from. */
	_pointerId?: number;
	_fingersDown = 0;
	_lastTouchTime = Number.NEGATIVE_INFINITY;

	/** The sections were last laid out for a sheet that runs from right to left. */
	_isLaidOutRTL = false;

	_animation?: Animation;

	/** Until the document is closed. */
	readonly _lifetime = new AbortController();

	constructor(canvas: HTMLCanvasElement, disableDrawing = false) {
		const context = canvas.getContext('2d');
		if (!context) throw new Error('The browser gives no canvas to draw the document on');
		this.canvas = canvas;
		this.context = context;
		this.width = canvas.width;
		this.height = canvas.height;
		this.drawingEnabled = !disableDrawing;
		this._listenToPointer();
		// A graphics card that was reset, as after a sleep, has lost the picture.
		canvas.addEventListener('contextrestored', () => this.requestReDraw());
	}

	getContext(): CanvasRenderingContext2D {
		return this.context;
	}

	getWidth(): number {
		return this.width;
	}

	getHeight(): number {
		return this.height;
	}

	/** The size of the room in which the document is shown. */
	getViewSize(): Pair {
		const anchor = this.getDocumentAnchorSection();
		return anchor ? [anchor.size[0], anchor.size[1]] : [this.width, this.height];
	}

	/** Where the canvas lies on the page, in CSS pixels. Makes the browser lay the page out if it has to. */
	getCanvasBoundingClientRect(): DOMRect {
		return this.canvas.getBoundingClientRect();
	}

	/** Sections set the mouse cursor here. */
	getCanvasStyle(): CSSStyleDeclaration {
		return this.canvas.style;
	}

	/** The colour behind all sections. */
	setClearColor(color: string): void {
		this._clearColor = color;
		this.requestReDraw();
	}

	getClearColor(): string {
		return this._clearColor ?? themeColor('--color-canvas');
	}

	/** The colour of the paper. */
	setDocumentBackgroundColor(color: string): void {
		this._documentBackgroundColor = color;
		this.requestReDraw();
	}

	getDocumentBackgroundColor(): string {
		return this._documentBackgroundColor ?? themeColor('--color-background-document');
	}

	/** While on, sections draw frames at passing scales, and nothing is asked of the server. */
	setInZoomAnimation(on: boolean): void {
		this._inZoomAnimation = on;
	}

	isInZoomAnimation(): boolean {
		return this._inZoomAnimation;
	}
}
