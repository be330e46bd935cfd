/**
 * Polygons, curves and lines drawn by hand. A part ends at its start or with the right button; a double click, Enter or
 * the right button before the next part make the object.
 */

import { app } from '../../core/app';
import type { Point } from '../../geometry/Point';
import { type PathPoint, type PathPolygon, rangeOf } from '../../geometry/paths/PathGeometry';
import type { Range2D } from '../../geometry/Range2D';
import { VYXModifier } from '../../protocol/modifiers';
import { writePath } from '../../protocol/objects/paths';
import type { ColoredArea, Primitive } from '../../protocol/vectors/primitives';
import { HandleLook } from '../handles/HandleLook';
import { paintPointWithWeights } from '../handles/paths/paint';
import { Interaction } from '../Interaction';
import { SelectionSection } from '../section/SelectionSection';
import { selection } from '../selection';
import { ClassicCreateContext, type EngineArguments } from './ClassicCreateContext';
import { ClassicShapeCreateContext } from './ClassicShapeCreateContext';
import { type Outcome, PathDrawing, type PathKind } from './PathDrawing';

/** What keys without others do. */
const steps = new Map<string, 'finish' | 'back' | 'dropThePart'>([
	['Enter', 'finish'],
	['Backspace', 'back'],
	['Delete', 'dropThePart'],
]);

export class ClassicPathCreateContext extends ClassicCreateContext {
	static readonly kinds: ReadonlyMap<string, PathKind> = new Map([
		['Polygon', { multi: true, closes: true }],
		['Polygon_Unfilled', { multi: true }],
		['Polygon_Diagonal', { multi: true, closes: true, inSteps: true }],
		['Polygon_Diagonal_Unfilled', { multi: true, inSteps: true }],
		['BezierFill', { multi: true, closes: true, curves: true }],
		['Bezier_Unfilled', { multi: true, curves: true }],
		['Freeline', { multi: true, closes: true, freehand: true }],
		['Freeline_Unfilled', { multi: true, freehand: true }],
	]);

	// CSS pixels
	/** From the start of a part, where the mouse is drawn onto it. */
	static readonly reach = 6;
	static readonly strokeStep = 2;
	static readonly strokeTolerance = 3;
	static readonly cornerReach = 12;
	static readonly doubleClickReach = 4;
	/** Milliseconds. */
	static readonly doubleClickTime = 500;
	/** Its look tells how new shapes are filled. */
	static readonly fillTaker = 'BasicShapes.rectangle';

	readonly drawing: PathDrawing;
	readonly curves: boolean;
	readonly freehand: boolean;
	sentPath: readonly PathPolygon[] = [];
	/** The press under way is the second one of a double click. */
	private secondClick = false;
	/** When and where the last click ended. */
	private lastClick?: { time: number; at: Point };

	constructor(command: string, kind: PathKind = ClassicPathCreateContext.kinds.get(command) ?? {}) {
		super(command);
		const { reach, strokeStep, strokeTolerance, cornerReach } = ClassicPathCreateContext;
		const { twips } = ClassicCreateContext;
		this.drawing = new PathDrawing(kind, twips(reach));
		this.drawing.strokesTaken(twips(strokeStep), twips(strokeTolerance), twips(cornerReach));
		this.curves = Boolean(kind.curves);
		this.freehand = Boolean(kind.freehand);
	}

	static makes(command: string): boolean {
		return ClassicPathCreateContext.kinds.has(command);
	}

	override started(): void {
		super.started();
		if (this.fills()) ClassicShapeCreateContext.knownLook(ClassicPathCreateContext.fillTaker);
	}

	private fills(): boolean {
		return Boolean(ClassicPathCreateContext.kinds.get(this.shape)?.closes);
	}

	/** Whoever saves, zooms or draws something else keeps what is drawn so far. */
	override leave(): void {
		super.leave();
		if (!this.sent) this.sendWhatIsDrawn();
	}

	/** It belongs to the page that is left. The next one is there to be drawn on. */
	override pageIsLeft(): void {
		if (!this.drawing.isEmpty()) Interaction.leaveMode();
	}

	private sendWhatIsDrawn(): void {
		if (selection.mayChangeObjects() && this.drawing.finish() === 'finished') this.sendThePath();
	}

	private isOn(): boolean {
		return Interaction.modeOn() === this;
	}

	// --- The mouse

	override mouseAt(at: Point, modifier: number): void {
		super.mouseAt(at, modifier, false);
		const { drawing, hover } = this;
		if (!this.isOn() || !hover) return;
		const isShift = Boolean(modifier & VYXModifier.SHIFT);
		drawing.holdOffTheStart(Boolean(modifier & VYXModifier.ALT));
		if (drawing.stroking()) {
			this.hover = undefined;
			const outcome = drawing.strokeTo(at);
			if (outcome !== 'goesOn') this.went(outcome);
		} else if (drawing.pulling()) {
			this.hover = undefined;
			drawing.pull(hover, isShift);
		} else {
			drawing.moveTo(hover, isShift);
			if (!drawing.beforeThePart()) this.hover = undefined;
		}
	}

	override mouseDown(at: Point, modifier: number): void {
		this.mouseAt(at, modifier);
		if (this.freehand) {
			this.drawing.strokeFrom(at);
			return;
		}
		const { doubleClickTime, doubleClickReach } = ClassicPathCreateContext;
		const { lastClick } = this;
		this.secondClick =
			lastClick !== undefined &&
			Date.now() - lastClick.time <= doubleClickTime &&
			lastClick.at.distanceTo(at) <= ClassicCreateContext.twips(doubleClickReach);
		if (this.curves && !this.secondClick) this.drawing.press(at);
	}

	override mouseUp(at: Point, modifier: number): void {
		this.mouseAt(at, modifier);
		if (!this.isOn()) return;
		if (this.freehand) this.endTheStroke();
		else if (this.secondClick) {
			this.secondClick = false;
			this.lastClick = undefined;
			this.went(this.drawing.finish());
		} else {
			this.lastClick = { time: Date.now(), at };
			this.went(this.curves ? this.drawing.release(false) : this.drawing.setThePoint(false));
		}
		this.placeAgain(at, modifier);
	}

	/** A click without a stroke is the end. */
	private endTheStroke(): void {
		const { drawing } = this;
		// It has ended by itself where it came back to its start.
		if (!drawing.stroking()) return;
		if (drawing.strokeWent()) this.went(drawing.strokeEnd());
		else {
			drawing.strokeDropped();
			this.went(drawing.finish());
		}
	}

	/** The lines across the view show at once where the next part would begin. */
	private placeAgain(at: Point, modifier: number): void {
		if (this.isOn()) this.mouseAt(at, modifier);
	}

	override takesTheRightButton(): boolean {
		return true;
	}

	override rightDown(at: Point, modifier: number): void {
		this.mouseAt(at, modifier);
		if (this.curves && !this.drawing.beforeThePart()) this.drawing.press(at);
	}

	override rightUp(at: Point, modifier: number): void {
		this.mouseAt(at, modifier);
		this.lastClick = undefined;
		const { drawing, freehand, curves } = this;
		if (freehand || (!drawing.pulling() && drawing.beforeThePart())) this.went(drawing.finish());
		else this.went(curves ? drawing.release(true) : drawing.setThePoint(true));
		this.placeAgain(at, modifier);
	}

	/** The points that are set stay. */
	override dragCancelled(): void {}

	override mouseLeft(): void {
		super.mouseLeft();
		this.drawing.mouseLeft();
	}

	// --- Keys

	override keyEvent(event: KeyboardEvent, modifier: number): boolean {
		// Whoever undoes something means the last point, and no object from before.
		const isUndo = modifier === VYXModifier.CTRL || modifier === VYXModifier.CTRLMAC;
		const key = isUndo && event.key === 'z' ? 'Backspace' : modifier ? '' : event.key;
		const step = event.type === 'keydown' ? steps.get(key) : undefined;
		if (!step) return super.keyEvent(event, modifier);
		// The Enter that has chosen the command may still be down.
		if (step !== 'finish' || !event.repeat) this.takeTheStep(() => this.drawing[step]());
		return true;
	}

	override escape(): boolean {
		this.takeTheStep(() => this.drawing.stopHere());
		return true;
	}

	/** What the button has drawn so far counts, and its release does nothing more. */
	private takeTheStep(step: () => Outcome): void {
		if (this.drawing.stroking() || this.drawing.pulling()) app.sectionContainer.cancelDragging();
		this.went(step());
	}

	private went(outcome: Outcome): void {
		if (outcome === 'finished') this.sendThePath();
		else if (outcome === 'nothingLeft') Interaction.leaveMode();
		app.sectionContainer.requestReDraw();
	}

	private sendThePath(): void {
		this.sentPath = this.drawing.path();
		this.send(rangeOf(this.sentPath));
	}

	// --- What goes to the server

	override placeArguments(_box: Range2D): EngineArguments {
		const path = this.sentPath.map(({ points, ...polygon }) => ({
			...polygon,
			points: points.map(inTheEngine),
		}));
		return { Path: { type: 'string', value: writePath(path) } };
	}

	override moreArguments(): EngineArguments {
		return this.idArgument();
	}

	override wasSent(box: Range2D): void {
		this.standInAsCreated(box, this.sentPath, this.fills() ? this.fillColour() : undefined);
	}

	// --- Drawing

	override drawTheObject(context: CanvasRenderingContext2D): boolean {
		this.drawThePath(context, this.sentPath);
		return true;
	}

	override drawMore(context: CanvasRenderingContext2D): void {
		if (this.sent) return;
		this.drawThePath(context, this.drawing.shown());
		const pulled = this.drawing.pointOfTheWeights();
		if (pulled) paintPointWithWeights(context, pulled);
		const start = this.drawing.startOnTheMouse();
		if (start) drawRing(context, start);
	}

	private drawThePath(context: CanvasRenderingContext2D, path: readonly PathPolygon[]): void {
		if (this.fills()) {
			context.save();
			context.globalAlpha = 0.5;
			SelectionSection.fillOutline(context, path, this.fillColour());
			context.restore();
		}
		SelectionSection.strokeOutline(context, path, HandleLook.outlineColour);
	}

	private fillColour(): string {
		const look = ClassicShapeCreateContext.knownLook(ClassicPathCreateContext.fillTaker);
		return colourOfTheFill(look?.primitives) ?? HandleLook.outlineColour;
	}
}

/** Of the first plain one, in depth first. */
function colourOfTheFill(primitives: readonly Primitive[] = []): string | undefined {
	for (const primitive of primitives) {
		if (primitive.type === 'polyPolygonColor') return (primitive as ColoredArea).color;
		const colour = colourOfTheFill(primitive.children);
		if (colour) return colour;
	}
	return undefined;
}

/** The next click ends the part here. The light edge shows on what is dark. */
function drawRing(context: CanvasRenderingContext2D, { x, y }: { x: number; y: number }): void {
	const unit = ClassicCreateContext.twips(1);
	context.setLineDash([]);
	context.beginPath();
	context.arc(x, y, ClassicPathCreateContext.reach * unit, 0, 2 * Math.PI);
	context.strokeStyle = '#FFFFFF';
	context.lineWidth = 3 * unit;
	context.stroke();
	context.strokeStyle = HandleLook.outlineColour;
	context.lineWidth = unit;
	context.stroke();
}

function inTheEngine(point: PathPoint): PathPoint {
	const { pointInTheEngine } = ClassicCreateContext;
	const { behindX, behindY, aheadX, aheadY } = point;
	const behind = behindX !== undefined && pointInTheEngine({ x: behindX, y: behindY! });
	const ahead = aheadX !== undefined && pointInTheEngine({ x: aheadX, y: aheadY! });
	const { x, y } = pointInTheEngine(point);
	return {
		...{ ...point, x, y },
		...(behind && { behindX: behind.x, behindY: behind.y }),
		...(ahead && { aheadX: ahead.x, aheadY: ahead.y }),
	};
}
