import { CanvasSectionObject, type DragDistance, type PressEvent } from '../../canvas/CanvasSectionObject';
import { CSections } from '../../canvas/CSections';
import { MouseControl } from '../../canvas/sections/pointer/MouseControl';
import { app } from '../../core/app';
import type { SimplePoint } from '../../geometry/SimplePoint';
import type { XY } from '../../geometry/XY';
import { HandleLook } from '../handles/HandleLook';
import type { EngineDrag } from './drags';
import type { HandleInfo, HandleRecord } from './handleSet';
import type { ShapeHandlesSection } from './ShapeHandlesSection';

/** Core pixels: how much larger a handle shows under the pointer. */
const GROWN = 2;

/** One handle of what is selected, where the server draws the page. What its drag does, the kinds decide. */
export abstract class ShapeHandleSubSection extends CanvasSectionObject {
	override documentObject = true;

	/** In twips as the tiles show them. */
	private middle: XY;
	private isHovered = false;

	constructor(
		protected readonly owner: ShapeHandlesSection,
		name: string,
		public record: HandleRecord,
	) {
		super(name, CSections.ShapeHandle);
		this.middle = record.point;
	}

	/** What the server tells of it. */
	get ownInfo(): HandleInfo {
		return this.record.info;
	}

	/** Core pixels along each side of the box in which it is drawn and pressed. */
	protected abstract extent(): number;

	/** Draws it around the origin, in core pixels. */
	protected abstract drawHandle(grown: number): void;

	/** What a drag of it does; without one it only shows. */
	abstract dragOf(): EngineDrag | undefined;

	/** While it rests over the handle. */
	protected pointer(): string {
		return 'pointer';
	}

	override onInitialize(): void {
		app.map.on('zoomend', () => this.moveTo(this.middle), this.signal);
		this.moveTo(this.middle);
	}

	moveTo(middle: XY): void {
		this.middle = middle;
		const side = Math.round(this.extent());
		this.size = [side, side];
		const half = (side / 2) * app.pixelsToTwips;
		this.documentPosition.x = middle.x - half;
		this.documentPosition.y = middle.y - half;
		this.position = this.documentPosition.pToArray();
		this.containerObject?.placeSection(this);
	}

	/** An animated zoom would make it larger. */
	override onDraw(): void {
		if (app.sectionContainer.isInZoomAnimation()) return;
		const { context, size, myTopLeft } = this;
		// Its lines fill whole pixels.
		const middleOfAPixel = (app.roundedDpiScale % 2) / 2;
		const at = (axis: 0 | 1) =>
			Math.floor(myTopLeft[axis] + size[axis] / 2) + middleOfAPixel - myTopLeft[axis];
		context.translate(at(0), at(1));
		context.setLineDash([]);
		context.lineWidth = app.roundedDpiScale;
		context.strokeStyle = HandleLook.outlineColour;
		context.beginPath();
		this.drawHandle(this.isHovered ? GROWN * app.dpiScale : 0);
	}

	// --- The mouse

	override onMouseEnter(): void {
		this.isHovered = true;
		const style = this.containerObject?.getCanvasStyle();
		if (style) style.cursor = this.pointer();
		this.containerObject?.requestReDraw();
	}

	override onMouseLeave(): void {
		this.isHovered = false;
		this.containerObject?.requestReDraw();
	}

	override onMouseDown(): void {
		app.map.fire('closepopups');
		app.map.focus();
	}

	override onMouseMove({ pX, pY }: SimplePoint, distance: DragDistance | null, event: PressEvent): void {
		if (!distance) return;
		const [left, top] = this.myTopLeft;
		this.owner.dragHandle(this, [pX + left, pY + top], event);
	}

	override onMouseUp(_point: SimplePoint, event: PressEvent): void {
		this.owner.dropHandle(event);
	}

	override onDragCancel(): void {
		this.owner.endTheInteraction();
	}

	override onContextMenu(point: SimplePoint, event: MouseEvent): void {
		MouseControl.contextMenuFrom(this, point, event);
	}
}
