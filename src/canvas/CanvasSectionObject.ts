/**
 * Base of everything that is drawn on the document canvas. A section is a rectangle of the canvas: it holds
 * its wishes for its place and its own state, paints itself when the container paints, and answers the
 * pointer events that the container hands it. It never paints on its own timing: it changes its state and
 * calls `requestReDraw` of the container.
 *
 * Lengths are core pixels (canvas pixels) unless a name says otherwise.
 */

import { app } from '../core/app';
import { Lifetime } from '../core/Lifetime';
import { type Pair, SimplePoint } from '../geometry/SimplePoint';
import type { Quad, SimpleRectangle } from '../geometry/SimpleRectangle';
import type { CanvasSectionContainer } from './CanvasSectionContainer';

export type Side = 'top' | 'left' | 'bottom' | 'right';

/**
 * A side of the canvas, or pairs of a section's name and the side of it to stand against, followed by the
 * canvas side for when none of those sections is there: `['row header', 'right', 'left']`.
 */
export type AnchorEntry = Side | readonly [section: string, side: Side, ...others: string[]];

/** Distance from the press, while a drag runs. */
export type DragDistance = Pair;

/** What sections get of the mouse and of fingers. */
export type PressEvent = MouseEvent | TouchEvent;

export interface AnimationOptions {
	/** The first frame comes with the next animation frame, not at once. */
	defer?: boolean;
	/** Milliseconds after which the animation ends; without it, it runs until it is stopped. */
	duration?: number;
}

/** A row of the layout plan in `CSections`. */
export interface SectionKind {
	readonly zIndex?: number;
	readonly processingOrder?: number;
	readonly drawingOrder?: number;
}

export class CanvasSectionObject {
	/** From its adding on, the container that holds the section. */
	containerObject?: CanvasSectionContainer;
	/** The document canvas's context, which all sections share; set with `containerObject`. */
	declare context: CanvasRenderingContext2D;

	/** While the container holds the section; written by the container. */
	readonly _lifetime = new Lifetime();

	// The section's wishes

	zIndex: number;
	processingOrder: number;
	drawingOrder: number;
	/** Where the section stands: first from top to bottom, then from left to right. */
	anchor: readonly [vertical: AnchorEntry, horizontal: AnchorEntry] = ['top', 'left'];
	/** Towards these sides the section grows, up to the next section of its layer or the canvas edge. */
	expand: readonly Side[] = [];
	/** The section lies exactly where the section of this name lies. */
	boundToSection?: string;
	/** The section covers the whole canvas and gets the pointer before the section under it does. */
	windowSection = false;
	/**
	 * The section has a place in the document and moves with the view. While the view zooms, what it draws in its
	 * `size` is scaled.
	 */
	documentObject = false;
	/** A document object that is painted wherever it lies: one without a size, or one that draws around itself. */
	isAlwaysVisible = false;
	/** A hidden section is neither painted nor hit. Written through `setShowSection`. */
	showSection = true;
	/** When false, the pointer reaches the section below. */
	interactable = true;
	backgroundColor?: string;
	backgroundOpacity = 1;
	borderColor?: string;

	// The section's place

	size: Pair = [0, 0];
	/** A document object's place in the document; other sections' place on the canvas. */
	position: Pair = [0, 0];
	/** A document object's place in twips; its mode names the side in the compare view. */
	documentPosition = new SimplePoint(0, 0);
	/** Where the section lies on the canvas. Written by the container. */
	myTopLeft: Pair = [0, 0];
	/** The section has its place in the current layout. Written by the container. */
	isLocated = false;
	/** Whether a document object lies within the view. Written by the container. */
	isVisible = false;
	/** The container runs this section's animation. */
	isAnimating = false;

	/** The state of the kind. Subclasses declare its type: `declare sectionProperties: MyProperties`. */
	sectionProperties: object = {};

	/** The name is unique among the sections that the container holds at one time. */
	constructor(
		readonly name: string,
		{ zIndex = 0, processingOrder = 0, drawingOrder = 0 }: SectionKind = {},
	) {
		this.zIndex = zIndex;
		this.processingOrder = processingOrder;
		this.drawingOrder = drawingOrder;
	}

	// Life

	/** Ends when the section is removed, just before `onRemove`. */
	get signal(): AbortSignal {
		return this._lifetime.signal;
	}

	/** Once, right after the section was added. */
	onInitialize(): void {}
	/** The canvas has a new size, or the sections were laid out anew. */
	onResize(): void {}
	/**
	 * Paints the section; the context's origin is its top left corner. The frame's number and the milliseconds
	 * since the start are given only while some section animates.
	 */
	onDraw(_frameCount?: number, _elapsedTime?: number): void {}
	/** The document has moved on the canvas. */
	onNewDocumentTopLeft(): void {}
	onSectionShowStatusChange(): void {}
	onRemove(): void {}

	/** Elsewhere in its rectangle, core pixels from the corner, the pointer reaches the section below. */
	takesPointerAt(_point: Pair): boolean {
		return true;
	}

	// The pointer. Points are local to the section.

	/** Without a drag distance, the pointer only passes over the section. */
	onMouseMove(_point: SimplePoint, _dragDistance: DragDistance | null, _event: PressEvent): void {}
	onMouseDown(_point: SimplePoint, _event: PressEvent): void {}
	onMouseUp(_point: SimplePoint, _event: PressEvent): void {}
	onClick(_point: SimplePoint, _event: MouseEvent): void {}
	onDoubleClick(_point: SimplePoint, _event: MouseEvent): void {}
	onMiddleClick(_point: SimplePoint, _event: MouseEvent): void {}
	onContextMenu(_point: SimplePoint, _event: MouseEvent): void {}
	/** The distance is in CSS pixels, for a wheel that counts in lines too. */
	onMouseWheel(_point: SimplePoint, _delta: Pair, _event: WheelEvent): void {}
	onMouseEnter(_point: SimplePoint, _event: PressEvent): void {}
	/** Without a point, the pointer has left the canvas. */
	onMouseLeave(_point: SimplePoint | null, _event?: PressEvent): void {}
	/** There are two fingers or more now, or others than before. A drag that ran was called off. */
	onMultiTouchStart(_event: TouchEvent): void {}
	onMultiTouchMove(_event: TouchEvent): void {}
	onMultiTouchEnd(_event: TouchEvent): void {}
	/** The drag that began on this section was called off. */
	onDragCancel(): void {}
	onDrop(_point: SimplePoint, _event: DragEvent): void {}

	// Animation

	/** One frame of the section's own animation, before it is painted. */
	onAnimate(_frameCount: number, _elapsedTime: number): void {}
	onAnimationEnded(_frameCount: number, _elapsedTime: number): void {}

	// News of the document

	onCellAddressChanged(): void {}

	// What subclasses use

	/** Core pixels: in the document for a document object, else on the canvas. */
	setPosition(x: number, y: number): void {
		this.position = [Math.round(x), Math.round(y)];
		this.documentPosition.pX = this.position[0];
		this.documentPosition.pY = this.position[1];
		this.containerObject?.placeSection(this);
	}

	/** Gives the section the bounding box of these rectangles of the document, which are in twips. */
	setPositionAndSizeFromTwipRectangles(rectangles: readonly (readonly number[])[]): void {
		if (!rectangles.length) return;
		const x1 = Math.min(...rectangles.map(([x]) => x));
		const y1 = Math.min(...rectangles.map(([, y]) => y));
		const x2 = Math.max(...rectangles.map(([x, , width]) => x + width));
		const y2 = Math.max(...rectangles.map(([, y, , height]) => y + height));
		this.documentPosition.x = x1;
		this.documentPosition.y = y1;
		this.position = this.documentPosition.pToArray();
		this.size = [Math.round((x2 - x1) * app.twipsToPixels), Math.round((y2 - y1) * app.twipsToPixels)];
		this.containerObject?.placeSection(this);
	}

	setShowSection(show: boolean): void {
		this.showSection = show;
		this.onSectionShowStatusChange();
	}

	setDrawingOrder(order: number): void {
		this.drawingOrder = order;
		this.containerObject?.applyDrawingOrders();
	}

	/** Called in a hook: the event or notice goes to no further section. */
	stopPropagating(): void {
		this.containerObject?.stopPropagating();
	}

	/** The section is painted, and the pointer can find it. */
	isInSight(): boolean {
		return this.showSection && this.isLocated && (this.isVisible || !this.documentObject);
	}

	/** Asked in each frame. For one that paints nothing, keeping the canvas's state would cost more than all else. */
	paintsSomething(): boolean {
		const { onDraw } = CanvasSectionObject.prototype;
		return this.onDraw !== onDraw || Boolean(this.backgroundColor || this.borderColor);
	}

	/** False when a section animates already: the container runs one animation at a time. */
	startAnimating(options: AnimationOptions = {}): boolean {
		return this.containerObject?.startAnimating(this.name, options) ?? false;
	}

	/** Starts the clock and the frame count of the section's running animation anew. */
	resetAnimation(): void {
		if (this.isAnimating) this.containerObject?.resetAnimation();
	}

	/** For outlines and separator lines: a whole number of device pixels, so that they stay sharp. */
	getLineWidth(): number {
		return app.roundedDpiScale;
	}

	/** The section lies on a sheet that runs from right to left, and is drawn mirrored. */
	isTavloRTL(): boolean {
		return app.map?._docLayer?.isTavloRTL() ?? false;
	}

	/** On a sheet that runs from right to left, turns round what `onDraw` draws from here on. */
	mirrorOnRTLSheet(): void {
		if (!this.isTavloRTL()) return;
		this.context.translate(this.size[0], 0);
		this.context.scale(-1, 1);
	}

	/** Draws a rectangle of the document in each pane that shows some of it. The context's origin is the canvas's own. */
	drawViewRectangle({ pX1, pY1, pWidth, pHeight }: SimpleRectangle, fill = false): void {
		const { context } = this;
		for (const { area, origin } of app.activeDocument.activeLayout.getPanes()) {
			const placeOf = (x: number, y: number, width: number, height: number): Quad => [
				app.sectionContainer.mirrorOnRTLSheet(x + origin[0], width),
				y + origin[1],
				width,
				height,
			];
			context.save();
			context.beginPath();
			context.rect(...placeOf(...area.toRectangle()));
			context.clip();
			const place = placeOf(pX1, pY1, pWidth, pHeight);
			if (fill) context.fillRect(...place);
			else context.strokeRect(...place);
			context.restore();
		}
	}

	/** Outlines `polygon` of the section's properties: x and y in turn, in document core pixels. */
	drawPolygon(): void {
		const { polygon, polygonColor } = this.sectionProperties as { polygon?: number[]; polygonColor?: string };
		if (!polygon?.length) return;
		// Lines of an odd width cover whole pixels only from the middle of one.
		const middle = (this.getLineWidth() % 2) / 2;
		const [left, top] = [this.position[0] - middle, this.position[1] - middle];
		this.context.beginPath();
		for (let at = 0; at < polygon.length; at += 2) {
			this.context.lineTo(polygon[at] - left, polygon[at + 1] - top);
		}
		this.context.closePath();
		this.context.lineWidth = this.getLineWidth();
		if (polygonColor) this.context.strokeStyle = polygonColor;
		this.context.stroke();
	}
}
