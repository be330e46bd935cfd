/**
 * New drawing objects, where the page is drawn from its objects. A command that makes one doesn't go to the server at once:
 * it begins a mode, in which people drag out, click or draw where the object goes. Then one command makes it there, under
 * an id that was reserved before, and the page has it at once, selected. What the server tells of that id takes its place.
 *
 * This is what all modes have in common. Each kind of object has a mode of its own, which overrides the members below
 * "What the modes do in their own way". All places are twips of the page.
 */

import { lengthFormat } from '../../app/interface/lengths';
import { RenderManager } from '../../app/tiles/RenderManager';
import { vectorChanges } from '../../app/vector/VectorChangeListeners';
import { CSections } from '../../canvas/CSections';
import { drawInTwips } from '../../canvas/drawInTwips';
import { VectorPageGrid } from '../../canvas/sections/vector/VectorPageGrid';
import { app } from '../../core/app';
import { themeColor } from '../../dom/themeColor';
import { CurvePolygon2D } from '../../geometry/curves/CurvePolygon2D';
import { Matrix2D } from '../../geometry/Matrix2D';
import { Point } from '../../geometry/Point';
import { outlineOf, type PathPolygon } from '../../geometry/paths/PathGeometry';
import { Range2D } from '../../geometry/Range2D';
import { PageGridSettings } from '../../layer/overlay/PageGridSettings';
import type { MapEvents } from '../../map/events';
import { VYXModifier } from '../../protocol/modifiers';
import { ObjectKind, type VectorEntry } from '../../protocol/vectors/pages';
import type { Primitive } from '../../protocol/vectors/primitives';
import { HandleLook } from '../handles/HandleLook';
import { type CreationMode, Interaction } from '../Interaction';
import { currentPart } from '../objects/page';
import { RenderGeometrySection } from '../objects/RenderGeometrySection';
import { SelectionSection } from '../section/SelectionSection';
import { selection } from '../selection';
import { InteractionModeSection, type PointerMode } from './InteractionModeSection';
import { ReservedObjectIds } from './ReservedObjectIds';
import { drawReading } from './reading';

/** As `sendVyxCommand` takes them. */
export type EngineArguments = Record<string, { type: string; value: unknown }>;

/** A kind of mode, and which commands begin it: without ".vyx:". */
export interface ModeClass {
	new (command: string): ClassicCreateContext;
	makes(command: string): boolean;
}

interface Waiting {
	mode: ClassicCreateContext;
	box: Range2D;
	/** What the page held when it was sent. */
	known: ReadonlySet<number>;
	timer: number;
}

/** Milliseconds for which an object stays on the page without a word of the server: a slow line loses no shape. */
const PATIENCE = 30_000;

const TWIPS_PER_INCH = 1440;

/** Takes long to make, and is asked in each frame of a drag. */
let writeLength: ReturnType<typeof lengthFormat> | undefined;

/** Twips, of what is made by the keyboard and has no look that says its size. */
const USUAL_SIZE = { width: 3600, height: 2400 };

export abstract class ClassicCreateContext implements CreationMode, PointerMode {
	/** CSS pixels: what is dragged out less is a click. */
	static leastSize = 3;
	/** Milliseconds for which what was sent is drawn over the page, where the page can't have it at once. */
	static longestWait = 5000;
	static readonly text = 'Text';

	/** What was sent last, and isn't on the page yet. */
	static waiting: Waiting | null = null;
	/** Which objects were sent, by their commands: results come in this order. */
	static sentIds: { commandName: string; id?: number }[] = [];
	static listening = false;

	private static classes: readonly ModeClass[] = [];

	/** In the order of the drag. */
	private pressedAt?: Point;
	private from?: Point;
	private draggedBox?: Range2D;
	/** The last place of the mouse: the keys that are held change what it means. */
	private mouse?: Point;

	/** Of what has no frame. */
	readonly kindOfLine: number = ObjectKind.line;
	givenId?: number;
	sent = false;
	/** Where a press would place a point. */
	hover?: Point;

	constructor(readonly shape: string) {}

	// --- Modes begin and end

	static offer(classes: readonly ModeClass[]): void {
		ClassicCreateContext.classes = classes;
	}

	static canCreate(command: string): boolean {
		return (
			ClassicCreateContext.classFor(command) !== undefined &&
			RenderGeometrySection.answersPointer() &&
			selection.mayChangeObjects()
		);
	}

	static start(command: string): void {
		const Mode = ClassicCreateContext.classFor(command);
		if (Mode) ClassicCreateContext.startWith(new Mode(command));
	}

	static startWith(mode: ClassicCreateContext): void {
		Interaction.enterMode(mode);
		ClassicCreateContext.section().setMode(mode);
		mode.started();
		// Its keys are those of the document.
		app.map.focusDocument();
	}

	private static classFor(command: string): ModeClass | undefined {
		return ClassicCreateContext.classes.find((known) => known.makes(command));
	}

	private static section(): InteractionModeSection {
		const known = app.sectionContainer.getSectionWithName(CSections.InteractionMode.name);
		if (known) return known as InteractionModeSection;
		const section = new InteractionModeSection(ClassicCreateContext.paint);
		app.sectionContainer.addSection(section);
		return section;
	}

	/** Called by `Interaction` alone: whoever wants to end the mode asks its `leaveMode`. */
	leave(): void {
		ClassicCreateContext.section().setMode(undefined);
	}

	/** This view goes to another page. */
	pageIsLeft(): void {}

	// --- What modes share

	/** How long so many CSS pixels are on the page, as it is zoomed now. */
	static twips(cssPixels: number): number {
		return cssPixels * app.dpiScale * app.pixelsToTwips;
	}

	static twipsArgument(twips: number): { type: string; value: number } {
		return { type: 'long', value: Math.round(twips) };
	}

	/** On the tiles of a sheet, columns and rows are whole pixels. The engine knows them as they are on paper. */
	static pointInTheEngine({ x, y }: { x: number; y: number }): Point {
		const { _docLayer: layer } = app.map;
		const point = layer.sheetGeometry?.getPrintTwipsPointFromTile({ x, y }) ?? new Point(x, y);
		// Where sheets run from right to left, it has all objects left of 0.
		return layer.isTavloRTL() ? new Point(-point.x, point.y) : point;
	}

	/** As people measure. */
	static inTheUnit(twips: number): string {
		writeLength ??= lengthFormat(2);
		return writeLength(twips / TWIPS_PER_INCH);
	}

	/**
	 * Of a box in the engine onto one of the page. What has no width or height keeps its own. Sheets that run from right to left
	 * are turned over as they are drawn.
	 */
	static mapping(from: Range2D, to: Range2D): Matrix2D {
		const [a, d] = [to.width / (from.width || 1), to.height / (from.height || 1)];
		const y = to.minY - d * from.minY;
		if (app.map._docLayer.isTavloRTL()) return new Matrix2D(-a, 0, 0, d, to.maxX + a * from.minX, y);
		return new Matrix2D(a, 0, 0, d, to.minX - a * from.minX, y);
	}

	/** The entry of an object that the server has made in one box, as if it had been made in another. */
	static entryOnto(
		{ transform, primitives, handles, path, ...entry }: Omit<VectorEntry, 'id'>,
		made: Range2D,
		box: Range2D,
		id: number,
	): VectorEntry {
		const mapping = ClassicCreateContext.mapping(made, box);
		const { x = made.minX, y = made.minY, width = made.width, height = made.height } = entry;
		const painted = new Range2D(x, y, x + width, y + height).transform(mapping);
		const square = Matrix2D.fromArray(transform) ?? Matrix2D.fromRange(made);
		return {
			...entry,
			id,
			x: painted.minX,
			y: painted.minY,
			width: painted.width,
			height: painted.height,
			transform: square.then(mapping).toArray(),
			primitives: [through(mapping, primitives)],
		};
	}

	// --- What the modes do in their own way, in the order in which a creation meets it

	started(): void {
		ReservedObjectIds.keepEnough();
	}

	pointer(): string {
		return 'crosshair';
	}

	placeOf(at: Point, modifier: number): Point {
		return this.snapped(at, modifier);
	}

	/** With Shift, or without it where the shape is so by itself, it is as wide as high; with Alt, it grows from its middle. */
	dragTo(from: Point, to: Point, modifier: number): Range2D {
		let [x, y] = [to.x - from.x, to.y - from.y];
		if (this.asWideAsHighByItself() !== Boolean(modifier & VYXModifier.SHIFT)) {
			const side = Math.max(Math.abs(x), Math.abs(y));
			[x, y] = [x < 0 ? -side : side, y < 0 ? -side : side];
		}
		const start = modifier & VYXModifier.ALT ? new Point(from.x - x, from.y - y) : from;
		return Range2D.fromPoints([start, new Point(from.x + x, from.y + y)]);
	}

	asWideAsHighByItself(): boolean {
		return false;
	}

	/** What stands beside the pointer during the drag. */
	readingOf({ width, height }: { width: number; height: number }): string {
		return `${ClassicCreateContext.inTheUnit(width)} × ${ClassicCreateContext.inTheUnit(height)}`;
	}

	/** `whole` once it was sent. False where it can't be drawn: then its frame shows. */
	drawTheObject(_context: CanvasRenderingContext2D, _box: Range2D, _whole: boolean): boolean {
		return false;
	}

	drawMore(_context: CanvasRenderingContext2D): void {}

	largeEnough({ width, height }: Range2D, least: number): boolean {
		return width >= least && height >= least;
	}

	/** True where the mode has used it. */
	clicked(_at: Point, _pressedAt: Point): boolean {
		return false;
	}

	/** How large it is where nobody drags it out. */
	ownSize(): { width: number; height: number } {
		return USUAL_SIZE;
	}

	/** For who has no mouse. */
	makeAround({ x, y }: Point): void {
		const { width, height } = this.ownSize();
		const [from, to] = [-1, 1].map((side) => new Point(x + (side * width) / 2, y + (side * height) / 2));
		// Where it is as wide as high by itself, its own size is so, too.
		this.send(this.dragTo(from, to, 0));
	}

	placeArguments({ minX, minY, maxX, maxY }: Range2D): EngineArguments {
		const { twipsArgument, pointInTheEngine } = ClassicCreateContext;
		const corners = [pointInTheEngine({ x: minX, y: minY }), pointInTheEngine({ x: maxX, y: maxY })];
		const { minX: x, minY: y, width, height } = Range2D.fromPoints(corners);
		return {
			X: twipsArgument(x),
			Y: twipsArgument(y),
			Width: twipsArgument(width),
			Height: twipsArgument(height),
		};
	}

	moreArguments(): EngineArguments {
		return {};
	}

	command(): string {
		return `.vyx:${this.shape}`;
	}

	wasSent(_box: Range2D): void {}

	// --- Pointer and keys

	mouseAt(at: Point, modifier: number, pressed: boolean): void {
		this.mouse = at;
		this.hover = this.placeOf(at, modifier);
		if (pressed && this.from) this.draggedBox = this.dragTo(this.from, this.hover, modifier);
		app.sectionContainer.requestReDraw();
	}

	mouseDown(at: Point, modifier: number): void {
		this.mouse = at;
		this.pressedAt = at;
		this.from = this.placeOf(at, modifier);
	}

	mouseUp(at: Point, modifier: number, dragged: boolean): void {
		const { from, pressedAt } = this;
		this.endDrag();
		if (!from || !pressedAt) return;
		const box = this.dragTo(from, this.placeOf(at, modifier), modifier);
		const { twips, leastSize } = ClassicCreateContext;
		if (dragged && this.largeEnough(box, twips(leastSize))) this.send(box);
		else this.clicked(at, pressedAt);
	}

	private endDrag(): void {
		this.from = undefined;
		this.pressedAt = undefined;
		this.draggedBox = undefined;
		app.sectionContainer.requestReDraw();
	}

	takesTheRightButton(): boolean {
		return false;
	}

	rightDown(_at: Point, _modifier: number): void {}

	rightUp(_at: Point, _modifier: number): void {}

	dragCancelled(): void {
		this.endDrag();
	}

	mouseLeft(): void {
		this.hover = undefined;
		app.sectionContainer.requestReDraw();
	}

	keyEvent(event: KeyboardEvent, modifier: number): boolean {
		const { key, type, repeat } = event;
		if (['Shift', 'Control', 'Alt', 'Meta'].includes(key)) {
			if (this.mouse && !repeat) this.mouseAt(this.mouse, modifier, this.draggedBox !== undefined);
			return false;
		}
		if (type !== 'keydown' || modifier) return false;
		if (key === 'Escape') return this.escape();
		if (key !== 'Enter' || this.from) return false;
		// The key that has chosen the command may still be down.
		if (!repeat) this.makeAround(middleOfTheView());
		return true;
	}

	escape(): boolean {
		Interaction.leaveMode();
		return true;
	}

	// --- What the modes are given

	/** Ctrl turns the snapping of the page over. */
	snapped(at: Point, modifier: number): Point {
		const isTurnedOver = Boolean(modifier & (VYXModifier.CTRL | VYXModifier.CTRLMAC));
		if (PageGridSettings.snapsToGrid() === isTurnedOver) return at;
		const { x, y } = VectorPageGrid.nearestTo(at);
		return new Point(x, y);
	}

	idArgument(): EngineArguments {
		this.givenId = ReservedObjectIds.take();
		return this.givenId === undefined ? {} : { ObjectId: { type: 'long', value: this.givenId } };
	}

	send(box: Range2D): void {
		const values = { ...this.placeArguments(box), ...this.moreArguments() };
		const known = new Set(currentPart()?.order);
		const command = this.command();
		app.map.sendVyxCommand(command, values);
		ClassicCreateContext.sentIds.push({ commandName: command.split('?')[0], id: this.givenId });
		this.sent = true;
		if (Interaction.modeOn() === this) Interaction.leaveMode();
		ClassicCreateContext.awaitAnswer(this, box, known);
		this.wasSent(box);
		app.sectionContainer.requestReDraw();
	}

	/** The page has the object from here on, selected. Nothing happens where no id was at hand: then it waits. */
	takeAsCreated(entry: VectorEntry): boolean {
		const page = currentPart();
		if (!page || !entry.id || entry.id !== this.givenId) return false;
		const { id } = entry;
		const onEnd = () => {
			if (!selection.selectedObjectIDs.includes(id)) return;
			selection.selectObjects(selection.selectedObjectIDs.filter((other) => other !== id));
			selection.updateSelectionSection();
		};
		if (!RenderManager.addProvisionalObject(page.partId, entry, PATIENCE, onEnd)) return false;
		ClassicCreateContext.answered();
		selection.selectedByCommand([id]);
		return true;
	}

	/** The page has an object from here on that only the server can draw. Until it does, these lines stand in for it. */
	standInAsCreated(
		{ minX: x, minY: y, width, height }: Range2D,
		polygons: readonly PathPolygon[],
		fillColour?: string,
		framed = false,
	): boolean {
		const color = HandleLook.outlineColour;
		const filled = fillColour && { type: 'polyPolygonColor', path: pathDataOf(polygons), color: fillColour };
		const line = { type: 'polygonHairline', path: pathDataOf(polygons), color };
		return this.takeAsCreated({
			id: this.givenId ?? 0,
			objectKind: framed ? ObjectKind.shape : this.kindOfLine,
			x,
			y,
			width,
			height,
			transform: [Math.max(width, 1), 0, 0, Math.max(height, 1), x, y],
			primitives: [...(filled ? [filled] : []), line],
		});
	}

	// --- Waiting for the server

	private static awaitAnswer(mode: ClassicCreateContext, box: Range2D, known: ReadonlySet<number>): void {
		ClassicCreateContext.answered();
		const timer = window.setTimeout(ClassicCreateContext.answered, ClassicCreateContext.longestWait);
		ClassicCreateContext.waiting = { mode, box, known, timer };
		if (ClassicCreateContext.listening) return;
		ClassicCreateContext.listening = true;
		vectorChanges.add((changed) => {
			const { waiting } = ClassicCreateContext;
			if (waiting && changed?.some((id) => id > 0 && !waiting.known.has(id))) ClassicCreateContext.answered();
		});
	}
	/** An object that the server refuses leaves the page. */
	static takeResult({ commandName, success }: MapEvents['commandresult']): void {
		const { sentIds } = ClassicCreateContext;
		const at = sentIds.findIndex((sent) => sent.commandName === commandName);
		const [sent] = at < 0 ? [] : sentIds.splice(at, 1);
		if (!sent?.id || success !== false) return;
		ClassicCreateContext.answered();
		RenderManager.provisionalObjectRefused(sent.id);
	}

	/** What was sent is on the page now, or never will be. */
	static readonly answered = (): void => {
		if (!ClassicCreateContext.waiting) return;
		clearTimeout(ClassicCreateContext.waiting.timer);
		ClassicCreateContext.waiting = null;
		app.sectionContainer?.requestReDraw();
	};

	// --- Drawing

	private static readonly paint = (section: InteractionModeSection): void => {
		const mode = Interaction.modeOn();
		const { waiting } = ClassicCreateContext;
		if (!waiting && !(mode instanceof ClassicCreateContext)) return;
		drawInTwips(section, (context) => {
			if (waiting) drawIn(context, waiting.mode, waiting.box, true);
			if (mode instanceof ClassicCreateContext) mode.drawOver(context);
		});
	};

	private drawOver(context: CanvasRenderingContext2D): void {
		const { hover, draggedBox } = this;
		if (hover) drawLinesThrough(context, hover);
		if (draggedBox) drawIn(context, this, draggedBox, false);
		this.drawMore(context);
		const reading = draggedBox && this.readingOf(draggedBox);
		if (reading && hover) drawReading(context, hover, reading);
	}
}

/** The object, or its frame while nobody knows what it looks like. */
function drawIn(
	context: CanvasRenderingContext2D,
	mode: ClassicCreateContext,
	box: Range2D,
	whole: boolean,
): void {
	const isDrawn = mode.drawTheObject(context, box, whole);
	context.globalAlpha = 1;
	if (!isDrawn) SelectionSection.strokeOutline(context, [outlineOf(box)], HandleLook.outlineColour);
}

/** Across the view. Their light edge shows on what is dark. */
function drawLinesThrough(context: CanvasRenderingContext2D, { x, y }: Point): void {
	const { x1, y1, x2, y2 } = app.activeDocument.activeLayout.viewedRectangle;
	context.beginPath();
	context.moveTo(x1, y);
	context.lineTo(x2, y);
	context.moveTo(x, y1);
	context.lineTo(x, y2);
	const width = app.roundedDpiScale * app.pixelsToTwips;
	context.setLineDash([]);
	context.strokeStyle = themeColor('--color-background-document');
	context.lineWidth = 3 * width;
	context.stroke();
	context.strokeStyle = HandleLook.outlineColour;
	context.lineWidth = width;
	context.stroke();
}

/** Of the page, as far as it is in sight. */
function middleOfTheView(): Point {
	const { x1, y1, x2, y2 } = app.activeDocument.activeLayout.viewedRectangle;
	const { slideWidth = x2, slideHeight = y2 } = currentPart() ?? {};
	const page = new Range2D(
		Math.max(x1, 0),
		Math.max(y1, 0),
		Math.min(x2, slideWidth),
		Math.min(y2, slideHeight),
	);
	const { centerX, centerY } = page.isEmpty() ? new Range2D(x1, y1, x2, y2) : page;
	return new Point(centerX, centerY);
}

function through(matrix: Matrix2D, children: readonly Primitive[] = []): Primitive {
	return { type: 'transform', matrix: matrix.toArray(), children: [...children] } as Primitive;
}

const pathDataOf = (polygons: readonly PathPolygon[]) =>
	polygons.map(({ points, closed }) => CurvePolygon2D.fromRun(points, closed).toSvgPath()).join('');
