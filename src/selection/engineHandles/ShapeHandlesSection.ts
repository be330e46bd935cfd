/**
 * What is selected, where the server draws the page: its frame, and a section for each handle that the server reports. It takes
 * no presses itself. The mouse control has those, and asks `selectionPresses` before it carries something.
 *
 * What a drag leads to shows at once. It stays like that when the drag has ended, until the next report.
 */

import { RenderManager } from '../../app/tiles/RenderManager';
import { CanvasSectionObject } from '../../canvas/CanvasSectionObject';
import { CSections } from '../../canvas/CSections';
import { drawInTwips } from '../../canvas/drawInTwips';
import { pressTakers } from '../../canvas/sections/pointer/presses';
import { app } from '../../core/app';
import { Matrix2D } from '../../geometry/Matrix2D';
import { mapped, type PathPolygon } from '../../geometry/paths/PathGeometry';
import { Range2D } from '../../geometry/Range2D';
import { type Pair, SimplePoint } from '../../geometry/SimplePoint';
import type { XY } from '../../geometry/XY';
import type { SelectionInfo } from '../../protocol/objects/selection';
import * as VectorOutline from '../../vector/hits/VectorOutline';
import type { Held } from '../drags/SelectionInteraction';
import { selection } from '../selection';
import { DragPicture } from './DragPicture';
import type { EngineDrag } from './drags';
import { DIAGRAM, type HandleInfo, type HandleSet, ROTATION, readHandles } from './handleSet';
import { selectionPresses } from './presses';
import { ShapeDragPreview } from './ShapeDragPreview';
import type { ShapeHandleSubSection } from './ShapeHandleSubSection';
import { subSectionClassOf } from './subSections';

const subSectionPrefix = 'shape-handle-';

/** Milliseconds. Each change is answered by a report: this is for what the server refuses without a word. */
const LONGEST_WAIT = 10_000;

/** Of more objects than that nobody could tell the handles apart. They are moved together all the same. */
const MOST_WITH_HANDLES = 50;

const UNIT_SQUARE: PathPolygon = {
	closed: true,
	points: [
		{ x: 0, y: 0 },
		{ x: 1, y: 0 },
		{ x: 1, y: 1 },
		{ x: 0, y: 1 },
	],
};

export class ShapeHandlesSection extends CanvasSectionObject {
	override boundToSection = CSections.Tiles.name;
	override interactable = false;

	/** As last reported. */
	info?: SelectionInfo;
	/** What is shown, in twips as the tiles show them: the report, and what was done since. */
	set: HandleSet = { handles: [], squares: [], selectedObjectCount: 0 };
	frame = new Range2D(0, 0, 0, 0);

	readonly preview = new ShapeDragPreview();
	private readonly picture = new DragPicture();
	private subSections = new Map<string, ShapeHandleSubSection>();

	private interaction?: EngineDrag;
	/** The handle that is dragged, and the last move of it on the canvas. */
	private dragged?: { handle: ShapeHandleSubSection; at: Pair; held: Held };
	/** Waits for a report of what was done. */
	private unanswered?: number;
	/** The tiles don't show yet what was done. */
	private isAhead = false;
	/** A report that came while something was dragged. */
	private isOutdated = false;

	constructor() {
		super(CSections.ShapeHandlesSection.name, CSections.ShapeHandlesSection);
	}

	override onInitialize(): void {
		pressTakers.add('objects', selectionPresses(this), this.signal);
		// The handle that turns stands as far away at each zoom.
		const placeAnew = () => {
			if (!this.interaction && this.unanswered === undefined) this.showTheReport();
		};
		app.map.on('zoomend', placeAnew, this.signal);
	}

	override onRemove(): void {
		clearTimeout(this.unanswered);
		this.removeSubSections();
	}

	// --- Reports

	refreshInfo(info: SelectionInfo | undefined): void {
		this.info = info;
		clearTimeout(this.unanswered);
		this.unanswered = undefined;
		// Each move of a drag counts from how things stood at the press.
		if (this.interaction) this.isOutdated = true;
		else this.showTheReport();
	}

	private showTheReport(): void {
		const { info } = this;
		const { rectangle, tileTwipsOffset } = selection;
		this.isOutdated = false;
		if (!rectangle) return;
		const { x1, y1, width, height } = rectangle;
		this.frame = new Range2D(x1, y1, x1 + width, y1 + height);
		const isOnPaper = app.map._docLayer.isTavlo();
		this.set = readHandles(info, {
			toTiles: isOnPaper
				? ({ x, y }) => ({ x: Math.abs(x) + tileTwipsOffset[0], y: y + tileTwipsOffset[1] })
				: undefined,
			isSizable: info?.isResizable !== false,
			isTurnable: info?.isRotatable !== false,
		});
		this.addSubSections();
		this.containerObject?.requestReDraw();
	}

	/** The picture of what is selected, for drags. */
	setSVG(svg: string): void {
		void this.picture.setSVG(svg, this.frame, selection.tileTwipsOffset);
	}

	/** An answer that comes too late draws nothing. */
	onShapeDragPreview(preview: { polygons?: unknown; fills?: unknown }): void {
		if (!this.interaction) return;
		this.preview.onShapeDragPreview(preview);
		this.containerObject?.requestReDraw();
	}

	// --- A section for each handle

	/** Those that stay are only moved: one of them may be under the pointer. */
	private addSubSections(): void {
		const before = this.subSections;
		this.subSections = new Map();
		const hasNone = this.info?.isMathObject || this.set.selectedObjectCount > MOST_WITH_HANDLES;
		for (const record of hasNone ? [] : this.set.handles) {
			const name = this.getSubSectionName(record.info);
			const Wanted = subSectionClassOf(record.info);
			if (!Wanted || this.subSections.has(name)) continue;
			const known = before.get(name);
			if (known?.constructor === Wanted) {
				before.delete(name);
				known.record = record;
				known.moveTo(record.point);
				this.subSections.set(name, known);
				continue;
			}
			this.removeSubSection(before, name);
			const made = new Wanted(this, name, record);
			made.setShowSection(this.showSection);
			this.subSections.set(name, made);
			app.sectionContainer.addSection(made);
		}
		for (const name of [...before.keys()]) this.removeSubSection(before, name);
	}

	private getSubSectionName({ kind, id, index }: HandleInfo): string {
		if (kind === DIAGRAM) return `${subSectionPrefix}diagram`;
		if (this.set.selectedObjectCount > 1 && index !== undefined) return `${subSectionPrefix}index${index}`;
		return `${subSectionPrefix}${kind === ROTATION ? 'rotation' : id}`;
	}

	private removeSubSection(sections: Map<string, ShapeHandleSubSection>, name: string): void {
		if (sections.delete(name)) app.sectionContainer.removeSection(name);
	}

	private removeSubSections(): void {
		for (const name of [...this.subSections.keys()]) this.removeSubSection(this.subSections, name);
	}

	override onSectionShowStatusChange(): void {
		for (const handle of this.subSections.values()) handle.setShowSection(this.showSection);
	}

	/** Only the server knows what becomes of several objects. */
	usesCoreDragPreview(): boolean {
		return this.set.selectedObjectCount > 1;
	}

	// --- Drags

	beginInteraction(interaction: EngineDrag): void {
		this.preview.clearShapeDragPreview();
		this.interaction = interaction;
	}

	isDragged(): boolean {
		return this.interaction !== undefined;
	}

	/** The handles go along. */
	showInteraction(): void {
		const { interaction, dragged } = this;
		const change = interaction?.transformation();
		for (const handle of this.subSections.values()) {
			const { x, y } = handle.record.point;
			const isAlone = handle === dragged?.handle && interaction?.handleAt;
			if (isAlone) handle.moveTo(interaction.handleAt!());
			else handle.moveTo(change && this.goesAlong(handle.ownInfo) ? change.apply(x, y) : { x, y });
		}
		this.containerObject?.requestReDraw();
	}

	private goesAlong({ objectNumber }: HandleInfo): boolean {
		const changed = this.interaction?.objectNumber;
		return changed === undefined || !this.usesCoreDragPreview() || objectNumber === changed;
	}

	dragHandle(handle: ShapeHandleSubSection, at: Pair, held: Held): void {
		if (!this.interaction) {
			const interaction = handle.dragOf();
			if (!interaction) return;
			this.beginInteraction(interaction);
		}
		this.dragged = { handle, at, held };
		this.moveTheHandle();
		const pos = { x: at[0] / app.dpiScale, y: at[1] / app.dpiScale };
		app.map.fire('handleautoscroll', { pos, map: app.map });
	}

	private moveTheHandle(): void {
		const { at, held } = this.dragged!;
		const place = documentPlaceAt(at);
		if (!place) return;
		this.interaction?.move(place, held);
		this.showInteraction();
	}

	/** The pointer may rest while the document scrolls on below it. */
	override onNewDocumentTopLeft(): void {
		if (this.dragged) this.moveTheHandle();
	}

	/** Shift, Alt or Ctrl goes down or comes up. True when the drag of a handle has used it. */
	keysChanged(held: Held): boolean {
		if (!this.interaction || !this.dragged) return false;
		this.dragged.held = held;
		this.moveTheHandle();
		return true;
	}

	dropHandle(held: Held): void {
		const { dragged, interaction } = this;
		const place = dragged && documentPlaceAt(dragged.at);
		if (interaction && place) this.finish(() => interaction.finish(place, held));
		else this.endTheInteraction();
	}

	/** `tell` sends what the drag has led to, which stays in sight until it is answered. */
	finish(tell: () => void): void {
		const { interaction } = this;
		tell();
		const change = interaction?.transformation();
		if (change || this.preview.outlines.length) {
			clearTimeout(this.unanswered);
			this.unanswered = window.setTimeout(() => this.refreshInfo(this.info), LONGEST_WAIT);
			this.isAhead = true;
		}
		this.preview.endAsking();
		if (change) this.keepTheChange(change);
		const { handle } = this.dragged ?? {};
		if (handle && interaction?.handleAt) handle.record = { ...handle.record, point: interaction.handleAt() };
		this.stop();
		if (this.isOutdated && this.unanswered === undefined) this.showTheReport();
	}

	private keepTheChange(change: Matrix2D): void {
		const isChanged = (objectNumber?: number) => this.goesAlong({ kind: '', objectNumber });
		const { handles, squares, selectedObjectCount } = this.set;
		this.set = {
			squares: squares.map((square, at) => (isChanged(at) ? square.then(change) : square)),
			handles: handles.map((handle) =>
				isChanged(handle.info.objectNumber)
					? { ...handle, point: change.apply(handle.point.x, handle.point.y) }
					: handle,
			),
			selectedObjectCount,
		};
		if (!this.usesCoreDragPreview() || this.interaction?.objectNumber === undefined) {
			this.frame = this.frame.transform(change);
			this.picture.goThrough(change);
		}
		this.addSubSections();
	}

	/** Ends a drag that is called off, or has led to nothing. */
	endTheInteraction(): void {
		this.preview.clearShapeDragPreview();
		this.stop();
		if (this.isOutdated) this.showTheReport();
	}

	private stop(): void {
		this.interaction = undefined;
		if (this.dragged) app.map.fire('scrollvelocity', { vx: 0, vy: 0 });
		this.dragged = undefined;
		this.showInteraction();
	}

	// --- Drawing

	override onDraw(): void {
		const { interaction } = this;
		if (this.isAhead && !interaction && this.unanswered === undefined && !tilesAreOld()) {
			this.isAhead = false;
			this.preview.clearShapeDragPreview();
		}
		const change = interaction?.transformation();
		const colour = app.map.uiManager.isBackgroundDark() ? '#ffffff' : '#000000';
		drawInTwips(this, (context) => {
			const isWhole = !this.usesCoreDragPreview() || interaction?.objectNumber === undefined;
			if (isWhole && (change || this.isAhead)) this.picture.draw(context, change ?? Matrix2D.IDENTITY);
			context.strokeStyle = this.info?.isMathObject ? 'red' : colour;
			context.lineWidth = app.roundedDpiScale * app.pixelsToTwips;
			context.setLineDash([3 * app.pixelsToTwips, 3 * app.pixelsToTwips]);
			context.stroke(VectorOutline.pathOf(this.outlines(change)));
			this.preview.draw(context, colour);
			interaction?.snap?.draw(context);
		});
	}

	/** Around the selection, or around the one object that is changed. */
	private outlines(change = Matrix2D.IDENTITY): PathPolygon[] {
		const square = this.set.squares[this.interaction?.objectNumber ?? -1];
		return [mapped(UNIT_SQUARE, (square ?? Matrix2D.fromRange(this.frame)).then(change))];
	}
}

/** Those that come in now end with a paint. */
function tilesAreOld(): boolean {
	const inView = RenderManager.getTilesWithBitmaps().filter(({ distanceFromView }) => distanceFromView === 0);
	return inView.some((tile) => tile.needsFetch() || !tile.isReady());
}

/** Nothing where the view shows no page. */
function documentPlaceAt([x, y]: Pair): XY | undefined {
	const mouse = app.activeDocument.mouseControl;
	const [left, top] = mouse.myTopLeft;
	mouse.refreshPosition(SimplePoint.fromCorePixels([x - left, y - top]));
	const place = mouse.toDocumentPoint(mouse.currentPosition);
	return Number.isNaN(place.x) || Number.isNaN(place.y) ? undefined : place;
}
