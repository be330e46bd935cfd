/** While somebody is about to draw a new object, it has the pointer over the document, and paints what they draw. */

import { CanvasSectionObject, type DragDistance, type PressEvent } from '../../canvas/CanvasSectionObject';
import { CSections } from '../../canvas/CSections';
import { readModifier } from '../../canvas/sections/pointer/mousePlaces';
import { app } from '../../core/app';
import { Point } from '../../geometry/Point';
import { SimplePoint } from '../../geometry/SimplePoint';

/** What the section hands on of the pointer. Places are twips of the page. */
export interface PointerMode {
	/** The mouse pointer, as style sheets name it. */
	pointer(): string;
	/** `pressed` while the left button is down, and the pointer has moved far enough for a drag. */
	mouseAt(at: Point, modifier: number, pressed: boolean): void;
	mouseDown(at: Point, modifier: number): void;
	mouseUp(at: Point, modifier: number, dragged: boolean): void;
	takesTheRightButton(): boolean;
	rightDown(at: Point, modifier: number): void;
	rightUp(at: Point, modifier: number): void;
	dragCancelled(): void;
	mouseLeft(): void;
}

export class InteractionModeSection extends CanvasSectionObject {
	override boundToSection = CSections.Tiles.name;

	/** Without one, the pointer goes to what lies below. */
	private mode?: PointerMode;
	private isPressed = false;

	constructor(private readonly paint: (section: InteractionModeSection) => void) {
		super(CSections.InteractionMode.name, CSections.InteractionMode);
	}

	override onInitialize(): void {
		// The container hands over only the left one.
		const { canvas } = this.containerObject!;
		for (const type of ['mousedown', 'mouseup'] as const) {
			canvas.addEventListener(type, (event) => this.onRightButton(event), { signal: this.signal });
		}
	}

	/** What was pressed for another mode is called off, or its click would go to what lies below. */
	setMode(mode: PointerMode | undefined): void {
		const isPressed = this.isPressed;
		this.isPressed = false;
		this.mode = mode;
		if (isPressed) this.containerObject?.cancelDragging();
		if (mode) this.showPointer();
		else app.activeDocument.mouseControl.setCursorType();
		app.sectionContainer.requestReDraw();
	}

	override takesPointerAt(): boolean {
		return this.mode !== undefined;
	}

	override onDraw(): void {
		if (!app.sectionContainer.isInZoomAnimation()) this.paint(this);
	}

	override onMouseEnter(): void {
		this.showPointer();
	}

	override onMouseLeave(): void {
		this.mode?.mouseLeft();
	}

	override onMouseMove(point: SimplePoint, dragDistance: DragDistance | null, event: PressEvent): void {
		app.idleHandler.notifyActive();
		this.showPointer();
		const at = placeOf(point);
		if (at) this.mode?.mouseAt(at, readModifier(event), this.isPressed && dragDistance !== null);
	}

	override onMouseDown(point: SimplePoint, event: PressEvent): void {
		// Keys are the mode's only while the document has them.
		app.map.focus();
		const at = placeOf(point);
		if (!at || !this.mode) return;
		this.isPressed = true;
		this.mode.mouseDown(at, readModifier(event));
	}

	override onMouseUp(point: SimplePoint, event: PressEvent): void {
		const { mode } = this;
		if (!this.isPressed || !mode) return;
		const dragged = this.containerObject?.isDraggingSomething() ?? false;
		const at = placeOf(point);
		if (at) mode.mouseUp(at, readModifier(event), dragged);
		else mode.dragCancelled();
		// As long as it counts as pressed, whoever ends the mode also keeps back the click that follows.
		this.isPressed = false;
	}

	override onDragCancel(): void {
		if (!this.isPressed) return;
		this.isPressed = false;
		this.mode?.dragCancelled();
	}

	override onContextMenu(_point: SimplePoint, event: MouseEvent): void {
		event.preventDefault();
	}

	private onRightButton(event: MouseEvent): void {
		const { mode, myTopLeft } = this;
		if (event.button !== 2 || !mode?.takesTheRightButton()) return;
		const [x, y] = app.sectionContainer._pointOf(event);
		const at = placeOf(SimplePoint.fromCorePixels([x - myTopLeft[0], y - myTopLeft[1]]));
		if (!at) return;
		if (event.type === 'mousedown') mode.rightDown(at, readModifier(event));
		else mode.rightUp(at, readModifier(event));
		if (!this.mode) keepBackTheMenu();
	}

	private showPointer(): void {
		if (this.mode) app.activeDocument.mouseControl.showPointer(this.mode.pointer());
	}
}

/** Some systems open it as the button comes up: the mode may just have ended by that. */
function keepBackTheMenu(): void {
	const over = new AbortController();
	const keepBack = (event: Event) => {
		event.preventDefault();
		event.stopImmediatePropagation();
	};
	window.addEventListener('contextmenu', keepBack, { capture: true, signal: over.signal });
	setTimeout(() => over.abort());
}

/** Nothing where no page is. */
function placeOf(point: SimplePoint): Point | undefined {
	const { mouseControl } = app.activeDocument;
	mouseControl.refreshPosition(point);
	const { x, y } = mouseControl.toDocumentPoint(mouseControl.currentPosition);
	return Number.isNaN(x) || Number.isNaN(y) ? undefined : new Point(x, y);
}
