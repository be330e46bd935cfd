/**
 * Frames all objects of a slide that is drawn from them, and names the one under the pointer. The log tells of connectors
 * that the server would have run in another way.
 */

import { RenderManager } from '../../../app/tiles/RenderManager';
import type { VectorPartData } from '../../../app/vector/VectorPartData';
import { app } from '../../../core/app';
import { Matrix2D } from '../../../geometry/Matrix2D';
import type { VectorEntry } from '../../../protocol/vectors/pages';
import { CanvasSectionObject } from '../../CanvasSectionObject';
import { CSections } from '../../CSections';
import type { TilesSection } from '../tiles/TilesSection';

/** Degrees around the circle of colours: those of neighbours lie far apart. */
const TURN = 137;

/**
 * Each draw goes through the panes, asks RenderManager for the page of each, and outlines its
 * objects from their transforms. The same pass finds the object under the pointer, whose name is
 * written once the frames of that pane are done, so that none of them covers it.
 */
export class ObjectFramesSection extends CanvasSectionObject {
	static readonly sectionName = 'object frames';

	override boundToSection = CSections.Tiles.name;
	override interactable = false;

	/** The page whose connectors were checked last. */
	private checkedPage = '';

	constructor() {
		super(ObjectFramesSection.sectionName, CSections.RenderGeometry);
	}

	override onInitialize(): void {
		// The name depends on where the pointer is, so each report of it needs a new draw.
		app.events.on('pointeronthepage', () => app.sectionContainer.requestReDraw(), this.signal);
	}

	override onDraw(): void {
		if (app.sectionContainer.isInZoomAnimation()) return;
		const { context } = this;
		const pointer = app.activeDocument.mouseControl.placeUnderPointer();
		const tiles = app.sectionContainer.getSectionWithName<TilesSection>(CSections.Tiles.name)!;
		tiles.forEachPane(({ area: { min }, part, mode }) => {
			const page = RenderManager.requestPartById(part, mode);
			if (!page) return;
			this.checkConnectors(page);
			// A later object replaces an earlier one, so where frames overlap the last in the
			// page's order is named.
			let name = '';
			for (const object of page.objects.values()) {
				const frame = Matrix2D.fromArray(object.transform);
				if (!frame || object.kind) continue;
				// The transform takes the unit square to the object's frame in twips, turned or
				// slanted as it may be.
				const corners = [frame.apply(0, 0), frame.apply(1, 0), frame.apply(1, 1), frame.apply(0, 1)];
				context.beginPath();
				for (const { x, y } of corners) {
					// After beginPath() the first lineTo() only sets the starting point.
					context.lineTo(x * app.twipsToPixels - min.x, y * app.twipsToPixels - min.y);
				}
				context.closePath();
				context.globalAlpha = 0.2;
				// The ids 1, 2 and 3 give the hues 137, 274 and 51.
				context.fillStyle = context.strokeStyle = `hsl(${(object.id * TURN) % 360} 100% 40%)`;
				context.setLineDash(object.masterContent ? [6, 4] : []);
				context.fill();
				context.globalAlpha = 1;
				context.stroke();
				// Taking the pointer back into the unit square makes the test work for turned
				// frames too. A transform without an inverse gives no place, and so no name.
				const place = pointer && frame.invert()?.apply(pointer.x, pointer.y);
				if (place && isInUnitSquare(place)) name = nameOf(object);
			}
			if (pointer && name) this.writeName(name, pointer.pX - min.x, pointer.pY - min.y);
		});
		context.setLineDash([]);
	}

	private checkConnectors(page: VectorPartData): void {
		// Draws are frequent, so the check is skipped while part, mode, epoch and version are
		// those checked last.
		const state = [page.partId, page.mode, page.epoch, page.version].join();
		if (state === this.checkedPage) return;
		this.checkedPage = state;
		app.definitions.checkConnectors?.(page);
	}

	private writeName(name: string, x: number, y: number): void {
		const { context } = this;
		context.font = `${12 * app.dpiScale}px sans-serif`;
		context.textAlign = 'left';
		context.textBaseline = 'bottom';
		context.fillStyle = 'white';
		// The text stands on y, so its box reaches upwards from there.
		context.fillRect(x, y - 16 * app.dpiScale, context.measureText(name).width + 4, 16 * app.dpiScale);
		context.fillStyle = 'black';
		context.fillText(name, x + 2, y);
	}
}

const isInUnitSquare = ({ x, y }: { x: number; y: number }) => x >= 0 && x <= 1 && y >= 0 && y <= 1;

const nameOf = ({ id, name, shapeType }: VectorEntry) => `${name || shapeType || 'object'} (${id})`;
