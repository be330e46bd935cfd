/**
 * Draws what is selected, over a page that is drawn from its objects: a frame, the handles by which people change it, and a
 * band around each group that people are in. It takes presses on handles only; all else that lies there stays in reach.
 */

import { RenderManager } from '../../app/tiles/RenderManager';
import { CanvasSectionObject, type DragDistance, type PressEvent } from '../../canvas/CanvasSectionObject';
import { CSections } from '../../canvas/CSections';
import { drawInTwips } from '../../canvas/drawInTwips';
import { MouseControl } from '../../canvas/sections/pointer/MouseControl';
import { app } from '../../core/app';
import type { Matrix2D } from '../../geometry/Matrix2D';
import { mapped, outlineOf, type PathPolygon } from '../../geometry/paths/PathGeometry';
import type { Range2D } from '../../geometry/Range2D';
import { type Pair, SimplePoint } from '../../geometry/SimplePoint';
import type { XY } from '../../geometry/XY';
import { ObjectKind } from '../../protocol/vectors/pages';
import * as VectorOutline from '../../vector/hits/VectorOutline';
import type { Held, SelectionInteraction } from '../drags/SelectionInteraction';
import { CropHandles } from '../handles/crop/CropHandles';
import { FramingHandles } from '../handles/FramingHandles';
import { framingBox } from '../handles/framing';
import type { HandleGroup } from '../handles/HandleGroup';
import { HandleLook } from '../handles/HandleLook';
import { HandleTravel } from '../handles/HandleTravel';
import { MotionPathHandles } from '../handles/paths/MotionPathHandles';
import { PathHandles } from '../handles/paths/PathHandles';
import { PathPointsMode } from '../handles/paths/PathPointsMode';
import type { SelectionHandle } from '../handles/SelectionHandle';
import { ShapingHandles } from '../handles/ShapingHandles';
import { setUprightInSpace, Turn3DHandle } from '../handles/scenes/Turn3DHandle';
import { OTHER_MODE, TURNING, TurningHandle, type TurningMode } from '../handles/TurningHandle';
import { TiePointHandles } from '../handles/tiePoints/TiePointHandles';
import { Interaction } from '../Interaction';
import { changeOutbox } from '../keys/ChangeOutbox';
import { boxOfAll } from '../objects/boxes';
import { connectorsOf, connectorsWhileMoved } from '../objects/followingConnectors';
import { standingFor, theOnesThatDraw } from '../objects/nesting';
import { currentPart, objectOf } from '../objects/page';
import { withTheirTexts } from '../objects/pendingChanges';
import { groupsAbove } from '../objects/places';
import { movesInSpace } from '../objects/spaceChanges';

/** In the order in which they are drawn, and in which the keyboard walks over them. Presses go the other way. */
const groupKinds = [
	FramingHandles,
	CropHandles,
	TurningHandle,
	ShapingHandles,
	TiePointHandles,
	PathHandles,
	MotionPathHandles,
	Turn3DHandle,
];

/** Core pixels: how much larger a handle shows under the pointer. */
const GROWN = 2;

/** What is carried, and the connectors that follow; one that is carried itself is among both. */
interface Carried {
	objects: readonly number[];
	connectors: readonly number[];
}

export abstract class SelectionSection extends CanvasSectionObject {
	override boundToSection = CSections.Tiles.name;

	/** Around the groups that the selection lies in, by their ids; the innermost is the first. */
	private bands = new Map<number, Range2D>();
	private groups: HandleGroup[] = [];
	/** Of the groups that are shown. */
	handles: SelectionHandle[] = [];
	private readonly owners = new Map<string, HandleGroup>();
	readonly travel = new HandleTravel(this);

	turningMode: TurningMode = 'turn';
	/** Under the pointer. */
	private hovered?: SelectionHandle;
	/**
	 * The button is down on a handle, or on a place that a group takes presses at. The group is the one of that moment: it
	 * knows its handles also when others have changed the objects since.
	 */
	private pressed?: { group: HandleGroup; at: SimplePoint; handle?: SelectionHandle };
	private interaction?: SelectionInteraction;
	/** By the drag that runs, until the objects are others. */
	private carried?: Carried;
	/**
	 * The last move of a handle, on the canvas in core pixels. The pointer may rest there while modifier keys change what the
	 * drag does, or the page scrolls on below it.
	 */
	private lastMove?: { at: Pair; held: Held };

	/** A key or a drag waits until an undo is answered. */
	private isHeldBack = false;
	readonly pathPoints = new PathPointsMode(this);

	constructor(
		name: string,
		protected objectIds: readonly number[],
	) {
		super(name, CSections.SelectionRectangle);
	}

	/** In twips, as hairlines. Without dashes they are whole. */
	static strokeOutline(
		context: CanvasRenderingContext2D,
		outlines: readonly PathPolygon[],
		colour: string,
		dashes: readonly number[] = [],
	): void {
		if (!outlines.length) return;
		context.strokeStyle = colour;
		context.lineWidth = app.roundedDpiScale * app.pixelsToTwips;
		context.setLineDash(dashes.map((length) => length * app.pixelsToTwips));
		context.stroke(VectorOutline.pathOf(outlines));
	}

	static fillOutline(
		context: CanvasRenderingContext2D,
		outlines: readonly PathPolygon[],
		colour: string,
	): void {
		context.fillStyle = colour;
		context.fill(VectorOutline.pathOf(outlines), 'evenodd');
	}

	setObjects(ids: readonly number[]): void {
		this.objectIds = ids;
		this.carried = undefined;
	}

	selectedObjects(): readonly number[] {
		return this.objectIds;
	}

	/** The groups, diagrams and scenes that are selected, and those around them. */
	bandsWithButtons(): number[] {
		const { group, scene } = ObjectKind;
		const isGroup = (id: number) => [group, scene].some((kind) => kind === objectOf(id)?.objectKind);
		return [...this.objectIds.filter(isGroup), ...this.bands.keys()];
	}

	/** In twips. */
	bandBox(objectId: number): Range2D | undefined {
		const distance =
			HandleLook.reachOfASurround() * app.pixelsToTwips * ([...this.bands.keys()].indexOf(objectId) + 1);
		return (this.bands.get(objectId) ?? boxOfAll(theOnesThatDraw([objectId])))?.expand(distance, distance);
	}

	/** The selected objects, or what is known of them, are others now. */
	refresh(): void {
		this.carried = undefined;
		const groups = Interaction.context().showsGroupBands() ? groupsAbove(this.objectIds) : [];
		this.bands = new Map(
			groups.flatMap((group) => {
				const box = boxOfAll(theOnesThatDraw([group]));
				return box ? [[group, box] as const] : [];
			}),
		);
		this.groups = groupKinds.map((Kind) => new Kind(this));
		for (const group of this.groups) group.followTheObjects();
		this.layHandles();
		const [only, ...others] = this.objectIds;
		tellTheStatusBar(framingBox(this.objectIds), others.length ? undefined : objectOf(only)?.chartKeys?.text);
	}

	private layHandles(): void {
		this.owners.clear();
		this.handles = this.groups
			.filter((group) => group.isShown())
			.flatMap((group) => {
				const handles = group.handles();
				for (const { name } of handles) this.owners.set(name, group);
				return handles;
			});
		this.travel.followTheHandles();
	}

	groupOf({ name }: SelectionHandle): HandleGroup {
		return this.owners.get(name)!;
	}

	/** The points of a path, or those that connectors are tied to, are edited: the frame's own handles are away. */
	showsPoints(): boolean {
		return this.tiePointsAreShown() || this.pathPoints.areShown();
	}

	/** One switch for every selection. */
	private static showsTiePoints = false;

	tiePointsAreShown(): boolean {
		return SelectionSection.showsTiePoints;
	}

	switchTheTiePoints(): void {
		SelectionSection.showsTiePoints = !SelectionSection.showsTiePoints;
		app.map.uiManager.reportToggleState('showtiepoints', SelectionSection.showsTiePoints);
		if (SelectionSection.showsTiePoints) this.pathPoints.end();
		this.travel.leave();
		this.refresh();
		this.redraw();
	}

	/** True when the keyboard was on a point, which is gone: the object stays. */
	deleteThePointByKey(): boolean {
		return this.travel.deleteThePoint();
	}

	/** Of the one path that is selected. */
	get pathGroup(): PathHandles | undefined {
		const group = this.groups.find((each) => each instanceof PathHandles);
		return group?.hasAPath() ? group : undefined;
	}

	override onRemove(): void {
		this.travel.stopBlinking();
		this.pathPoints.end();
		tellTheStatusBar();
	}

	showsTheOtherMode(): boolean {
		return !this.interaction && [TURNING, OTHER_MODE].includes(this.hovered?.kind ?? '');
	}

	switchTheTurningMode(): void {
		this.turningMode = this.turningMode === 'turn' ? 'shear' : 'turn';
		this.layHandles();
		this.redraw();
	}

	/** Takes the slant away, else the turn. False where there is neither. */
	standUpright(): boolean {
		if (setUprightInSpace(movesInSpace(this.objectIds))) return true;
		const handle = this.handles.find(({ kind }) => kind === TURNING);
		const group = handle && this.groupOf(handle);
		if (!(group instanceof TurningHandle)) return false;
		return group.backToNought(handle!, 'shear') || group.backToNought(handle!, 'turn');
	}

	// --- Drawing

	/** What is drawn around the selected objects. */
	protected abstract outlines(): PathPolygon[];

	override onDraw(): void {
		const data = currentPart();
		const { interaction } = this;
		const change = interaction?.transformation();
		const through = (outlines: readonly PathPolygon[]) =>
			change ? outlines.map((outline) => mapped(outline, change)) : outlines;
		const shown = this.handlesNow();
		drawInTwips(this, (context) => {
			if (data && change) {
				const { objects, connectors } = this.drawnHere();
				if (connectors.length) {
					RenderManager.renderPrimitives(context, data, connectorsWhileMoved(data, objects, change));
				}
				const others = interaction?.cropsOnly ? [] : objects.filter((id) => !connectors.includes(id));
				RenderManager.renderObjectsWith(context, data, others, change);
			}
			for (const group of this.groups) if (group.isShown()) group.paint(context, shown);
			const bands = Array.from(this.bands.keys(), (group) => outlineOf(this.bandBox(group)!));
			SelectionSection.strokeOutline(context, through(bands), HandleLook.outlineColour, [4, 3]);
			const dashes = this.isHeldBack ? [2, 2] : [];
			// The line between the points of a path stands for it.
			const frame = this.pathPoints.areShown() ? [] : this.outlines();
			SelectionSection.strokeOutline(context, through(frame), HandleLook.outlineColour, dashes);
			const ghosts = interaction
				? [interaction.outline?.() ?? []]
				: this.groups.map((group) => group.outline() ?? []);
			SelectionSection.strokeOutline(context, ghosts.flat(), HandleLook.outlineColour);
			interaction?.snap?.draw(context);
			interaction?.paint?.(context);
			if (Interaction.modeOn() || this.isZooming()) return;
			this.drawHandles(context, shown);
		});
	}

	private isZooming(): boolean {
		return app.sectionContainer.isInZoomAnimation();
	}

	/** Where they are while something is dragged. */
	private handlesNow(): readonly SelectionHandle[] {
		const { interaction, handles } = this;
		const change = interaction?.transformation();
		if (interaction?.handles) return interaction.handles(handles);
		if (!change) return handles;
		const carried = handles.map((handle): SelectionHandle => {
			if (this.groupOf(handle).keepsItsPlace(handle)) return handle;
			const { x, y } = change.apply(handle.point.x, handle.point.y);
			return { ...handle, point: new SimplePoint(x, y) };
		});
		const { a, b, c, d } = change;
		const isOnlyCarried = a === 1 && b === 0 && c === 0 && d === 1;
		if (isOnlyCarried) return carried;
		return this.groups.flatMap((group) => {
			const own = carried.filter((handle) => this.groupOf(handle) === group);
			return own.length ? (group.place(carried, change) ?? own) : [];
		});
	}

	private drawHandles(context: CanvasRenderingContext2D, handles: readonly SelectionHandle[]): void {
		const page = context.getTransform();
		const { a, d, e, f } = page;
		const middleOfAPixel = (app.roundedDpiScale % 2) / 2;
		context.setLineDash([]);
		context.strokeStyle = HandleLook.outlineColour;
		for (const handle of handles) {
			// In pixels around its place, so that its lines fill whole ones. Sheets may be mirrored.
			const { x, y } = HandleLook.drawnAt(handle);
			const [left, top] = [Math.floor(a * x + e), Math.floor(d * y + f)];
			context.setTransform(Math.sign(a), 0, 0, 1, left + middleOfAPixel, top + middleOfAPixel);
			this.drawHandle(context, handle);
		}
		context.setTransform(page);
	}

	private drawHandle(context: CanvasRenderingContext2D, handle: SelectionHandle): void {
		const isOn = this.travel.isOn(handle) && this.travel.isLit;
		const grown = (handle.name === this.hovered?.name || isOn ? GROWN : 0) * app.dpiScale;
		context.beginPath();
		const fill = this.groupOf(handle).shape(context, handle, grown);
		if (!fill) return;
		context.globalAlpha = handle.deactivated ? 0.5 : 1;
		context.lineWidth = (isOn ? 2 : 1) * app.roundedDpiScale;
		context.fillStyle = isOn ? HandleLook.outlineColour : fill;
		context.fill();
		context.stroke();
	}

	redraw(): void {
		this.containerObject?.requestReDraw();
	}

	// --- The mouse. Points are those of the section, in core pixels.

	override takesPointerAt([pX, pY]: Pair): boolean {
		if (!this.showSection) return false;
		const point = SimplePoint.fromCorePixels([pX, pY]);
		return this.handleAt(point) !== undefined || this.groupTaking(this.inTheDocument(point)) !== undefined;
	}

	private groupTaking(place: SimplePoint): HandleGroup | undefined {
		return this.groups.findLast((group) => group.isShown() && group.takesAPress(place));
	}

	/** What is drawn last is found first. */
	private handleAt(point: SimplePoint): SelectionHandle | undefined {
		const place = this.inTheDocument(point);
		const usual = HandleLook.widthOf('framing') / 2 + app.dpiScale;
		const distances = (handle: SelectionHandle) => {
			const { x, y } = HandleLook.drawnAt(handle);
			return [place.x - x, place.y - y].map((way) => Math.abs(way) * app.twipsToPixels);
		};
		const met = this.handles.filter((handle) => {
			if (!handle.name || handle.deactivated) return false;
			const reach = this.groupOf(handle).reachOf(usual) + (handle.larger ? HandleLook.largerBy() : 0);
			const [across, down] = distances(handle);
			return across <= (handle.reach?.x ?? reach) && down <= (handle.reach?.y ?? reach);
		});
		// The points of a path may stand close together.
		const last = met.at(-1);
		const distanceTo = (handle: SelectionHandle) => Math.hypot(...distances(handle));
		return met
			.filter((handle) => this.groupOf(handle) === this.groupOf(last!))
			.reduce<SelectionHandle | undefined>(
				(nearest, handle) => (nearest && distanceTo(nearest) < distanceTo(handle) ? nearest : handle),
				undefined,
			);
	}

	/** In twips of the page. */
	private inTheDocument(point: SimplePoint): SimplePoint {
		return documentPlaceAt(this.onTheCanvas(point));
	}

	private onTheCanvas({ pX, pY }: SimplePoint): Pair {
		const [left, top] = this.myTopLeft;
		return [pX + left, pY + top];
	}

	override onMouseMove(point: SimplePoint, distance: DragDistance | null, event: PressEvent): void {
		if (distance) this.drag(point, event);
		else {
			const handle = this.handleAt(point);
			this.hover(handle);
			const group = handle ? undefined : this.groupTaking(this.inTheDocument(point));
			const canvas = this.containerObject?.canvas;
			if (canvas && group) canvas.style.cursor = group.cursorForThePlace();
		}
	}

	override onMouseLeave(): void {
		this.hover(undefined);
	}

	private hover(handle: SelectionHandle | undefined): void {
		if (handle?.name === this.hovered?.name) return;
		this.hovered = handle;
		// A second handle may show beside the one that turns, or go.
		this.layHandles();
		const canvas = this.containerObject?.canvas;
		if (canvas && handle) canvas.style.cursor = handle.cursor ?? 'pointer';
		this.redraw();
	}

	override onMouseDown(point: SimplePoint): void {
		app.map.fire('closepopups');
		app.map.focus();
		const handle = this.handleAt(point);
		const at = this.inTheDocument(point);
		const group = handle ? this.groupOf(handle) : this.groupTaking(at);
		this.pressed = group && { group, at, handle };
	}

	private drag(point: SimplePoint, event: PressEvent): void {
		if (!this.pressed) return;
		const { group, at, handle } = this.pressed;
		if (changeOutbox.undoOnItsWay()) {
			this.showTheHoldBack();
			return;
		}
		// It counts from the handle's own place, wherever on it the press was.
		this.interaction ??= handle
			? group.interactionFor(handle, handle.point)
			: group.interactionForThePlace(at);
		const canvasPlace = this.onTheCanvas(point);
		this.moveTheHandle({ at: canvasPlace, held: event });
		const [x, y] = canvasPlace.map((pixels) => pixels / app.dpiScale);
		app.map.fire('handleautoscroll', { pos: { x, y }, map: app.map });
	}

	private moveTheHandle(move: { at: Pair; held: Held }): void {
		this.lastMove = move;
		this.interaction?.move(documentPlaceAt(move.at), move.held);
		this.showInteraction();
	}

	override onNewDocumentTopLeft(): void {
		if (this.lastMove) this.moveTheHandle(this.lastMove);
	}

	override onMouseUp(point: SimplePoint, event: PressEvent): void {
		const { interaction, pressed } = this;
		this.pressed = undefined;
		if (interaction) {
			interaction.finish(this.inTheDocument(point), event);
			this.endTheInteraction();
		} else if (pressed) {
			const { group, at, handle } = pressed;
			if (handle) {
				this.travel.leave();
				group.letGoWhereItWasPressed(handle);
			} else changeOutbox.whenTheUndosAreIn(() => group.answersTheClick(at));
		}
	}

	override onDragCancel(): void {
		this.pressed = undefined;
		this.endTheInteraction();
	}

	override onContextMenu(point: SimplePoint, event: MouseEvent): void {
		const handle = this.handleAt(point);
		if (handle && this.groupOf(handle).opensItsMenu(handle)) {
			event.preventDefault();
			this.stopPropagating();
		} else MouseControl.contextMenuFrom(this, point, event);
	}

	/** A right press on the object itself, which the mouse control has got. */
	opensAMenuAt(place: XY): boolean {
		return this.groups.some((group) => group.isShown() && group.opensAMenuAt(place));
	}

	// --- A drag that runs. The page leaves the objects out meanwhile, and this draws them.

	isDragged(): boolean {
		return this.interaction !== undefined;
	}

	/** What the drag does to the page, and whether only a frame moves over what stays. */
	runningChange(): { matrix: Matrix2D; cropsOnly: boolean } | undefined {
		const matrix = this.interaction?.transformation();
		return matrix && { matrix, cropsOnly: this.interaction?.cropsOnly === true };
	}

	beginInteraction(interaction: SelectionInteraction): void {
		this.interaction = interaction;
	}

	showInteraction(): void {
		const { objects, connectors } = this.drawnHere();
		RenderManager.drawnElsewhere(this.interaction?.transformation() ? [...objects, ...connectors] : []);
		this.redraw();
	}

	endTheInteraction(): void {
		this.interaction = undefined;
		this.carried = undefined;
		if (this.lastMove) app.map.fire('scrollvelocity', { vx: 0, vy: 0 });
		this.lastMove = undefined;
		this.showInteraction();
	}

	private drawnHere(): Carried {
		this.carried ??= this.findTheCarried();
		return this.carried;
	}

	private findTheCarried(): Carried {
		const data = currentPart();
		const objects = withTheirTexts(theOnesThatDraw(standingFor(this.objectIds)));
		return { objects, connectors: data ? connectorsOf(data, objects) : [] };
	}

	/** Shift, Alt or Ctrl goes down or comes up. True when the drag that runs has used it. */
	keysChanged(held: Held): boolean {
		if (!this.interaction || !this.lastMove) return false;
		this.moveTheHandle({ ...this.lastMove, held });
		return true;
	}

	/** Whoever would change the objects waits for the answer to an undo. */
	showTheHoldBack(): void {
		if (this.isHeldBack) return;
		this.isHeldBack = true;
		this.redraw();
		changeOutbox.whenTheUndosAreIn(() => {
			this.isHeldBack = false;
			this.redraw();
		});
	}
}

function documentPlaceAt([x, y]: Pair): SimplePoint {
	const place = SimplePoint.fromCorePixels([app.sectionContainer.mirrorOnRTLSheet(x), y]);
	return app.activeDocument.activeLayout.canvasToDocumentPoint(place);
}

function tellTheStatusBar(box: Range2D | null = null, chartPart: string | null = null): void {
	app.map.statusBar?.showObjectGeometry(box);
	app.map.statusBar?.showChartPartText(chartPart);
}
